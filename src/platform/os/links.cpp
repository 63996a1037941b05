#include "platform/os/links.h"

#include <SDL.h>

#include <algorithm>

#include "platform/base/log.h"

namespace engine {

namespace {

bool IsAllowed(const std::string& address) {
    bool isPrintable = std::all_of(address.begin(), address.end(), [](char letter) {
        return letter > ' ' && letter < 127 && std::string_view("\"'<>\\^`{|}").find(letter) == std::string_view::npos;
    });
    for (std::string_view kind : {"https://", "http://", "mailto:", "market://"}) {
        if (address.starts_with(kind)) return isPrintable && address.size() > kind.size();
    }
    return false;
}

// Only phones have a store that answers to its own kind of address.
bool Open(const std::string& address) {
    if (linkOpener) return linkOpener(address);
#ifndef __ANDROID__
    if (address.starts_with("market:")) return false;
#endif
    return SDL_OpenURL(address.c_str()) == 0;
}

}   // namespace

void ShareText(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

bool OpenLink(const std::string& address) {
    if (!IsAllowed(address)) {
        LogFault("an address that isn't opened: " + address);
        return false;
    }
    bool isOpen = Open(address);
    if (!isOpen) Log("nothing here opens " + address);
    return isOpen;
}

}   // namespace engine
