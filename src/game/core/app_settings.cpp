/*
 * Loads the application's settings from bundled content and offers text helpers for store pages,
 * versions and identifiers.
 */
#include "game/core/app_settings.h"

#include <charconv>

#include "game/core/format_text.h"
#include "platform/io/content.h"

AppSettings& AppSettings::Instance() {
    // The first call loads the file; later calls return the same object.
    static AppSettings settings = [] {
        AppSettings loaded;
        LoadContent("Data/application", loaded);
        return loaded;
    }();
    return settings;
}

std::string AppSettings::StorePage(const std::string& application) const {
    return FormatText(storePage, {application});
}

bool IsNewerVersion(std::string_view version, std::string_view baseline) {
    auto takePart = [](std::string_view& text) {
        size_t end = std::min(text.find('.'), text.size());
        int part = 0;
        // Leaves `part` at 0 if the text is empty or doesn't start with a number, so 1.2 and 1.2.0
        // are equal.
        std::from_chars(text.data(), text.data() + end, part);
        // Skips the dot too, but never past the end after the last part.
        text.remove_prefix(std::min(end + 1, text.size()));
        return part;
    };
    while (!version.empty() || !baseline.empty()) {
        int part = takePart(version), other = takePart(baseline);
        if (part != other) return part > other;
    }
    return false;
}

bool IsIdentifier(std::string_view text) {
    return !text.empty() && std::all_of(text.begin(), text.end(), [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '.' || c == '_';
    });
}
