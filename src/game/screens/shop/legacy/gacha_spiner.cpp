/*
 * Shows a prize wheel as cells on an ellipse and turns it to a random cell for gold. Start builds
 * the cells from the configured items, and SetAngle places them all again at each step of a turn.
 * StartSpin works out the distance from topItem, the cell now in front, and stores the new one for
 * the next spin. The two coroutine handles keep a tap from starting a spin or a slide while one is
 * running.
 */
#include "game/core/format_text.h"
#include "game/core/out_game_sound.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/quests/legacy/quest_mng.h"
#include "game/screens/rewards/reward_cell.h"
#include "game/ui/fader_scene.h"
#include "game/ui/screen_preview.h"
#include "platform/base/random.h"
#include "platform/ui/layout.h"

namespace {

constexpr int priceSpin = 5;   // gold
constexpr size_t briefCount = 6;
constexpr Vec2 wheelRadii{290, 170};   // canvas units; a circle seen at a slant
constexpr float backScale = 0.6f, frontScale = 1, winnerScale = 1.3f;
constexpr float windUp = 10, settle = 2, fullTurns = 720;   // degrees
constexpr float panelTravel = 234;                          // canvas units
constexpr float panelTime = 0.5f;                           // s

}   // namespace

struct ItemBox {
    ITEM_NAME id = ITEM_NAME::GOLD_SMALL_AMOUNT;
    int sum = 0;
    RECORD(id, sum)
};

// The old prize wheel, for developers. A spin costs gold and counts for the old quests, but grants nothing.
class GachaSpiner : public Component {
public:
    void Validate(Reader& reader) const override {
        // Spin_onClick picks an index from 1 up to the last one, a range that is empty with a
        // single item.
        if (listTypeItemInLoot.size() < 2) reader.Error("the wheel needs at least two items");
    }

    void Start() override {
        if (OutGameSound* sound = OutGameSound::Instance()) sound->StopSoundTrackHome();
        std::vector<UIReward> items;
        for (const ItemBox& item : listTypeItemInLoot) items.emplace_back(item.id, static_cast<float>(item.sum));
        listItem = RewardCell::Fill(*wheel, items);
        RewardCell::Fill(*listViewDetail, items);
        // The minimum matters for short lists, because taking more items than a span holds is
        // undefined.
        RewardCell::Fill(*listViewBrief, std::span(items).first(std::min(briefCount, items.size())));
        SetAngle(0);
        RefreshUI();
    }

    void Spin_onClick() {
        if (spin.IsRunning() || Save().Gold() < priceSpin) return;
        // Paid before the wheel starts, so the balance on screen drops at once.
        UIPlayerInfor::Instance()->AddGold(-priceSpin);
        RefreshUI();
        spin = StartCoroutine(StartSpin(Random::gameplay.Int(1, static_cast<int>(listItem.size()))));
    }

    void Toogle_detail_onClick() {
        if (!slide.IsRunning()) slide = StartCoroutine(SlideDetail(!listViewDetail->IsActive()));
    }

    void GoBackHome_OnCLick() { FaderScene::Instance().GotoScreen(SCREEN_NAME::HOME); }

private:
    // Eight items stand 45 degrees apart.
    float ItemAngle() const { return 360 / static_cast<float>(listItem.size()); }

    void RefreshUI() {
        lb_gold->text = FormatAmount(Save().Gold());
        lb_dyamond->text = FormatAmount(Save().Crystal());
    }

    // At angle 0 the first item is in front, at the bottom of the ellipse.
    void SetAngle(float degrees) {
        angle = degrees;
        std::vector<Node*> backToFront;
        for (float turn = angle; RewardCell * item : listItem) {
            // The exchange gives this item's angle and moves `turn` on to the next one. With eight
            // items and angle 0, the items get 0, 45, 90 degrees and so on.
            Vec2 direction = Vec2{0, -1}.Rotated(std::exchange(turn, turn + ItemAngle()));
            item->GetNode()->Get<Layout>()->SetOffset(direction * wheelRadii);
            // Only the front half grows. The item in front has y = -1 and scale 1; at 45 degrees
            // from it the scale is 0.6 + 0.4 * 0.71, about 0.88; at the sides and behind it stays
            // 0.6. This also undoes the winner's enlargement when the next spin begins.
            item->GetNode()->SetLocalScale(Lerp(backScale, frontScale, std::max(-direction.y, 0.0f)));
            backToFront.push_back(item->GetNode());
        }
        // A higher cell is farther back, so the cells are sorted by falling y, using the positions
        // set just above.
        std::ranges::sort(backToFront, std::greater(), [](const Node* item) { return item->LocalPosition().y; });
        // Each cell in turn becomes the last sibling, so the front one ends up last and is drawn
        // over its neighbours.
        for (Node* item : backToFront) item->SetSiblingIndex(SIZE_MAX);
    }

    Tween Turn(float degrees, float seconds, Ease ease) {
        // Starts from the angle at the time of the call, so one turn must be awaited before the
        // next is created.
        return TweenValue(this, angle, angle + degrees, seconds, [this](float value) { SetAngle(value); },
                          {.ease = ease});
    }

    Coroutine StartSpin(int target) {
        img_gacha_slot->SetActive(false);
        // With eight items, going from 0 to 3 takes 45 * (0 - 3) - 720 = -855 degrees. Item 3
        // stands at 135, so it ends at -720, which is the front.
        float distance = ItemAngle() * static_cast<float>(topItem - target) - fullTurns;
        co_await Turn(windUp, 0.8f, Ease::InOutSine);
        // The wheel first swings back by 10 degrees, then runs 2 too far and returns. For a
        // distance of -855 the turns are 10, -867 and 2, which add up to -855.
        co_await Turn(distance - windUp - settle, 2, Ease::OutCubic);
        co_await Turn(settle, 0.4f, Ease::InOutSine);
        // Changed only after the turns, since the distance is measured from the previous front
        // item.
        topItem = target;
        img_gacha_slot->SetActive(true);
        TweenLocalScale(listItem[static_cast<size_t>(target)]->GetNode(), winnerScale, 0.2f, {.ease = Ease::OutBack});
        // Counts once the wheel has stopped, not when the gold is paid.
        QuestMNG::Instance().ListenerQuestOutGame(ACTION_OUTGAME::GACHA);
    }

    Coroutine SlideDetail(bool isShown) {
        imgArrow->SetLocalRotation(imgArrow->LocalRotation() + 180);
        // The goal is relative to the present position, so a slide that began during another would
        // leave the panel displaced.
        float y = rewardDetailGroup->LocalPosition().y + (isShown ? panelTravel : -panelTravel);
        Tween move = TweenLocalY(rewardDetailGroup, y, panelTime);
        // When closing, the full list stays visible until the panel has moved away. When opening,
        // the lists are swapped first, so the full list slides in with the panel.
        if (!isShown) co_await move;
        listViewDetail->SetActive(isShown);
        listViewBrief->SetActive(!isShown);
        co_await move;
    }

    std::vector<RewardCell*> listItem;
    float angle = 0;   // degrees
    int topItem = 0;   // the item in front
    CoroutineHandle spin, slide;

    std::vector<ItemBox> listTypeItemInLoot;
    Node *wheel = nullptr, *img_gacha_slot = nullptr, *rewardDetailGroup = nullptr, *imgArrow = nullptr;
    Node *listViewDetail = nullptr, *listViewBrief = nullptr;
    Text *lb_gold = nullptr, *lb_dyamond = nullptr;
    METHODS(Spin_onClick, Toogle_detail_onClick, GoBackHome_OnCLick)
    PROPERTIES(Component, listTypeItemInLoot, wheel, img_gacha_slot, rewardDetailGroup, imgArrow, listViewDetail,
               listViewBrief, lb_gold, lb_dyamond)
};
COMPONENT(GachaSpiner)

// Only the controls: the cells on the wheel overlap on purpose.
static const Node* PreviewWheel() { return Scene::Find("UICanvas/Controls"); }

SCREEN_PREVIEW(.name = "old_wheel", .scene = "GachaScene", .open = PreviewWheel)
