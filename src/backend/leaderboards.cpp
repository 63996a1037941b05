#include "backend/leaderboards.h"

#include <algorithm>

#include "backend/rankings.h"

namespace backend {

using protocol::Statistic;

namespace {

// A computer pilot starts each season at this many points per percent of strength, and stays near that.
constexpr int pointsPerStrength = 20;
constexpr int computerLeeway = 200;   // points

int StartingPoints(const Published::ComputerPilot& pilot) { return pilot.strength * pointsPerStrength; }

Statistic FindStatistic(std::string_view name) {
    const auto* found = std::ranges::find(protocol::statisticNames, name);
    Require(found != std::end(protocol::statisticNames), "unknown statistic");
    return static_cast<Statistic>(found - protocol::statisticNames);
}

int HighestValue(Statistic statistic, const Limits& limits) {
    switch (statistic) {
        case Statistic::Campaign:
        case Statistic::Hard: return limits.levels;
        case Statistic::Stars: return limits.stars;
        default: return limits.statisticValue;
    }
}

void LockAccount(Database& database, const std::string& account) {
    database.Run("UPDATE accounts SET name = name WHERE id = $1", {account});
}

// Nothing runs at midnight: the first call of a season enters the computer pilots.
Ranking OpenRanking(Request& request, Statistic statistic, int season) {
    Ranking ranking(request.database, statistic, season);
    if (statistic != Statistic::League || request.shared.openedSeason == season) return ranking;
    const auto published = request.GetPublished();
    for (const Published::ComputerPilot& pilot : published->league.computerPilots) {
        if (ranking.ValueOf(pilot.id)) continue;
        request.database.Transaction([&] {
            LockAccount(request.database, pilot.id);
            if (!ranking.ValueOf(pilot.id)) ranking.Set(pilot.id, StartingPoints(pilot));
        });
    }
    request.shared.openedSeason = season;
    return ranking;
}

template <class Query>
protocol::Board ReadBoard(Request& request, const std::string& name, int count, Query query) {
    const Statistic statistic = FindStatistic(name);
    Require(count >= 1 && count <= protocol::maxBoardEntries, "the count should be from 1 to 100");
    const Season season = request.CurrentSeason();
    return {query(OpenRanking(request, statistic, season.number)), season.number, season.end, request.time};
}

protocol::LeagueScore AddScorePvP(Request& request, const protocol::ScoreChange& change) {
    const auto published = request.GetPublished();
    const Published::ComputerPilot* computer = published->FindComputerPilot(change.id);
    Require(computer || change.id == request.caller.account, "these are another player's points",
            ErrorCode::NotAllowed);
    const int stake = published->league.largestStake;
    Require(change.score >= -stake && change.score <= stake, "more than the largest stake", ErrorCode::TooLarge);
    request.LimitAccount(request.shared.scoreChanges, "too many duels");

    const int lowest = computer ? std::max(StartingPoints(*computer) - computerLeeway, 0) : 0;
    const int highest = computer ? StartingPoints(*computer) + computerLeeway : request.shared.limits.statisticValue;
    protocol::LeagueScore result{.version = published->SeasonAt(request.time).number};
    Ranking ranking = OpenRanking(request, Statistic::League, result.version);
    request.Write([&] {
        if (computer) LockAccount(request.database, change.id);
        result.currentScore = std::clamp(ranking.ValueOf(change.id).value_or(0) + change.score, lowest, highest);
        ranking.Set(change.id, result.currentScore);
    });
    return result;
}

}   // namespace

protocol::Empty SetStatistic(Request& request, const protocol::SetStatistic& call) {
    const Statistic statistic = FindStatistic(call.name);
    Require(statistic != Statistic::League, "only duels move league points", ErrorCode::NotAllowed);
    Require(call.value >= 0 && call.value <= HighestValue(statistic, request.shared.limits),
            "the value is out of range");
    Ranking ranking(request.database, statistic, request.CurrentSeason().number);
    // Games post every few minutes, mostly what is stored already.
    if (ranking.ValueOf(request.caller.account) != call.value)
        request.Write([&] { ranking.Set(request.caller.account, call.value); });
    return {};
}

protocol::Board BoardPage(Request& request, const protocol::BoardPage& call) {
    Require(call.start >= 0 && call.start <= request.shared.limits.boardStart, "the start is out of range");
    return ReadBoard(request, call.board, call.count, [&](const Ranking& ranking) {
        if (!call.friendsOnly) return ranking.Page(call.start, call.count);
        if (call.start > 0) return std::vector<protocol::BoardEntry>();
        std::vector<protocol::BoardEntry> alone = ranking.Around(request.caller.account, 1);
        alone[0].position = 0;
        return alone;
    });
}

protocol::Board BoardAround(Request& request, const protocol::BoardAround& call) {
    return ReadBoard(request, call.board, call.count,
                     [&](const Ranking& ranking) { return ranking.Around(request.caller.account, call.count); });
}

Json RunFunction(Request& request, const protocol::RunFunction& call) {
    Require(call.name == "AddScorePvP", "unknown function");
    return engine::WriteRecord(AddScorePvP(request, ReadArguments<protocol::ScoreChange>(call.argument)));
}

}   // namespace backend
