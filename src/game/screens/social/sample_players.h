/*
 * Makes up profiles whose figures fall as the rank number grows, with names that try out long,
 * missing and non-Latin text.
 */
#pragma once

#include "backend/protocol.h"
#include "game/services/online/leaderboard_static.h"

// A made-up player of that rank, for screen previews only.
inline UserProfile SamplePlayer(int rank) {
    constexpr std::pair<const char*, const char*> players[] = {
        {"Nordwind", "SE"},         {"Ines", "BR"},       {"ハルト", "JP"}, {"", ""},
        {"WWWWWWWWWWWWWWWW", "DE"}, {"Капитан Бо", "KZ"}, {"Quyên", "VN"}};
    // Ranks start at 1 and the names repeat after seven: rank 8 gets the first again.
    const auto [name, country] = players[static_cast<size_t>(rank - 1) % std::size(players)];
    // Rank 5 has level 100 and 300 stars. Rank 4 has no name and so no avatar.
    return {.id = "sample" + std::to_string(rank),
            .name = name,
            .level = 105 - rank,
            .stars = 315 - 3 * rank,
            .endless = 120 - rank,
            .country = country,
            .avatar = *name ? protocol::AvatarName(rank * 7 % protocol::avatarCount + 1) : "",
            .level_hard = 16 - rank / 8,
            .rank = rank};
}
