#include "game/screens/shop/popup_open_box.h"

#include "game/core/format_text.h"
#include "game/core/out_game_sound.h"
#include "game/data/game_data.h"
#include "game/screens/rewards/reward_cell.h"
#include "game/session/check_live_time.h"
#include "game/session/shop/loot_boxes.h"
#include "game/ui/screen_preview.h"
#include "platform/base/random.h"
#include "platform/ui/button.h"
#include "platform/ui/layout_group.h"

namespace {

// The times follow the two opening sounds.
struct Choreography {
    float rattleTime, firstRewardDelay, rewardInterval, buttonDelay;   // s, one after another
    float boxScale, openedY;                                           // the boxes sink to make room for the rewards
    float cellScale;
    int columns;
};
constexpr Choreography oneBox{2.1f, 0.6f, 0.3f, 1.1f, 1.3f, -150, 1.55f, 3};
constexpr Choreography fiveBoxes{3, 0, 0.2f, 1, 0.9f, -210, 1, 5};

constexpr float skipDelay = 1, flightTime = 0.4f, sinkTime = 0.35f;   // s
constexpr float cellPitch = 132;                                      // canvas units, at scale 1
constexpr Color lightColors[] = {{0.3f, 0.42f, 0.75f}, {0.1f, 0.6f, 0.85f}, {0.5f, 0.25f, 0.95f}};   // by rarity

}   // namespace

void PopupOpenBox::Open(const std::vector<UIReward>& rewards, BOX_TYPE box, std::function<void(int)> openMore) {
    Close();
    PopupOpenBox* popup = OpenPopup();
    popup->boxType = box;
    popup->isFive = rewards.size() > LootBoxes::rewardsPerBox;
    popup->actOpenNext = std::move(openMore);
    popup->SetContentOpenBox(rewards);
    popup->opening = popup->StartCoroutine(popup->PlayOpening());
}

void PopupOpenBox::SetContentOpenBox(const std::vector<UIReward>& rewards) {
    const Choreography& show = isFive ? fiveBoxes : oneBox;
    light->color = lightColors[static_cast<size_t>(LootBoxes::RarityOf(boxType))];
    stage->SetLocalScale(show.boxScale);
    for (BoxView* box : boxes) {
        box->ChangeViewBox(boxType);
        box->GetNode()->SetActive(isFive || box == boxes.front());
    }
    auto* grid = loot->Get<Grid>();
    grid->columns = show.columns;
    grid->cellSize = Vec2{cellPitch, cellPitch} * show.cellScale;
    for (const UIReward& reward : rewards) {
        Node* slot = Instantiate("UI/Shop/LootSlot", loot);
        slot->SetLocalScale(show.cellScale);
        slot->GetInChildren<RewardCell>()->Show(reward);
        slot->Child("Reward/Epic")->SetActive(reward.itemType == ITEM_TYPE::EPIC);
        slot->Child("Reward/Rare")->SetActive(reward.itemType == ITEM_TYPE::RARE);
    }
}

// The show

Coroutine PopupOpenBox::PlayOpening() {
    const Choreography& show = isFive ? fiveBoxes : oneBox;
    if (OutGameSound* sound = OutGameSound::Instance()) {
        sound->StopSoundTrackHome();
        sound->PlaySoundGacha(isFive);
    }
    for (BoxView* box : boxes) box->Play("Rattle");
    TweenLocalScale(stage, show.boxScale * 1.15f, show.rattleTime, {.ease = Ease::InQuad});
    TweenFlash(stage->Get<Group>(), 0.7f, show.rattleTime, {.ease = Ease::InExpo});
    co_await Seconds(skipDelay);
    canSkip = true;
    co_await Seconds(show.rattleTime - skipDelay);

    Burst();
    co_await Seconds(show.firstRewardDelay);
    for (size_t index = 0; index < loot->ChildCount(); ++index) {
        Reveal(*loot->Child(index));
        co_await Seconds(show.rewardInterval);
    }
    co_await Seconds(show.buttonDelay);
    ShowButtons();
}

void PopupOpenBox::Burst() {
    if (opened->IsActive()) return;
    const Choreography& show = isFive ? fiveBoxes : oneBox;
    charging->SetActive(false);
    opened->SetActive(true);
    flash->alpha = 0.9f;
    TweenAlpha(flash, 0, sinkTime);
    for (BoxView* box : boxes) box->Play("Open");
    Tweens::StopAll(*stage);
    stage->Get<Group>()->flash = 0;
    TweenLocalScale(stage, show.boxScale, sinkTime, {.ease = Ease::OutBack});
    TweenLocalY(stage, show.openedY, sinkTime);
}

// The reward flies from the box to its slot.
void PopupOpenBox::Reveal(Node& slot) {
    Node* reward = slot.Child("Reward");
    if (reward->IsActive()) return;
    reward->SetActive(true);
    reward->SetWorldPosition(stage->WorldPosition());
    reward->SetLocalScale(0.2f);
    reward->SetLocalRotation(Random::cosmetic.Float(-50, 50));
    TweenLocalPosition(reward, {}, flightTime, {.ease = Ease::OutCubic});
    TweenLocalScale(reward, 1, flightTime, {.ease = Ease::OutBack});
    TweenLocalRotation(reward, 0, flightTime, {.ease = Ease::OutBack});
}

void PopupOpenBox::SetEndAni() {
    if (canSkip) SetEnableClosePopup();
}

void PopupOpenBox::SetEnableClosePopup() {
    opening.Stop();
    if (OutGameSound* sound = OutGameSound::Instance()) {
        sound->StopSoundGacha(isFive);
        sound->PlaySoundClaimGem();
    }
    Burst();
    for (size_t index = 0; index < loot->ChildCount(); ++index) Reveal(*loot->Child(index));
    ShowButtons();
}

void PopupOpenBox::ShowButtons() {
    canSkip = false;
    loot->Get<FadingGroup>()->blocksTouches = true;   // for the tooltips
    g_button->SetActive(true);
    txt_crystal->text = FormatAmount(Save().Crystal());
    btnOpen5Box->GetNode()->SetActive(isFive);
    for (auto [button, count] : {std::pair{btnOpen1Box, 1}, {btnOpen5Box, 5}}) {
        button->Show(boxType);
        button->GetNode()->Get<Button>()->SetInteractable(LootBoxes::CanAfford(boxType, count));
    }
    if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundTrackHome();
}

// Leaving

void PopupOpenBox::OpenAnother_OnClick(int count) {
    std::function<void(int)> openMore = std::move(actOpenNext);
    ClosePopup_OnClick();
    if (openMore) openMore(count);
}

void PopupOpenBox::ClosePopup_OnClick() {
    Close();
    CheckLiveTime::Instance().ShowNotiCanEvolve();
}

bool PopupOpenBox::OnBack() {
    if (g_button->IsActive()) ClosePopup_OnClick();
    else SetEndAni();
    return true;
}

COMPONENT(PopupOpenBox)

static const Node* PreviewOpening(int count) {
    BOX_TYPE box = BOX_TYPE::PROXIMO_BOX;
    PopupOpenBox::Open(LootBoxes::TableOf(box).Draw(count * LootBoxes::rewardsPerBox, true), box, {});
    PopupOpenBox::Instance()->SetEnableClosePopup();
    return PopupOpenBox::Instance()->GetNode();
}

SCREEN_PREVIEW(
        .name = "loot_one_opened", .open = [] { return PreviewOpening(1); }, .settleTime = 0.6f)
SCREEN_PREVIEW(
        .name = "loot_five_opened", .open = [] { return PreviewOpening(5); }, .settleTime = 0.6f)
