#include "game/screens/social/leaderboard.h"

#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/social/player_name.h"
#include "game/screens/social/profile_popups.h"
#include "game/screens/social/sample_players.h"
#include "game/services/online/avatar.h"
#include "game/services/online/flag_manager.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/ui/screen_preview.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/list.h"

constexpr float listFadeTime = 0.2f;   // s

// The world's best players and those around the player, with the player's own row below.
class LeaderboardController : public SingletonLayer<LeaderboardController> {
public:
    // The screen keeps a copy of the boards, so that rows don't move under the finger.
    void OnEnable() override {
        aroundMeLabel->text = Translate("Around Me");
        global = LeaderboardStatic::Get(BoardKind::Global);
        aroundMe = LeaderboardStatic::Get(BoardKind::Country);
        worldTab->Set(true);
        aroundMeTab->Set(false);
        GlobalOnClick();
    }

    void GlobalOnClick() {
        ShowBoard(global);
        list->ScrollToRow(0);
    }
    void CountryOnClick() {
        ShowBoard(aroundMe);
        auto own = std::ranges::find(aroundMe.records, MyPlayFabManager::AccountId(), &UserProfile::id);
        list->ScrollToRow(own == aroundMe.records.end() ? 0 : static_cast<int>(own - aroundMe.records.begin()));
    }

    bool OnBack() override {
        UINavigatorController::Instance()->HideLeaderboard();
        return true;
    }

    Toggle *worldTab = nullptr, *aroundMeTab = nullptr;

private:
    void ShowBoard(const ReadLeaderboardResponse& board) {
        UserProfile me = LeaderboardStatic::SetMyDataLeaderboard();
        me.rank = std::atoi(aroundMe.rank.c_str());   // both boards have the same ranks, and this one always has ours
        myRow->LoadViewUserProfile(me, true);
        list->fillRow = [&board, me](Node& row, int index) {
            UserProfile player = board.records[static_cast<size_t>(index)];
            const bool isMine = player.id == MyPlayFabManager::AccountId();
            if (isMine && player.name.empty()) player.name = me.name;
            row.Get<ItemLeaderboard>()->LoadViewUserProfile(player, isMine);
        };
        list->SetCount(static_cast<int>(board.records.size()));
        listFade->alpha = 0;
        FadeTo(listFade, 1, listFadeTime);
    }

    Text* aroundMeLabel = nullptr;
    List* list = nullptr;
    FadingGroup* listFade = nullptr;
    ItemLeaderboard* myRow = nullptr;

    ReadLeaderboardResponse global, aroundMe;
    METHODS(GlobalOnClick, CountryOnClick)
    PROPERTIES(SingletonLayer, worldTab, aroundMeTab, aroundMeLabel, list, listFade, myRow)
};
COMPONENT(LeaderboardController)

void CreateLeaderboard::Init() {
    if (auto* screen = LeaderboardController::GetInstance()) screen->Show(LAYER_TYPE::BELOW_NAVIGATOR);
}

void CreateLeaderboard::CloseBoard() { LeaderboardController::Close(); }

bool CreateLeaderboard::IsActive() const { return LeaderboardController::IsOpen(); }

void ItemLeaderboard::LoadViewUserProfile(const UserProfile& profile, bool isMine) {
    userProfile = isMine ? LeaderboardStatic::MyUserProfile() : profile;
    ShowAvatar(*avatar, profile.avatar, isMine);
    flag->GetNode()->SetActive(FlagManager::Instance().ShowCountryFlag(*flag, profile.country));
    name->text = ShownName(profile.name);
    level->text = std::to_string(profile.level);
    stars->text = std::to_string(profile.stars);
    endless->text = std::to_string(profile.endless);
    hardLevel->text = std::to_string(profile.level_hard);
    highlight->SetActive(isMine);

    const bool hasMedal = profile.rank > 0 && std::cmp_less_equal(profile.rank, medals.size());
    const Medal* won = hasMedal ? &medals[static_cast<size_t>(profile.rank - 1)] : nullptr;
    medal->GetNode()->SetActive(won);
    if (won) medal->SetPicture(won->picture);
    name->color = won ? won->nameColor : nameColor;
    rankBox->SetActive(!won && profile.rank > 0);
    rank->text = std::to_string(profile.rank);
}

void ItemLeaderboard::ShowUserInfoOther() {
    if (userProfile) CreateUserInfoOther::Instance().Init(*userProfile);
}

COMPONENT(ItemLeaderboard)

template <bool isAroundMe>
static const Node* PreviewLeaderboard() {
    constexpr int ownRank = 81;
    ReadLeaderboardResponse global, aroundMe{.rank = std::to_string(ownRank)};
    for (int row = 0; row < LeaderboardStatic::MAX_LEADERBOARD; ++row) {
        global.records.push_back(SamplePlayer(row + 1));
        aroundMe.records.push_back(SamplePlayer(ownRank - LeaderboardStatic::MAX_LEADERBOARD / 2 + row));
    }
    UserProfile& own = *std::ranges::find(aroundMe.records, ownRank, &UserProfile::rank);
    own = LeaderboardStatic::SetMyDataLeaderboard();
    own.id = MyPlayFabManager::AccountId();
    own.rank = ownRank;
    LeaderboardStatic::Get(BoardKind::Global) = global;
    LeaderboardStatic::Get(BoardKind::Country) = aroundMe;
    CreateLeaderboard::Instance().Init();
    UINavigatorController::Instance()->ShowHeaderLeaderboard();
    if (isAroundMe) LeaderboardController::Instance()->aroundMeTab->Tap();
    return LeaderboardController::Instance()->GetNode();
}

SCREEN_PREVIEW(.name = "leaderboard", .open = PreviewLeaderboard<false>)
SCREEN_PREVIEW(.name = "leaderboard_around_me", .open = PreviewLeaderboard<true>)
