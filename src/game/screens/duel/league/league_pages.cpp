/*
 * Fills the league pages that open over the duel tab, and registers previews of them. The reward
 * page takes its rows from PvPRankingDatabase, the leaderboard shows the records held in
 * LeaderboardStatic, and the shop page just leads to the main shop. The reward list and the
 * leaderboard are filled in Start, so their data must be there before the page opens;
 * PreviewLeaderboard stores its sample records first for that reason.
 */
#include "game/screens/duel/league/league_pages.h"

#include "game/screens/duel/league/league_widgets.h"
#include "game/screens/duel/tab_pvp_mode.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/shop/shop_screen.h"
#include "game/screens/social/ranking_board.h"
#include "game/screens/social/sample_players.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/ui/screen_preview.h"

// Lists the ladder from the top, and marks the player's step.
class UIRewardPvP : public Component {
public:
    void Start() override {
        const PvPRankingDatabase& ladder = PvPRankingDatabase::Instance();
        const size_t top = ladder.PvPRankings.size() - 1, own = ladder.Locate(PlumDataManager::CachedPoints()).index;
        // The indexes are captured by value because the list keeps this function after Start has
        // returned.
        list->fillRow = [&ladder, top, own](Node& row, int line) {
            const size_t index = top - static_cast<size_t>(line);
            row.Get<PvPRewardReview>()->ShowInfo(ladder.PvPRankings[index]);
            row.Child("Range/Text")->Get<Text>()->text = ladder.RangeText(index);
            row.Child("Best")->SetActive(index == top);
            row.Child("Mine")->SetActive(index == own);
        };
        // Follows the assignment of fillRow, so that the rows have their filler once the list has
        // a count.
        list->SetCount(static_cast<int>(ladder.PvPRankings.size()));
        list->ScrollToRow(static_cast<int>(top - own));
    }

private:
    List* list = nullptr;
    PROPERTIES(Component, list)
};
COMPONENT(UIRewardPvP)

class UIShopPvP : public Component {
    void GoToShop() { ShopCrystalSupplyController::Open(ShopPage::Supplies); }
    METHODS(GoToShop)
    PROPERTIES(Component)
};
COMPONENT(UIShopPvP)

class LeaderboardControllerPvP : public Component {
public:
    void Start() override {
        board->AppendWorld(LeaderboardStatic::Get(BoardKind::GlobalPvP).records);
        board->SetAroundMe(LeaderboardStatic::Get(BoardKind::CountryPvP).records);
    }

private:
    RankingBoard* board = nullptr;
    PROPERTIES(Component, board)
};
COMPONENT(LeaderboardControllerPvP)

namespace {

void PrepareLeague() {
    MyPlayFabManager::Instance();   // logs in
}

// Takes the tab's handler as a template argument, which makes a separate function without
// arguments for each page.
template <void (TabPvPMode::*open)()>
const Node* PreviewPage() {
    PlumDataManager::SetSettled(INT_MAX, 0);   // so that no season box covers the page
    UINavigatorController::Instance()->SwitchToPlayPvP();
    (TabPvPMode::Instance()->*open)();
    // The handler returns nothing, so the page is found by search. The filter passes over pages
    // that are present but hidden.
    return TabPvPMode::Instance()->GetNode()->GetInChildren<LeaguePage>(Node::Filter::Active)->GetNode();
}

const Node* PreviewLeaderboard() {
    PlumDataManager::SetSettled(INT_MAX, 0);
    std::vector<UserProfile> players;
    // Scores fall evenly with rank, from 4000 at rank 1 to 200 at rank 20.
    for (int rank = 1; rank <= 20; ++rank) players.emplace_back(SamplePlayer(rank)).pvpScore = 4200 - 200 * rank;
    // Index 4 is rank 5, with 3200 points; it gets the account's id so that the player appears on
    // the board.
    players[4].id = MyPlayFabManager::AccountId();
    for (BoardKind kind : {BoardKind::GlobalPvP, BoardKind::CountryPvP}) LeaderboardStatic::Get(kind).records = players;
    UINavigatorController::Instance()->SwitchToPlayPvP();
    // The popup is opened directly here, not through a handler of the tab, so the header is
    // switched separately.
    UINavigatorController::Instance()->ShowHeaderLeaderboard();
    CreateLeaderboardPvP::Instance().Init(*TabPvPMode::Instance()->GetNode());
    return TabPvPMode::Instance()->GetNode()->GetInChildren<LeaguePage>(Node::Filter::Active)->GetNode();
}

}   // namespace

SCREEN_PREVIEW(.name = "duel_league", .prepare = PrepareLeague, .open = PreviewPage<&TabPvPMode::OnClickLB>)
SCREEN_PREVIEW(.name = "duel_rewards", .prepare = PrepareLeague, .open = PreviewPage<&TabPvPMode::OnClickReward>)
SCREEN_PREVIEW(.name = "duel_shop", .prepare = PrepareLeague, .open = PreviewPage<&TabPvPMode::OnClickShopPvP>)
SCREEN_PREVIEW(.name = "duel_leaderboard", .prepare = PrepareLeague, .open = PreviewLeaderboard)
