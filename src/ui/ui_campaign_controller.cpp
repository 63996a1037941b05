/*
 * Builds the campaign map as a tall column of level nodes joined by pieces of way, and scrolls it
 * to the next level to play. Started builds it once; Enabled only scrolls again, and skips even
 * that while there are no nodes yet. How a level looks follows from comparing it with the highest
 * playable one: those below are open and show their stars, that one is current, those above are
 * locked. A click opens PopupLevelConfirm for the level.
 */
#include "ui/ui_campaign_controller.h"

#include "core/event_dispatcher.h"
#include "core/out_game_sound.h"
#include "data/game_data.h"
#include "data/static.h"
#include "level/playable.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/area.h"
#include "platform/ui/button.h"
#include "ui/popup_level_confirm.h"

namespace {

constexpr float step = 116;     // canvas units from level to level, upwards
constexpr float margin = 260;   // below the first and above the last
constexpr int group = 8;        // levels; each ends with a boss, and has a miniboss in its middle

// Each group's way runs alike, its boss to the right of the middle.
Vec2 PlaceOf(int level) {
    // Indexed by the remainder, so the first entry belongs to the bosses at 8, 16 and so on, and
    // level 1 takes the second, -42. Level 3 stands at -16 and 260 + 2 * 116 = 492.
    constexpr float beside[group] = {130, -42, -184, -16, 176, 30, -164, -40};
    return {beside[level % group], margin + static_cast<float>(level - 1) * step};
}

bool IsBoss(int level) { return level % group == 0; }
bool IsMiniBoss(int level) { return level % group == group / 2; }

std::string FaceOf(int level, int maxLevel) {
    std::string face = IsBoss(level) ? "node_boss" : IsMiniBoss(level) ? "node_miniboss" : "";
    // A locked boss gives "node_boss_locked", a locked plain level just "node_locked".
    if (level > maxLevel) return "Menu/Parts/" + (face.empty() ? "node_locked" : face + "_locked");
    // Only plain levels have a picture for being current; a boss or miniboss keeps its own.
    if (face.empty()) face = level == maxLevel ? "node_current" : "node_open";
    return "Menu/Parts/" + face;
}

}   // namespace

void UICampaignController::Started() { InitLevelView(); }

void UICampaignController::Enabled() {
    if (!buttons.empty()) UpdatePosition();
}

void UICampaignController::InitLevelView() {
    DataKeeper& keeper = *GameData::Instance()->dataKeeper();
    lb_sumStars->text = std::to_string(keeper.TotalStar());
    int maxLevel = HighestPlayable(keeper.GetMaxLevel());
    // There is one step fewer than there are levels, which leaves exactly one margin above the
    // last.
    levelMap->Get<Area>()->height = 2 * margin + (Static::maxLevel - 1) * step;
    // The way into the highest playable level already counts as flown: if that is level 5, the
    // piece from 4 to 5 is done and the one from 5 to 6 lies ahead.
    for (int level = 2; level <= Static::maxLevel; ++level) LayWay(level - 1, level, level <= maxLevel);
    for (int level = 1; level <= Static::maxLevel; ++level) buttons.push_back(MakeLevel(level, maxLevel));
    // Laid only after the height and the children are there, and before UpdatePosition, which
    // reads the map's size.
    levelMap->Get<Area>()->Lay();
    UpdatePosition();
}

void UICampaignController::LayWay(int from, int to, bool isFlown) {
    Vec2 way = PlaceOf(to) - PlaceOf(from);
    Node* piece = Copy(isFlown ? "UI/Menu/WayDone" : "UI/Menu/WayAhead", levelMap);
    Area* area = piece->Get<Area>();
    area->width = way.Length();
    // The piece is centred on the middle of the way and then turned along it; half its height
    // comes off because bottom is an edge. From level 1 at (-42, 260) to level 2 at (-184, 376)
    // the middle is (-113, 318).
    area->bottom = PlaceOf(from).y + way.y / 2 - area->height / 2;
    piece->SetPlace({PlaceOf(from).x + way.x / 2, 0});
    piece->SetTurn(way.Angle());
}

Node* UICampaignController::MakeLevel(int level, int maxLevel) {
    Node* node = Copy("UI/Menu/LevelNode", levelMap);
    Area* area = node->Get<Area>();
    area->bottom = PlaceOf(level).y - area->height / 2;
    // The height is given by the area's bottom, so the place carries only the sideways offset.
    node->SetPlace({PlaceOf(level).x, 0});
    bool isOpen = level <= maxLevel, isMarked = IsBoss(level) || IsMiniBoss(level);
    node->Child("Face")->Get<Sprite>()->SetPicture(FaceOf(level, maxLevel));
    Text* number = node->Child("lb_level")->Get<Text>();
    number->text = std::to_string(level);
    number->GetNode()->SetActive(isOpen && !isMarked);
    if (level == maxLevel && !isMarked) number->color = {0.04f, 0.055f, 0.1f};   // ink on gold
    Node* plate = node->Child("Plate");
    plate->SetActive(isMarked);
    plate->GetBelow<Text>()->text = std::to_string(level);
    auto* button = node->Get<Button>();
    button->SetInteractable(isOpen);
    button->with = level;
    // The current level and the locked ones pass 0, which hides the stars.
    SetStarLevel(*node, isOpen && level < maxLevel ? level : 0);
    return node;
}

void UICampaignController::SetStarLevel(Node& button, int level) {
    Node* stars = button.Child("Stars");
    stars->SetActive(level > 0);
    // Level 0 stands for no stars and is not looked up. The false asks for the normal campaign's
    // rating, not hard mode's.
    int rating = level > 0 ? GameData::Instance()->dataKeeper()->GetStarRatingByLevel(level, false) : 0;
    for (int star = 0; star < 3; ++star) {
        stars->Child(static_cast<size_t>(star))
            ->Get<Sprite>()
            ->SetPicture(star < rating ? "Menu/Parts/star_won" : "Menu/Parts/star_empty");
    }
}

// The next level stands a little below the middle.
void UICampaignController::UpdatePosition() {
    int next = HighestPlayable(GameData::Instance()->dataKeeper()->GetMaxLevel());
    // Places are measured from the bottom but the scroll from the top, hence the subtraction. In a
    // view 1000 long the level comes to stand 550 below its top edge, unless the scroll ends
    // sooner.
    float fromTop = levelMap->Get<Area>()->Size().y - PlaceOf(next).y;
    view->ScrollTo(fromTop - view->Length() * 0.55f, ScrollView::Go::AtOnce);
}

void UICampaignController::Level_OnClick(int level) {
    PopupLevelConfirm* popup = PopupLevelConfirm::GetInstance();
    // Filled before it is shown, so the popup doesn't appear with the level chosen last time.
    popup->ShowPopup(level, MODE_PLAY::CAMPAIGN);
    popup->Show(LAYER_TYPE::POPUP);
    if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundClickButton();
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
}

COMPONENT(UICampaignController)
