#pragma once

#include "backend/database.h"
#include "backend/protocol.h"

namespace backend {

// The order of the players in one statistic. Each season of the league has a ranking of its own.
class Ranking {
public:
    Ranking(Database& database, protocol::Statistic statistic, int season);

    // Null for an account that isn't ranked.
    std::optional<int> ValueOf(const std::string& account) const;
    // Also updates the profile. Call it in a transaction that has locked the account.
    void Set(const std::string& account, int value);

    std::vector<protocol::BoardEntry> Page(int start, int count) const;
    // An account that isn't ranked comes last, with 0.
    std::vector<protocol::BoardEntry> Around(const std::string& account, int count) const;

private:
    // These two update the counts. Arrive returns the arrival number.
    int64_t Arrive(int64_t value);
    void Leave(int64_t value, int64_t sortKey);
    protocol::BoardEntry ReadEntry(const Row& row, int position) const;

    Database& database;
    const protocol::Statistic statistic;
    const int season;
    const int64_t board;
};

}   // namespace backend
