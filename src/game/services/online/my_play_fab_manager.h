#pragma once

#include <string>

// The player's account on the game server. Not implemented yet: login always fails.
class MyPlayFabManager {
public:
    enum class Status { Pending, Failed, LoggedOn };
    static inline Status statusLogin = Status::Failed;
    static bool IsLoggedOnPlayFab() { return statusLogin == Status::LoggedOn; }
    static std::string AccountId() { return {}; }   // safe to show; empty while logged out
    static bool isGetTileData() { return true; }
    static std::string GetDataTile(const std::string& /*key*/) { return {}; }
};
