/*
 * Shows what lies over the battle: a banner, pickup labels, boss health and power-up borders.
 * Banner and labels share the middle of the screen: ShowBanner notes the strip it covers,
 * ShowGetItemText takes labels in turn from a ring, and both end in ArrangeLabels, which lifts
 * labels clear. SetTextStyleItemText styles the label shown last, so it has to follow
 * ShowGetItemText. Borders are kept in order of activation, so that switching one off brings back
 * the one before.
 */
#include "game/battle/hud/ui_in_game.h"

#include <set>

#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/session/quests/quest_data_collection.h"
#include "platform/graphics/camera.h"
#include "platform/ui/button.h"
#include "platform/ui/fading_group.h"

COMPONENT(UIInGame)

namespace {

constexpr LocalizationKey greatPraise[] = {LocalizationKey::txt_congrat_awesome, LocalizationKey::txt_congrat_excellent,
                                           LocalizationKey::txt_congrat_exceptional,
                                           LocalizationKey::txt_congrat_outstanding};
constexpr LocalizationKey goodPraise[] = {LocalizationKey::txt_congrat_good, LocalizationKey::txt_congrat_nice,
                                          LocalizationKey::txt_congrat_cool};

constexpr float bannerWidth = 500, praiseWidth = 330;   // maximum text width, canvas units

constexpr float countersHeight = 1.35f;                 // units; with a boss's health or a duel's scores
constexpr float labelHalfWidth = 1.2f;                  // units; half the width of the longest label
constexpr float labelSpacing = 0.48f;                   // units; between stacked labels
constexpr float labelBottom = 0.3f, labelTop = 0.95f;   // units; the space above its node that a label rises through
constexpr float ribbonBottom = -1.15f, ribbonTop = -0.55f;   // units; a wave's banner
constexpr float plateBottom = -0.75f, plateTop = 1.4f;       // units; praise and titles
constexpr float warningBottom = -1.7f, warningTop = 1.75f;   // units; a boss's sign with its skull
constexpr float shipTop = -1.65f;                            // units; where it usually flies
constexpr float blastRadius = 1.3f;                          // units; a miniboss's last explosion
constexpr float trailDelay = 0.35f, trailTime = 0.4f;        // s
constexpr float borderFade = 0.2f;                           // s

bool IsShown(const Animator* label) { return label->GetNode()->IsActive() && !label->HasEnded(); }

// How far praise has to move so that it doesn't cover a blast. In the middle of a short screen it covers the blast's edge
// rather than the ship or the counters.
float OffsetFromBlast(float blastY, float maxTop) {
    // Each distance brings the plate just past the blast, and each maximum is the room on that
    // side. For a blast at 0 and a maxTop of 3.5, up is 2.05 of 2.1 and down is 2.7 of 0.9.
    const float up = blastY + blastRadius - plateBottom, maxUp = maxTop - plateTop;
    const float down = plateTop - (blastY - blastRadius), maxDown = plateBottom - shipTop;
    // The blast is already wholly below or above the plate.
    if (up <= 0 || down <= 0) return 0;
    // Takes the side where the least is lacking, and goes no further than its room allows. The
    // example above gives 2.05, while a blast at 2 gives -0.7.
    return up - maxUp < down - maxDown ? std::min(up, maxUp) : -std::min(down, maxDown);
}

}   // namespace

void UIInGame::OnCreate() {
    SceneSingleton::OnCreate();
    const Node* edges = Instantiate("UI/Battle/Edges");   // separate canvas, because bullets are drawn over it
    shieldUI = edges->Child("Shield");
    overloadUI = edges->Child("Overload");
}

void UIInGame::Start() {
    levelButtonContainer->SetActive(Static::flags.testMode);
    Static::flags.canShowPopupCustomOfferBackToMain = true;
    Static::flags.canShowPopupCustomOfferSessionStart = false;
}

void UIInGame::ResetUIIngame() {
    // Refills the bars without showing them; the next call hides them.
    ShowBossHealthBar(false, true);
    HideBossHealthBar();
}

// The banner

void UIInGame::StartWaveText(int currentWave, int maxWave) {
    std::string format = UILocalization::GetLocalizedValue(LocalizationKey::txt_currentwave);
    std::string text = FormatText(format, {currentWave, maxWave ? std::to_string(maxWave) : ""});
    // Without a maximum the second value is empty, which would leave a slash with nothing after
    // it.
    if (maxWave == 0) std::erase(text, '/');
    ShowBanner(text, "Wave");
    SetTextStyle("txt_currentwave");
}

void UIInGame::WaveEndText(int rating, std::optional<float> blastY) {
    // Comes before the check, so the old banner goes even if the rating earns no praise.
    waveTextPrefabs->GetNode()->SetActive(false);
    if (rating != 1 && rating != 2) return;
    LocalizationKey key = rating == 1 ? Random::cosmetic.Pick(greatPraise) : Random::cosmetic.Pick(goodPraise);
    ShowBanner(UILocalization::GetLocalizedValue(key), rating == 1 ? "Great" : "Cool",
               blastY ? OffsetFromBlast(*blastY, CountersBottom()) : 0);
    SetTextStyle(std::string(EnumName(key)));
}

void UIInGame::ShowText(const std::string& text) { ShowBanner(text, "Title"); }

void UIInGame::ShowBanner(const std::string& text, const std::string& clip, float offset) {
    waveText->text = waveTextShadow->text = text;
    waveTextLayout->width = clip == "Great" || clip == "Cool" ? praiseWidth : bannerWidth;
    // Switching the node off and on restarts the banner, even if the same clip is played twice in
    // a row.
    waveTextPrefabs->GetNode()->SetActive(false);
    waveTextPrefabs->GetNode()->SetActive(true);
    waveTextPrefabs->Play(clip);
    waveTextPrefabs->GetNode()->SetWorldPosition({0, offset});
    const bool isWave = clip == "Wave";
    // Kept for ClearOfBanner. Praise moved up by 2.05 covers 1.3 to 3.45.
    bannerBottom = (isWave ? ribbonBottom : plateBottom) + offset;
    bannerTop = (isWave ? ribbonTop : plateTop) + offset;
    // Labels already on screen may now lie under the new banner.
    ArrangeLabels();
}

void UIInGame::SetTextStyle(const std::string& key) {
    for (Text* text : {waveText, waveTextShadow}) UILocalization::SetStyleText(key, text);
}

// Pickup labels

void UIInGame::ShowGetItemText(const std::string& itemName, Vec2 position) {
    // The next label in the ring is the one used longest ago; it is taken even if it is still
    // showing.
    Node* label = itemTextPrefabs[currentInuseItemText]->GetNode();
    itemNameTexts[currentInuseItemText]->text = itemName;
    // Hidden first, so that it isn't counted among the others below and starts afresh when it is
    // activated.
    label->SetActive(false);
    // Leaves room for the other labels to move up.
    const auto others = static_cast<float>(std::ranges::count_if(itemTextPrefabs, IsShown));
    const float maxX = Camera::Size().x / 2 - labelHalfWidth;
    // Keeps one line free for each other label: with the counters' bottom at 4 and two others, the
    // limit is 4 - 0.95 - 0.96 = 2.09.
    const float maxY = CountersBottom() - labelTop - others * labelSpacing;
    label->SetWorldPosition({std::clamp(position.x, -maxX, maxX), std::min(position.y, maxY)});
    label->SetActive(true);
    // Has to move on before ArrangeLabels, which takes the label just before this index as the
    // newest.
    currentInuseItemText = (currentInuseItemText + 1) % itemTextPrefabs.size();
    ArrangeLabels();
}

// Moves labels up, above the banner and above newer ones that they would overlap.
void UIInGame::ArrangeLabels() {
    // Sorted from low to high, so one pass is enough: a label lifted above one height is then
    // compared with the next higher one.
    std::set<float> newer;   // their heights
    for (size_t age = 1, count = itemTextPrefabs.size(); age <= count; ++age) {
        // Walks from the newest to the oldest. Adding count keeps the unsigned index from going
        // below 0: with 4 labels and a current index of 0, age 1 gives 3.
        const Animator* label = itemTextPrefabs[(currentInuseItemText + count - age) % count];
        if (!IsShown(label)) continue;
        Vec2 position = label->GetNode()->WorldPosition();
        position.y = ClearOfBanner(position.y);
        for (float y : newer) {
            // The earlier label has also risen, so one that began a line lower is in the way too.
            const bool overlaps = position.y > y - 2 * labelSpacing && position.y < y + labelSpacing;
            // With a newer label at 1, an older one at 0.2 is within 0.04 to 1.48 and moves to
            // 1.48. The new height may touch the banner, so that is checked again.
            if (overlaps) position.y = ClearOfBanner(y + labelSpacing);
        }
        label->GetNode()->SetWorldPosition(position);
        // Stores the final height, so that older labels are stacked above this one.
        newer.insert(position.y);
    }
}

float UIInGame::ClearOfBanner(float labelY) const {
    auto clear = [&labelY](Animator& plate, float bottom, float top) {
        // A plate whose animation has reached Gone no longer blocks labels, though its node is
        // still active.
        const bool isShown = plate.GetNode()->IsActive() && plate.State() != "Gone";
        // A label at 0 fills 0.3 to 0.95. Under a plate from -0.75 to 1.4 it moves to 1.1, so that
        // its lower edge meets the plate's top.
        if (isShown && labelY + labelTop > bottom && labelY + labelBottom < top) labelY = top - labelBottom;
    };
    clear(*waveTextPrefabs, bannerBottom, bannerTop);
    clear(*bossWarning, warningBottom, warningTop);
    return labelY;
}

float UIInGame::CountersBottom() const {   // they are lower on a screen with a notch
    return counters->GetNode()->ToWorld({0, counters->LocalRect().max.y}).y - countersHeight;
}

void UIInGame::SetTextStyleItemText(const std::string& key) {
    // The index already points at the next label to use, so the last one shown is one step back
    // around the ring.
    size_t last = (currentInuseItemText + itemNameTexts.size() - 1) % itemNameTexts.size();
    UILocalization::SetStyleText(key, itemNameTexts[last]);
}

// The boss

void UIInGame::ShowBossHealthBar(bool isShow, bool isReset) {
    // Passing false doesn't hide the bar; HideBossHealthBar is there for that.
    if (isShow) bossHealthBar->SetActive(true);
    if (!isReset) return;
    for (Phase& phase : bossHealthPhases) {
        // A trail still running would go on writing its old fraction over the refilled bar.
        phase.trailTween.Stop();
        phase.health->fillAmount = phase.trail->fillAmount = 1;
        if (phase.mark) phase.mark->SetPicture("Display/boss_mark");
    }
}

void UIInGame::SetBossHealth(int index, float fraction) {
    // A negative index turns into a huge one, so at() throws for it as for one past the end.
    Phase& phase = bossHealthPhases.at(static_cast<size_t>(index));
    phase.health->fillAmount = fraction;
    if (phase.mark && fraction <= 0) phase.mark->SetPicture("Display/boss_mark_passed");
    phase.trailTween.Stop();
    // The health drops at once and the trail follows after a delay. Another hit starts the delay
    // again, from wherever the trail has got to.
    phase.trailTween =
        TweenValue(phase.trail->GetNode(), phase.trail->fillAmount, fraction, trailTime,
                   [trail = phase.trail](float value) { trail->fillAmount = value; }, {.delay = trailDelay});
}

// Power-up screen borders

void UIInGame::ShieldOn() {
    SetBorder(shieldUI, true);
    QuestDataCollection::Instance().EnableShield();
}

void UIInGame::ShieldOff() {
    SetBorder(shieldUI, false);
    QuestDataCollection::Instance().DisableShield();
}

void UIInGame::ShieldBreak(bool isBroken) { shieldUI->Get<Animator>()->Play(isBroken ? "Break" : "Whole"); }

void UIInGame::OverloadOn() {
    SetBorder(overloadUI, true);
    UINaviInGame::Instance()->SetOverloaded(true);
    QuestDataCollection::Instance().EnableOverload();
}

void UIInGame::OverloadOff() {
    SetBorder(overloadUI, false);
    UINaviInGame::Instance()->SetOverloaded(false);
    QuestDataCollection::Instance().DisableOverLoad();
}

// Only the most recently activated border is visible.
void UIInGame::SetBorder(Node* edge, bool on) {
    // Removing the edge first keeps it from being listed twice, and moves a border that is
    // switched on again to the end.
    const bool wasOn = std::erase(activeBorders, edge) > 0;
    if (on) activeBorders.push_back(edge);
    if (on && !wasOn) {   // restarts its animation
        edge->SetActive(false);
        edge->SetActive(true);
    }
    for (Node* border : {shieldUI, overloadUI}) {
        // With the shield on and then overload, only overload shows; when overload ends, the
        // shield's border fades back in.
        const bool isVisible = !activeBorders.empty() && activeBorders.back() == border;
        // A fade left from an earlier call would compete with the new one for the same alpha.
        Tweens::StopAll(*border);
        TweenAlpha(border->Get<Group>(), isVisible ? 1 : 0, borderFade);
    }
}

// For developers

void UIInGame::LoadLevelButton() {
    levelButtonContainer->SetActive(true);
    GameController* battle = GameController::Instance();
    GameData* data = GameData::Instance();
    Node* list = levelButtonContainer->FindDescendant("Content");
    for (const auto& [number, level] : battle->isHardMode() ? data->hardLevels : data->levels) {
        Node* button = Instantiate("UI/Battle/LevelButton", list);
        button->GetInChildren<Text>()->text =
            UILocalization::GetLocalizedValue(LocalizationKey::txt_current_level, number);
        // Copies the number, because the tap comes long after the loop variable is gone.
        button->Get<Button>()->onTap = [this, battle, number = number] {
            battle->LoadLevel(number);
            levelButtonContainer->SetActive(false);
        };
    }
}

void UIInGame::SwitchShipButton() { GameController::Instance()->playerShip->ChangeShip(true); }
