#pragma once

#include <functional>
#include <string>

namespace engine {

// Whether the address begins with "http://" or "https://".
inline bool IsWebAddress(std::string_view url) { return url.starts_with("https://") || url.starts_with("http://"); }

// Opens an http, https, mailto or market URL with the system's handler, without using a shell. Logs and returns false
// for any other URL, or on failure.
bool OpenLink(const std::string& url);

// Test hook: replaces the system's URL handler.
inline std::function<bool(const std::string& url)> linkOpener;

// Shares text with other applications. Without a share sheet, it is copied to the clipboard.
void ShareText(const std::string& text);

}   // namespace engine
