#include "game/services/online/b_main.h"

#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/online/flag_manager.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/sync_data_manager.h"

using protocol::Statistic;

constexpr float refreshInterval = 300;   // s

UserProfile ProfileOf(const protocol::BoardEntry& entry, bool isPvP) {
    const protocol::Profile& player = entry.profile;
    auto campaign = [&](Statistic statistic) {
        auto index = static_cast<size_t>(statistic);
        return index < player.statistics.size() ? player.statistics[index] : 0;
    };
    return {.id = player.id,
            .pvpScore = isPvP ? entry.value : 0,
            .name = player.name,
            .level = isPvP ? campaign(Statistic::Campaign) : entry.value,
            .stars = campaign(Statistic::Stars),
            .endless = campaign(Statistic::Endless),
            .country = player.country,
            .avatar = player.avatar,
            .level_hard = campaign(Statistic::Hard),
            .rank = std::clamp(entry.position, 0, std::numeric_limits<int>::max() - 1) + 1};
}

void BMain::Start() {
    FlagManager::Instance().LoadData();
    StartCoroutine(KeepRefreshing());
}

Coroutine BMain::KeepRefreshing() {
    co_await Until{[] { return MyPlayFabManager::IsLoggedOnPlayFab() && GameData::Instance()->dataKeeper(); }};
    for (;;) {
        Refresh();
        co_await Seconds(refreshInterval);
    }
}

void BMain::RefreshIfChanged() {
    if (posted && *posted != LeaderboardStatic::SetMyDataLeaderboard()) Refresh();
}

// The service runs a connection's calls in order, so the boards show what has just been posted.
void BMain::Refresh() {
    PushDataLeaderboard();
    if (Static::flags.canRequestLeaderBoard) {
        for (BoardKind kind : {BoardKind::Global, BoardKind::Country}) ReadLeaderboard(kind);
    }
    if (Static::flags.canRequestLeaderBoardPvP) {
        for (BoardKind kind : {BoardKind::GlobalPvP, BoardKind::CountryPvP}) ReadLeaderboard(kind);
    }
}

void BMain::PushDataLeaderboard() {
    if (Static::flags.inTesting) return;
    // Until the player has chosen a save, a fresh one would cost the account its places.
    if (!MyPlayFabManager::IsSyncCloudFirstTime() && !SyncDataManager::haveUEverSyncBefore()) {
        posted.emplace();   // differs from every save, so RefreshIfChanged tries again
        return;
    }
    posted = LeaderboardStatic::SetMyDataLeaderboard();
    MyPlayFabManager::PostScore(Statistic::Campaign, posted->level);
    MyPlayFabManager::PostScore(Statistic::Endless, posted->endless);
    MyPlayFabManager::PostScore(Statistic::Hard, posted->level_hard);
    MyPlayFabManager::PostScore(Statistic::Stars, posted->stars);
}

void BMain::ReadLeaderboard(BoardKind kind, std::function<void()> onRead) {
    const bool isPvP = kind == BoardKind::GlobalPvP || kind == BoardKind::CountryPvP;
    auto publish = [=](const Response<protocol::Board>& response) {
        if (response.error) return;
        ReadLeaderboardResponse& board = LeaderboardStatic::Get(kind);
        board.records.clear();
        for (const protocol::BoardEntry& entry : response.result.entries) {
            const UserProfile& player = board.records.emplace_back(ProfileOf(entry, isPvP));
            if (player.id == MyPlayFabManager::AccountId()) board.rank = std::to_string(player.rank);
        }
        if (onRead) onRead();
    };
    const std::string name = MyPlayFabManager::BoardName(isPvP ? Statistic::League : Statistic::Campaign);
    constexpr int count = LeaderboardStatic::MAX_LEADERBOARD;
    if (kind == BoardKind::Global || kind == BoardKind::GlobalPvP)
        MyPlayFabManager::GetLeaderboard({.board = name, .count = count}, publish);
    else MyPlayFabManager::GetLeaderboardAroundMe(name, count, publish);
}

COMPONENT(BMain)
