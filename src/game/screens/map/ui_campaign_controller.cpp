#include "game/screens/map/ui_campaign_controller.h"

#include "game/core/event_dispatcher.h"
#include "game/core/out_game_sound.h"
#include "game/data/game_data.h"
#include "game/data/levels/playable.h"
#include "game/data/static.h"
#include "game/screens/hangar/create_select_ship_drone.h"
#include "game/screens/map/popup_level_confirm.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "platform/ui/area.h"
#include "platform/ui/button.h"

namespace {

constexpr float step = 116;     // canvas units from level to level, upwards
constexpr float margin = 260;   // below the first and above the last
constexpr int group = 8;        // levels; each ends with a boss, and has a miniboss in its middle

bool IsBoss(int level) { return level % group == 0; }
bool IsMiniBoss(int level) { return level % group == group / 2; }

DataKeeper& Keeper() { return *GameData::Instance()->dataKeeper(); }

}   // namespace

int UICampaignController::LevelCount() const { return Static::maxLevel; }
int UICampaignController::MaxLevel() const { return HighestPlayable(Keeper().GetMaxLevel()); }
int UICampaignController::LastPlayed() const { return Keeper().LastPlayedLevel(); }

int UICampaignHardModeController::LevelCount() const { return Static::maxHardModeLevel; }
int UICampaignHardModeController::MaxLevel() const { return Keeper().GetMaxHardLevel(); }
int UICampaignHardModeController::LastPlayed() const { return Keeper().LastPlayedHardLevel(); }

void UICampaignController::Started() {
    InitLevelView();
    isContentLoaded = true;
    UpdatePosition();
}

void UICampaignController::Enabled() {
    if (isContentLoaded) UpdatePosition();
}

// Seen from the map's middle. Each group's way runs alike, its boss to the right of the middle.
Vec2 UICampaignController::PlaceOf(int level) const {
    constexpr float beside[group] = {130, -42, -184, -16, 176, 30, -164, -40};
    float length = static_cast<float>(LevelCount() - 1) * step;
    return {beside[level % group], static_cast<float>(level - 1) * step - length / 2};
}

void UICampaignController::InitLevelView() {
    lb_sumStars->text = std::to_string(Keeper().TotalStar());
    levelMap->Get<Area>()->height = 2 * margin + static_cast<float>(LevelCount() - 1) * step;
    LayWay();
    for (int level = 1; level <= LevelCount(); ++level) MakeLevel(level);
    view->GetNode()->Get<Area>()->Lay();
}

// One smooth line, bright as far as the player has come.
void UICampaignController::LayWay() {
    constexpr float joint = 12;   // canvas units
    std::vector<Vec2> places;
    for (int level = 1; level <= LevelCount(); ++level) places.push_back(PlaceOf(level));
    Path way(places);
    float next = PlaceOf(MaxLevel()).y;
    for (float distance = 0; distance < way.Length(); distance += joint) {
        Vec2 place = way.At(distance);
        (place.y <= next ? wayDone : wayAhead)->points.push_back(place);
    }
}

std::string UICampaignController::FaceOf(int level) const {
    std::string face = IsBoss(level) ? "node_boss" : IsMiniBoss(level) ? "node_miniboss" : "";
    if (level > MaxLevel()) return "Menu/Parts/" + (face.empty() ? "node_locked" : face + "_locked");
    if (!face.empty()) return "Menu/Parts/" + face;
    return IsHard() ? "Screens/Start/Parts/node_open_hard" : "Menu/Parts/node_open";
}

void UICampaignController::MakeLevel(int level) {
    int next = MaxLevel();
    bool isOpen = level <= next, isMarked = IsBoss(level) || IsMiniBoss(level);
    Node* node = Copy(level == next ? "UI/Menu/LevelNodeNext" : "UI/Menu/LevelNode", levelMap);
    node->SetPlace(PlaceOf(level));
    if (level != next || isMarked) node->Child("Face")->Get<Sprite>()->SetPicture(FaceOf(level));
    Text* number = node->Child("lb_level")->Get<Text>();
    number->text = std::to_string(level);
    number->GetNode()->SetActive(isOpen && !isMarked);
    // A boss's sign is larger: its number stands higher, its stars lower.
    float larger = IsBoss(level) ? 26 : 0;
    Node* plate = node->Child("Plate");
    plate->SetActive(isMarked);
    plate->SetPlace(plate->Place() + Vec2{0, larger});
    Node* stars = node->Child("Stars");
    stars->SetPlace(stars->Place() - Vec2{0, larger + (isMarked ? 10 : 0)});
    plate->GetBelow<Text>()->text = std::to_string(level);
    auto* button = node->Get<Button>();
    button->SetInteractable(isOpen);
    button->with = level;
    SetStarLevel(*node, isOpen ? level : 0);
}

void UICampaignController::SetStarLevel(Node& button, int level) {
    int rating = level > 0 ? Keeper().GetStarRatingByLevel(level, IsHard()) : 0;
    Node* stars = button.Child("Stars");
    stars->SetActive(rating > 0);
    for (int star = 0; star < 3; ++star) {
        stars->Child(static_cast<size_t>(star))
            ->Get<Sprite>()
            ->SetPicture(star < rating ? "Menu/Parts/star_won" : "Menu/Parts/star_empty");
    }
}

// Brings the level that was played last, or else the next one, to the middle: the eye goes on from there.
void UICampaignController::UpdatePosition() {
    constexpr float approach = 3 * step;   // what the map is flown over on coming in
    int level = LastPlayed() > 0 ? std::min(LastPlayed(), MaxLevel()) : MaxLevel();
    float fromTop = levelMap->Get<Area>()->Size().y / 2 - PlaceOf(level).y;
    float goal = fromTop - view->Length() / 2;
    view->ScrollTo(std::min(goal + approach, view->Last()), ScrollView::Go::AtOnce);
    view->ScrollTo(std::clamp(goal, 0.0f, view->Last()));
    CallBackShipChoose();
}

void UICampaignController::Level_OnClick(int level) {
    PopupLevelConfirm* popup = PopupLevelConfirm::GetInstance();
    popup->ShowPopup(level, Mode());
    popup->Show(LAYER_TYPE::POPUP);
    if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundClickButton();
    AnalyticDataCollector::PickLevel();
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
}

void UICampaignController::SelectShip_Onclick() {
    Ref<UICampaignController> self = this;
    CreateSelectShipDrone::Init([self] {
        if (self) self->CallBackShipChoose();
    });
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
    if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundClickButton();
}

void UICampaignController::CallBackShipChoose() { img_ShipSelected->SetPicture(CreateSelectShipDrone::Picture()); }

COMPONENT(UICampaignController)
COMPONENT(UICampaignHardModeController)
