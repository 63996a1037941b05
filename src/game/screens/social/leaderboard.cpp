#include "game/screens/social/leaderboard.h"

#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/social/ranking_board.h"
#include "game/screens/social/sample_players.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/ui/screen_preview.h"
#include "game/ui/singleton_layer.h"

// The campaign's leaderboards. It shows a copy of them, so that rows don't move under the finger.
class LeaderboardController : public SingletonLayer<LeaderboardController> {
public:
    void OnEnable() override {
        const ReadLeaderboardResponse& aroundMe = LeaderboardStatic::Get(BoardKind::Country);
        board->Clear();
        board->AppendWorld(LeaderboardStatic::Get(BoardKind::Global).records);
        board->SetAroundMe(aroundMe.records);
        UserProfile me = LeaderboardStatic::SetMyDataLeaderboard();
        me.rank = std::atoi(aroundMe.rank.c_str());   // both boards have the same ranks, and this one always has ours
        board->SetOwnRow(std::move(me));
        alone->SetActive(LeaderboardStatic::Get(BoardKind::Global).records.size() <= 1);
    }

    bool OnBack() override {
        UINavigatorController::Instance()->HideLeaderboard();
        return true;
    }

private:
    RankingBoard* board = nullptr;
    Node* alone = nullptr;   // says how to join others
    PROPERTIES(SingletonLayer, board, alone)
};
COMPONENT(LeaderboardController)

void CreateLeaderboard::Init() {
    if (auto* screen = LeaderboardController::GetInstance()) screen->Show(LAYER_TYPE::BELOW_NAVIGATOR);
}

void CreateLeaderboard::CloseBoard() { LeaderboardController::Close(); }

bool CreateLeaderboard::IsActive() const { return LeaderboardController::IsOpen(); }

// A player on a campaign leaderboard.
class ItemLeaderboard : public LeaderboardRow {
    void ShowDetails(const UserProfile& player) override {
        level->text = std::to_string(player.level);
        stars->text = std::to_string(player.stars);
        endless->text = std::to_string(player.endless);
        hardLevel->text = std::to_string(player.level_hard);

        const bool hasMedal = player.rank > 0 && std::cmp_less_equal(player.rank, medals.size());
        medal->GetNode()->SetActive(hasMedal);
        if (hasMedal) medal->SetPicture(medals[static_cast<size_t>(player.rank - 1)]);
        rankBox->SetActive(!hasMedal && player.rank > 0);
        rank->text = std::to_string(player.rank);
    }

    Sprite* medal = nullptr;
    Node* rankBox = nullptr;
    Text *rank = nullptr, *level = nullptr, *stars = nullptr, *endless = nullptr, *hardLevel = nullptr;
    std::vector<SpriteName> medals;   // from the first place on
    PROPERTIES(LeaderboardRow, medal, rankBox, rank, level, stars, endless, hardLevel, medals)
};
COMPONENT(ItemLeaderboard)

static const Node* PreviewAlone() {
    UserProfile me = LeaderboardStatic::SetMyDataLeaderboard();
    me.id = MyPlayFabManager::AccountId();
    me.rank = 1;
    for (BoardKind kind : {BoardKind::Global, BoardKind::Country})
        LeaderboardStatic::Get(kind) = {.records = {me}, .rank = "1"};
    CreateLeaderboard::Instance().Init();
    UINavigatorController::Instance()->ShowHeaderLeaderboard();
    return LeaderboardController::Instance()->GetNode();
}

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
    Node* screen = LeaderboardController::Instance()->GetNode();
    if (isAroundMe) screen->Child("Page/Board/Tabs/AroundMe")->Get<Toggle>()->Tap();
    return screen;
}

SCREEN_PREVIEW(.name = "leaderboard", .open = PreviewLeaderboard<false>)
SCREEN_PREVIEW(.name = "leaderboard_alone", .open = PreviewAlone)
SCREEN_PREVIEW(.name = "leaderboard_around_me", .open = PreviewLeaderboard<true>)
