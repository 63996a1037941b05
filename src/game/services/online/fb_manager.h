#pragma once

#include <functional>
#include <string>

#include "game/core/singleton.h"

// The player's social network account. Not implemented yet: login always fails.
class FBManager : public TSingleton<FBManager> {
public:
    bool isLoggedIn = false;

    void Login(std::function<void(bool)> completion) {
        CallLater([completion = std::move(completion)] { completion(false); }, 0);
    }
    // Never calls back unless logged in.
    void GetUserName(std::function<void(const std::string&)> /*callback*/, bool /*refresh*/) {}

    PROPERTIES(TSingleton<FBManager>)
};
