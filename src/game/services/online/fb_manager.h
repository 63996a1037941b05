#pragma once

#include <functional>
#include <string>

#include "game/core/singleton.h"

// The player's account at a social network. There is no network to log in to yet: every answer is a no.
class FBManager : public TSingleton<FBManager> {
public:
    bool isLoggedIn = false;

    void Login(std::function<void(bool)> completion) {
        CallLater([completion = std::move(completion)] { completion(false); }, 0);
    }
    // Only for those who are logged in; others get no answer.
    void GetUserName(std::function<void(const std::string&)> /*answer*/, bool /*refresh*/) {}

    AUTHORED(TSingleton<FBManager>)
};
