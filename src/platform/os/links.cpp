#include "platform/os/links.h"

#include <SDL.h>

#include <algorithm>

#include "platform/base/log.h"

namespace engine {

namespace {

bool IsAllowed(const std::string& url) {
    bool isPrintable = std::all_of(url.begin(), url.end(), [](char character) {
        return character > ' ' && character < 127 &&
               std::string_view("\"'<>\\^`{|}").find(character) == std::string_view::npos;
    });
    for (std::string_view scheme : {"https://", "http://", "mailto:", "market://"}) {
        if (url.starts_with(scheme)) return isPrintable && url.size() > scheme.size();
    }
    return false;
}

// Only Android handles market: URLs.
bool Open(const std::string& url) {
    if (linkOpener) return linkOpener(url);
#ifndef __ANDROID__
    if (url.starts_with("market:")) return false;
#endif
    return SDL_OpenURL(url.c_str()) == 0;
}

}   // namespace

void ShareText(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

bool OpenLink(const std::string& url) {
    if (!IsAllowed(url)) {
        LogError("refusing to open URL: " + url);
        return false;
    }
    bool isOpen = Open(url);
    if (!isOpen) Log("no application can open " + url);
    return isOpen;
}

}   // namespace engine
