#pragma once

#include <string>

// The player's account with the game's server. There is none yet: every login has failed before it began.
class MyPlayFabManager {
public:
    enum class Status { Pending, Failed, LoggedOn };
    static Status statusLogin() { return Status::Failed; }
    static bool IsLoggedOnPlayFab() { return false; }
    static bool isGetTileData() { return true; }
    static std::string GetDataTile(const std::string& /*key*/) { return {}; }
};
