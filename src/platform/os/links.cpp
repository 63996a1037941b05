/*
 * Checks a URL's scheme and characters, then hands it to the test hook or to SDL. On desktops it
 * first asks whether a handler exists, so that a missing one is reported as a failure.
 */
#include "platform/os/links.h"

#include <SDL.h>

#include <algorithm>
#include <cstdio>

#include "platform/base/log.h"

namespace engine {

namespace {

bool IsAllowed(const std::string& url) {
    bool isPrintable = std::all_of(url.begin(), url.end(), [](char character) {
        // Spaces, control characters and bytes beyond ASCII fail here whether char is signed or
        // not, so such text must already be percent-encoded.
        return character > ' ' && character < 127 &&
               std::string_view("\"'<>\\^`{|}").find(character) == std::string_view::npos;
    });
    for (std::string_view scheme : {"https://", "http://", "mailto:", "market://"}) {
        if (url.starts_with(scheme)) return isPrintable && url.size() > scheme.size();
    }
    return false;
}

#ifndef __ANDROID__
bool PrintsAnything(const char* command) {
    // popen runs a shell, so pass only fixed commands, as HasHandler does, and never a part of the
    // URL.
    FILE* output = popen(command, "r");
    if (!output) return false;
    bool hasOutput = std::fgetc(output) != EOF;
    pclose(output);
    return hasOutput;
}

// SDL reports success as soon as it has forked, so we have to ask the desktop. Only Android handles market: URLs.
bool HasHandler(const std::string& url) {
    if (url.starts_with("market:")) return false;
    if (url.starts_with("mailto:")) return PrintsAnything("xdg-mime query default x-scheme-handler/mailto 2>/dev/null");
    return PrintsAnything("command -v xdg-open");
}
#endif

bool Open(const std::string& url) {
    // The hook runs after IsAllowed but before the handler check, so tests need no desktop.
    if (linkOpener) return linkOpener(url);
#ifndef __ANDROID__
    if (!HasHandler(url)) return false;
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
