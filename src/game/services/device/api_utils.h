#pragma once

#include "platform/scene/component.h"

// The ways out of the game: the store, a mail to us, other applications. Where one leads nowhere, because there is no
// network or the page isn't published, players are told so and the game goes on.
class APIUtils {
public:
    static void RateApp();
    // Of any application that is ours.
    static void OpenStore(const std::string& identifier);
    static void SendMail(const std::string& address, const std::string& text = {});
    static void MoreGame(const std::string& address);
    static void ShareApp();

    // Calls back when the store has another version than this one; the first two parts count.
    static void CheckVesion(Component& script, std::function<void()> callback);
    static Routine GoogleVersionCheck(std::function<void()> callback);
};
