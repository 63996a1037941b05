#pragma once

#include "game/core/singleton.h"

// The game's front to the social network, for which the pilot account stands in: login, name and friends.
class FBManager : public TSingleton<FBManager> {
public:
    // Asks for {"id", "name", "friends": {"data": [{"id"} ...]}}, and doesn't call back after a failure. Pilot accounts
    // have no friends; tests put a network here that has some.
    using OnAnswer = std::function<void(const Json&)>;
    std::function<void(OnAnswer)> queryMe = QueryPilotAccount;

    static bool isLoggedIn();
    // Opens the pilot account's dialog if needed. `loginDone` gets false if the player gives up.
    void Login(std::function<void(bool)> loginDone);
    // Answers from memory unless `refresh` is set. Never calls back unless logged in.
    void GetUserName(std::function<void(const std::string&)> action, bool refresh);
    // Adds the player's friends to the save.
    void GetFriendsInfo();

    void OnFocusChange(bool focused) override;

private:
    static void QueryPilotAccount(OnAnswer onAnswer);

    PROPERTIES(TSingleton<FBManager>)
};
