// A ranking is one index range, ordered by a sort key that combines the value (descending) with the player's arrival
// number at that value, so that of equal values the earlier one leads.
//
// Counting all the rows ahead of a player would take 50 ms at a million accounts, and a fifth of them may share the
// player's value. So `value_counts` holds the number of players at each value, and `block_counts` splits that by blocks
// of arrival numbers. A position is the sum over the higher values, plus the sum over the earlier blocks, plus a count
// within the player's own block.

#include "backend/rankings.h"

#include <algorithm>

#include "backend/profile.h"

namespace backend {

using protocol::BoardEntry;
using protocol::Statistic;

namespace {

constexpr int64_t arrivalsPerValue = int64_t{1} << 40;
constexpr int64_t arrivalsPerBlock = 1024;
constexpr int64_t unrankedKey = arrivalsPerValue;   // behind everybody, even those at 0
constexpr size_t valueColumn = profileColumnCount, keyColumn = profileColumnCount + 1;

int64_t SortKey(int64_t value, int64_t arrival) { return -value * arrivalsPerValue + arrival; }
int64_t BlockOf(int64_t value, int64_t sortKey) { return (sortKey - SortKey(value, 0)) / arrivalsPerBlock; }

// By Statistic.
constexpr Sql updateProfile[] = {
    "UPDATE accounts SET campaign = $2 WHERE id = $1",
    "UPDATE accounts SET endless = $2 WHERE id = $1",
    "UPDATE accounts SET hard = $2 WHERE id = $1",
    "UPDATE accounts SET stars = $2 WHERE id = $1",
    "UPDATE accounts SET league = $2, league_season = $3 WHERE id = $1",
};

}   // namespace

Ranking::Ranking(Database& database, Statistic statistic, int season)
    : database(database),
      statistic(statistic),
      season(season),
      board(static_cast<int>(statistic) + (statistic == Statistic::League ? season - 1 : 0)) {}

std::optional<int> Ranking::ValueOf(const std::string& account) const {
    auto rows = database.Run("SELECT value FROM rankings WHERE account = $1 AND board = $2", {account, board});
    return rows.empty() ? std::nullopt : std::optional(static_cast<int>(rows[0].Int(0)));
}

void Ranking::Set(const std::string& account, int value) {
    const auto old =
        database.Run("SELECT value, sort_key FROM rankings WHERE account = $1 AND board = $2", {account, board});
    if (!old.empty() && old[0].Int(0) == value) return;
    const Sql update = updateProfile[static_cast<size_t>(statistic)];
    if (statistic == Statistic::League) database.Run(update, {account, value, season});
    else database.Run(update, {account, value});

    // The lower count first, or two players who swap values could deadlock.
    if (!old.empty() && old[0].Int(0) < value) Leave(old[0].Int(0), old[0].Int(1));
    const int64_t arrival = Arrive(value);
    if (!old.empty() && old[0].Int(0) > value) Leave(old[0].Int(0), old[0].Int(1));
    database.Run(R"(INSERT INTO rankings VALUES ($1, $2, $3, $4)
                    ON CONFLICT (account, board) DO UPDATE SET value = $3, sort_key = $4)",
                 {account, board, value, SortKey(value, arrival)});
}

int64_t Ranking::Arrive(int64_t value) {
    const auto counted = database.Run(R"(INSERT INTO value_counts VALUES ($1, $2, 1, 1) ON CONFLICT (board, value)
            DO UPDATE SET players = value_counts.players + 1, arrivals = value_counts.arrivals + 1 RETURNING arrivals)",
                                      {board, value});
    const int64_t arrival = counted[0].Int(0);
    database.Run(R"(INSERT INTO block_counts VALUES ($1, $2, $3, 1)
                    ON CONFLICT (board, value, block) DO UPDATE SET players = block_counts.players + 1)",
                 {board, value, arrival / arrivalsPerBlock});
    return arrival;
}

void Ranking::Leave(int64_t value, int64_t sortKey) {
    database.Run("UPDATE value_counts SET players = players - 1 WHERE board = $1 AND value = $2", {board, value});
    database.Run("DELETE FROM value_counts WHERE board = $1 AND value = $2 AND players = 0", {board, value});
    const std::initializer_list<Database::Value> block = {board, value, BlockOf(value, sortKey)};
    database.Run("UPDATE block_counts SET players = players - 1 WHERE board = $1 AND value = $2 AND block = $3", block);
    database.Run("DELETE FROM block_counts WHERE board = $1 AND value = $2 AND block = $3 AND players = 0", block);
}

BoardEntry Ranking::ReadEntry(const Row& row, int position) const {
    return {position, static_cast<int>(row.Int(valueColumn)), ReadProfile(row, season)};
}

std::vector<BoardEntry> Ranking::Page(int start, int count) const {
    std::vector<BoardEntry> entries;
    for (const Row& row : database.Run("SELECT " PROFILE_COLUMNS R"(, value FROM (
                 SELECT account, value, sort_key FROM rankings WHERE board = $1 ORDER BY sort_key LIMIT $2 OFFSET $3
             ) AS page JOIN accounts ON id = account ORDER BY sort_key)",
                                       {board, count, start}))
        entries.push_back(ReadEntry(row, start++));
    return entries;
}

std::vector<BoardEntry> Ranking::Around(const std::string& account, int count) const {
    const Row own = database
                        .Run("SELECT " PROFILE_COLUMNS R"(, value, sort_key
             FROM accounts LEFT JOIN rankings ON account = id AND board = $2 WHERE id = $1)",
                             {account, board})
                        .at(0);
    const bool isRanked = !own.Text(keyColumn).empty();
    const int64_t key = isRanked ? own.Int(keyColumn) : unrankedKey;
    const int64_t value = isRanked ? own.Int(valueColumn) : -1;
    const int64_t block = BlockOf(value, key);

    const Row counts = database.Run(R"(SELECT
             (SELECT SUM(players) FROM value_counts WHERE board = $1 AND value > $2),
             (SELECT SUM(players) FROM block_counts WHERE board = $1 AND value = $2 AND block < $6),
             (SELECT COUNT(*) FROM rankings WHERE board = $1 AND sort_key >= $3 AND sort_key < $4),
             (SELECT COUNT(*) FROM (SELECT 1 FROM rankings WHERE board = $1 AND sort_key > $4 LIMIT $5) AS behind))",
                                    {board, value, SortKey(value, block * arrivalsPerBlock), key, count, block})[0];
    const int position = static_cast<int>(counts.Int(0) + counts.Int(1) + counts.Int(2));

    // Half on each side; near either end of the ranking, the other side fills up.
    const int others = count - 1;
    const int ahead = std::min(position, others - std::min(static_cast<int>(counts.Int(3)), others / 2));
    const std::vector<Row> rows = database.Run("SELECT " PROFILE_COLUMNS R"(, value, sort_key FROM (
                 SELECT * FROM (SELECT account, value, sort_key FROM rankings
                                WHERE board = $1 AND sort_key < $2 ORDER BY sort_key DESC LIMIT $3) AS ahead
                 UNION ALL
                 SELECT * FROM (SELECT account, value, sort_key FROM rankings
                                WHERE board = $1 AND sort_key > $2 ORDER BY sort_key LIMIT $4) AS behind
             ) AS neighbours JOIN accounts ON id = account WHERE id <> $5 ORDER BY sort_key)",
                                               {board, key, ahead, others - ahead, account});

    const auto firstBehind = std::ranges::find_if(rows, [&](const Row& row) { return row.Int(keyColumn) > key; });
    int next = position - static_cast<int>(firstBehind - rows.begin());
    std::vector<BoardEntry> entries;
    for (auto row = rows.begin(); row != firstBehind; ++row) entries.push_back(ReadEntry(*row, next++));
    entries.push_back(ReadEntry(own, next++));
    for (auto row = firstBehind; row != rows.end(); ++row) entries.push_back(ReadEntry(*row, next++));
    return entries;
}

}   // namespace backend
