#pragma once

#include "backend/database.h"
#include "backend/protocol.h"

// The columns of `accounts` that ReadProfile expects at the start of a row.
#define PROFILE_COLUMNS "id, pilot, name, avatar, country, campaign, endless, hard, stars, league, league_season"

namespace backend {

constexpr size_t profileColumnCount = 11;

// League points of another season count as 0.
protocol::Profile ReadProfile(const Row& row, int season);
protocol::Profile LoadProfile(Database& database, const std::string& account, int season);

}   // namespace backend
