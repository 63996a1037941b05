#pragma once

#include "platform/scene/component.h"

// Opens external links: the store, support mail and other applications. Shows the player a message if the store or mail
// can't be opened, for example when offline or before the page is published.
class APIUtils {
public:
    static void RateApp();
    // Opens the store page of any of our applications.
    static void OpenStore(const std::string& identifier);
    // Opens the link of a promoted game, or its store page. Both arguments may come from a remote file, so only web and
    // store addresses are opened.
    static void OpenPromotion(const std::string& package, const std::string& link);
    static void OpenPromotion(const std::string& package);
    // Returns false if the device has no mail program, after telling the player. OpenMail says nothing.
    static bool SendMail(const std::string& address, const std::string& text = {});
    static bool OpenMail(const std::string& address, const std::string& text = {});
    static void MoreGame(const std::string& address);
    static void ShareApp();

    // Calls back if the store's major.minor version differs from this build's.
    static void CheckVesion(Component& script, std::function<void()> callback);
    static Coroutine GoogleVersionCheck(std::function<void()> callback);
};
