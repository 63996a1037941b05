/*
 * Fills the two profile popups, the player's own and another player's, through the same
 * ProfileCard. Its Show writes the records first and goes on to training and ships only if the
 * profile lists ships. Both of those parts remove their old children and build new ones from
 * prefabs, so a card can be shown again with another profile. The previews at the end open the own
 * profile and a made-up one in its short and full form.
 */
#include "game/screens/social/profile_popups.h"

#include "game/core/ui_localization.h"
#include "game/data/static.h"
#include "game/screens/hangar/craft.h"
#include "game/screens/social/player_name.h"
#include "game/screens/social/sample_players.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/online/avatar.h"
#include "game/ui/screen_preview.h"

namespace {

constexpr int trainingSteps = 3;
constexpr float firstMarkDelay = 0.2f, markInterval = 0.04f, markPopTime = 0.2f;   // s
constexpr Color silhouette{0.25f, 0.3f, 0.45f};

// The name is part of the icon's path, and the member pointer says which level belongs to it. The
// order here is the order on the card.
constexpr std::pair<const char*, int UserProfile::*> tracks[] = {
    {"gun", &UserProfile::lv_gun_upgrade}, {"overload", &UserProfile::lv_overload}, {"shield", &UserProfile::lv_shield},
    {"missile", &UserProfile::lv_missile}, {"wealth", &UserProfile::lv_wealth},     {"drones", &UserProfile::lv_drone}};

// Runs from the last child to the first, so the indices still to come stay right even if Destroy
// takes a child out at once. The test before the decrement lets the unsigned index end at 0.
void RemoveChildren(Node& parent) {
    for (size_t index = parent.ChildCount(); index-- > 0;) parent.Child(index)->Destroy();
}

// The level and evolve lists may be shorter than the list of ships; a missing entry counts as
// unknown.
std::optional<int> ItemAt(const std::vector<int>& list, size_t index) {
    return index < list.size() ? std::optional(list[index]) : std::nullopt;
}

// The position of the ship in profile.ships is also its position in the level and evolve lists.
// With ships {0, 1, 2, 4, 5, 7}, ship 4 is at 3 and takes the fourth level. Ship 3 isn't found, so
// the index equals the size, and the card shows a locked silhouette.
void FillShipCard(Node& card, int shipId, const UserProfile& profile) {
    const auto index = static_cast<size_t>(std::ranges::find(profile.ships, shipId) - profile.ships.begin());
    const bool isOwned = index < profile.ships.size();
    const std::optional<int> level = isOwned ? ItemAt(profile.list_ship_level, index) : std::nullopt;
    const std::optional<int> evolve = isOwned ? ItemAt(profile.list_ship_evolve, index) : std::nullopt;
    const Craft ship = Craft::Ship(shipId);

    Sprite& picture = *card.Child("Ship")->Get<Sprite>();
    // The clamp keeps an evolve value from the profile inside the ship's portraits; an unknown one
    // shows the first form.
    picture.SetPicture(ship.portraits[std::clamp(evolve.value_or(0), 0, ship.FormCount() - 1)]);
    if (!isOwned) picture.color = silhouette;
    card.Child("Lock")->SetActive(!isOwned);
    if (level) card.Child("Level")->Get<Text>()->text = UILocalization::GetLocalizedValue("txt_short_level", *level);
    Node& stars = *card.Child("Stars");
    for (int star = 0; std::cmp_less(star, stars.ChildCount()); ++star) {
        Node& node = *stars.Child(static_cast<size_t>(star));
        // There is one star per form, and none at all if the evolve value is unknown.
        node.SetActive(evolve && star < ship.FormCount());
        // Evolve counts from 0, so the first star is won from the start: evolve 2 of four forms
        // gives three won stars and an empty one.
        node.Get<Sprite>()->SetPicture(star <= evolve.value_or(0) ? "Menu/Parts/star_won" : "Menu/Parts/star_empty");
    }
}

class UserInfoOtherController : public Component, public BackHandler {
public:
    void SetUserProfile(const UserProfile& profile) {
        lb_user_name->text = ShownName(profile.name);
        card->Show(profile);
    }
    void CloseBoard() { CreateUserInfoOther::Instance().CloseBoard(); }
    bool OnBack() override {
        CloseBoard();
        return true;
    }

private:
    ProfileCard* card = nullptr;
    Text* lb_user_name = nullptr;
    METHODS(CloseBoard)
    PROPERTIES(Component, card, lb_user_name)
};
COMPONENT(UserInfoOtherController)

}   // namespace

void ProfileCard::Show(const UserProfile& profile) {
    ShowAvatar(*avatarIcon, profile.avatar, profile.id == Static::GetMyIdLeaderboard());
    lb_campaign_stars->text = std::to_string(profile.stars);
    lb_campaign_max_level->text = std::to_string(profile.level);
    lb_endless_highest_wave->text = std::to_string(profile.endless);
    lb_campaign_hard_level->text = std::to_string(profile.level_hard);
    details->SetActive(!profile.ships.empty());
    // Training goes with the ships: without them the levels aren't shown either, and the hidden
    // details keep their old content.
    if (profile.ships.empty()) return;
    ShowTraining(profile);
    ShowShips(profile);
}

// The marks light one by one.
void ProfileCard::ShowTraining(const UserProfile& profile) {
    RemoveChildren(*training);
    // Shared by all tracks, so the marks light in one sequence over the whole card and not per
    // track.
    float delay = firstMarkDelay;
    for (auto [name, field] : tracks) {
        const int level = std::clamp(profile.*field, 0, trainingSteps);
        Node& track = *Instantiate("UI/Online/TrainingTrack", training);
        Sprite& icon = *track.Child("Icon")->Get<Sprite>();
        // Level 0 has no picture of its own and borrows that of level 1, dimmed below.
        icon.SetPicture(FormatText("Menu/Training/{0}-{1}", {name, std::max(level, 1)}));
        icon.alpha = level > 0 ? 1 : 0.35f;
        for (int step = 0; step < trainingSteps; ++step) {
            Node* light = track.Child("Marks")->Child(static_cast<size_t>(step))->Child("Light");
            light->SetActive(step < level);
            if (step >= level) continue;
            light->SetLocalScale(0.0f);
            // The delay grows before it is used: the first mark starts at 0.24 s, the next at 0.28
            // s. With all 18 marks lit, the last starts at 0.92 s.
            TweenLocalScale(light, 1, markPopTime, {.ease = Ease::OutBack, .delay = delay += markInterval});
        }
    }
}

void ProfileCard::ShowShips(const UserProfile& profile) {
    for (Node* row : shipRows) RemoveChildren(*row);
    const auto count = static_cast<size_t>(Craft::ShipCount());
    for (size_t id = 0; id < count; ++id) {
        // Spreads the ids over the rows in order and as evenly as possible. With two rows and nine
        // ships, ids 0 to 4 go to the first row and 5 to 8 to the second. The result stays below
        // the number of rows because id is below count.
        Node* row = shipRows[id * shipRows.size() / count];
        FillShipCard(*Instantiate("UI/Online/ShipCard", row), static_cast<int>(id), profile);
    }
}

void PopupUserInfor::OnEnable() { card->Show(LeaderboardStatic::SetMyDataLeaderboard()); }

// The close button and Back both come through here, so the exit is reported in either case.
void PopupUserInfor::Close_OnClick() {
    Close();
    AnalyticsManager::ProfileExit();
}

bool PopupUserInfor::OnBack() {
    Close_OnClick();
    return true;
}

void CreateUserInfoOther::Init(const UserProfile& profile) {
    Open<UserInfoOtherController>("UI/UserInfoOther/UserInfoOther")->SetUserProfile(profile);
}

COMPONENT(ProfileCard)
COMPONENT(PopupUserInfor)

template <bool hasShips>
static const Node* PreviewOther() {
    // Rank 5 is the sample with the widest name, which puts the title to the test.
    UserProfile profile = SamplePlayer(5);
    if (hasShips) {
        profile.ships = {0, 1, 2, 4, 5, 7};
        profile.list_ship_level = {60, 60, 45, 48, 15, 30};
        profile.list_ship_evolve = {3, 3, 2, 3, 0, 1};
        profile.lv_gun_upgrade = profile.lv_overload = profile.lv_drone = 3;
        profile.lv_shield = profile.lv_wealth = 2;
    }
    CreateUserInfoOther::Instance().Init(profile);
    return Scene::Find("UserInfoOther(Clone)");
}

SCREEN_PREVIEW(.name = "profile_own", .open = PreviewPopup<PopupUserInfor>)
SCREEN_PREVIEW(.name = "profile_other", .open = PreviewOther<false>)
SCREEN_PREVIEW(.name = "profile_other_full", .open = PreviewOther<true>, .settleTime = 1)
