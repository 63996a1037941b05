#include "game/screens/map/ui_campaign_controller.h"

#include "game/core/event_dispatcher.h"
#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/hangar/create_select_ship_drone.h"
#include "game/screens/map/popup_level_confirm.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/ui/tooltips.h"
#include "platform/ui/button.h"
#include "platform/ui/layout.h"

namespace {

constexpr float levelSpacing = 116;   // canvas units, upwards
constexpr float margin = 260;         // below the first and above the last
constexpr int groupSize = 8;          // levels; each ends with a boss, and has a miniboss in its middle

// Canvas units. These icons would cover the usual ring around the next level.
constexpr float bossRingSize = 324, miniBossRingSize = 256;

bool IsBoss(int level) { return level % groupSize == 0; }
bool IsMiniBoss(int level) { return level % groupSize == groupSize / 2; }

}   // namespace

int UICampaignController::LevelCount() const { return Static::maxLevel; }
int UICampaignController::LastPlayed() const { return Save().LastPlayedLevel(); }

int UICampaignHardModeController::LevelCount() const { return Static::maxHardModeLevel; }
int UICampaignHardModeController::LastPlayed() const { return Save().LastPlayedHardLevel(); }

void UICampaignController::Start() {
    InitLevelView();
    isContentLoaded = true;
    UpdatePosition();
}

void UICampaignController::OnEnable() {
    if (isContentLoaded) UpdatePosition();
}

// Relative to the map's centre. Every group has the same shape, with its boss right of the centre.
Vec2 UICampaignController::LevelPosition(int level) const {
    constexpr float offsetsX[groupSize] = {130, -42, -184, -16, 176, 30, -164, -40};
    float length = static_cast<float>(LevelCount() - 1) * levelSpacing;
    return {offsetsX[level % groupSize], static_cast<float>(level - 1) * levelSpacing - length / 2};
}

void UICampaignController::InitLevelView() {
    nextLevel = IsHard() ? Save().GetMaxHardLevel() : Save().GetMaxLevel();
    lb_sumStars->text = std::to_string(Save().TotalStar());
    levelMap->Get<Layout>()->height = 2 * margin + static_cast<float>(LevelCount() - 1) * levelSpacing;
    BuildPath();
    for (int level = 1; level <= LevelCount(); ++level) CreateLevelButton(level);
    view->GetNode()->Get<Layout>()->UpdateLayout();
}

// One smooth line through all levels, highlighted up to the next one to play.
void UICampaignController::BuildPath() {
    constexpr float segmentLength = 12;   // canvas units
    std::vector<Vec2> positions;
    for (int level = 1; level <= LevelCount(); ++level) positions.push_back(LevelPosition(level));
    Path path(positions);
    float next = LevelPosition(nextLevel).y;
    for (float distance = 0; distance < path.Length(); distance += segmentLength) {
        Vec2 position = path.At(distance);
        (position.y <= next ? pathDone : pathAhead)->points.push_back(position);
    }
}

std::string UICampaignController::LevelSprite(int level) const {
    std::string sprite = IsBoss(level) ? "node_boss" : IsMiniBoss(level) ? "node_miniboss" : "";
    if (level > nextLevel) return "Menu/Parts/" + (sprite.empty() ? "node_locked" : sprite + "_locked");
    if (!sprite.empty()) return "Menu/Parts/" + sprite;
    return IsHard() ? "Screens/Start/Parts/node_open_hard" : "Menu/Parts/node_open";
}

void UICampaignController::CreateLevelButton(int level) {
    bool isUnlocked = level <= nextLevel, isMarked = IsBoss(level) || IsMiniBoss(level);
    Node* node = Instantiate(level == nextLevel ? "UI/Menu/LevelNodeNext" : "UI/Menu/LevelNode", levelMap);
    node->SetLocalPosition(LevelPosition(level));
    if (level != nextLevel || isMarked) node->Child("Face")->Get<Sprite>()->SetPicture(LevelSprite(level));
    if (isMarked) {
        auto* ring = node->Child("Ring")->Get<Layout>();
        ring->width = ring->height = IsBoss(level) ? bossRingSize : miniBossRingSize;
    }
    Text* number = node->Child("lb_level")->Get<Text>();
    number->text = std::to_string(level);
    number->GetNode()->SetActive(isUnlocked && !isMarked);
    // A boss icon is larger, so its number moves up and its stars move down.
    float bossOffset = IsBoss(level) ? 26 : 0;
    Node* plate = node->Child("Plate");
    plate->SetActive(isMarked);
    plate->SetLocalPosition(plate->LocalPosition() + Vec2{0, bossOffset});
    Node* stars = node->Child("Stars");
    stars->SetLocalPosition(stars->LocalPosition() - Vec2{0, bossOffset + (isMarked ? 10 : 0)});
    plate->GetInChildren<Text>()->text = std::to_string(level);
    node->Get<Button>()->argument = level;
    levelNodes.push_back(node);
    SetStarLevel(*node, isUnlocked ? level : 0);
}

void UICampaignController::SetStarLevel(Node& button, int level) {
    int rating = level > 0 ? Save().GetStarRatingByLevel(level, IsHard()) : 0;
    Node* stars = button.Child("Stars");
    stars->SetActive(rating > 0);
    for (int star = 0; star < 3; ++star) {
        stars->Child(static_cast<size_t>(star))
            ->Get<Sprite>()
            ->SetPicture(star < rating ? "Menu/Parts/star_won" : "Menu/Parts/star_empty");
    }
}

// Scrolls to centre the last played level, or else the next one.
void UICampaignController::UpdatePosition() {
    constexpr float scrollInDistance = 3 * levelSpacing;   // length of the scroll animation on entering
    int level = LastPlayed() > 0 ? std::min(LastPlayed(), nextLevel) : nextLevel;
    float fromTop = levelMap->Get<Layout>()->Size().y / 2 - LevelPosition(level).y;
    float target = fromTop - view->ViewportLength() / 2;
    view->ScrollTo(std::min(target + scrollInDistance, view->MaxOffset()), ScrollView::ScrollMode::Instant);
    view->ScrollTo(std::clamp(target, 0.0f, view->MaxOffset()));
    CallBackShipChoose();
}

void UICampaignController::RejectLockedLevel(int level) {
    Node* node = levelNodes[static_cast<size_t>(level - 1)];
    if (Node* face = node->Child("Face"); !face->IsAnimated()) Shake(face, 8, 0.3f, {.realTime = true});
    ShowToolTip(*node, UILocalization::GetLocalizedValue("txt_level_locked", level - 1));
}

void UICampaignController::Level_OnClick(int level) {
    if (level > nextLevel) return RejectLockedLevel(level);
    PopupLevelConfirm* popup = PopupLevelConfirm::GetInstance();
    popup->ShowPopup(level, Mode());
    popup->Show(LAYER_TYPE::POPUP);
    AnalyticDataCollector::PickLevel();
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
}

void UICampaignController::SelectShip_Onclick() {
    CreateSelectShipDrone::Init([self = Ref(this)] {
        if (self) self->CallBackShipChoose();
    });
}

void UICampaignController::CallBackShipChoose() {
    img_ShipSelected->SetPicture(CreateSelectShipDrone::SelectedShipSprite());
}

COMPONENT(UICampaignController)
COMPONENT(UICampaignHardModeController)
