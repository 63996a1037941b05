#pragma once

#include "game/services/online/leaderboard_static.h"

namespace protocol {
struct BoardEntry;
}
UserProfile ProfileOf(const protocol::BoardEntry& entry, bool isPvP);

// Keeps the leaderboards current: posts the player's statistics and reads the four boards into LeaderboardStatic, after
// the login and then every 300 s of game time.
class BMain : public TSingleton<BMain> {
public:
    // Does so now if the player's profile has changed since the last time.
    void RefreshIfChanged();

    void PushDataLeaderboard();
    // `onRead` runs only after a successful read.
    void ReadLeaderboard(BoardKind kind, std::function<void()> onRead = {});

    void Start() override;

private:
    Coroutine KeepRefreshing();
    void Refresh();

    std::optional<UserProfile> posted;
    PROPERTIES(TSingleton<BMain>)
};
