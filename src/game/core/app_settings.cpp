#include "game/core/app_settings.h"

#include <charconv>

#include "game/core/fill_text.h"
#include "platform/io/content.h"

AppSettings& AppSettings::Instance() {
    static AppSettings settings = [] {
        AppSettings read;
        LoadContent("Data/application", read);
        return read;
    }();
    return settings;
}

std::string AppSettings::StorePage(const std::string& application) const { return FillText(storePage, {application}); }

bool IsNewerVersion(std::string_view version, std::string_view than) {
    auto takePart = [](std::string_view& text) {
        size_t end = std::min(text.find('.'), text.size());
        int part = 0;
        std::from_chars(text.data(), text.data() + end, part);
        text.remove_prefix(std::min(end + 1, text.size()));
        return part;
    };
    while (!version.empty() || !than.empty()) {
        int part = takePart(version), other = takePart(than);
        if (part != other) return part > other;
    }
    return false;
}

bool IsIdentifier(std::string_view text) {
    return !text.empty() && std::all_of(text.begin(), text.end(), [](char letter) {
        return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
               (letter >= '0' && letter <= '9') || letter == '.' || letter == '_';
    });
}
