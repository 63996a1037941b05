#pragma once

#include <string>

// The player's account on the game server. Not implemented yet: login always fails.
class MyPlayFabManager {
public:
    enum class Status { Pending, Failed, LoggedOn };
    static Status statusLogin() { return Status::Failed; }
    static bool IsLoggedOnPlayFab() { return false; }
    static bool isGetTileData() { return true; }
    static std::string GetDataTile(const std::string& /*key*/) { return {}; }
};
