#include "backend/protocol.h"

#include <algorithm>
#include <clocale>
#include <cwctype>

#include "platform/base/utf8.h"

namespace protocol {

namespace {

// Letters without a shape, used to compose Korean ones. A name of these looks empty.
constexpr std::u32string_view blankLetters = U"\u115F\u1160\u3164\uFFA0";

// The process's own locale may know no letters beyond ASCII.
locale_t UnicodeLocale() {
    static const locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    if (!locale) throw std::runtime_error("the C.UTF-8 locale is missing");
    return locale;
}

std::u32string Decode(std::string_view text) {
    std::u32string characters;
    for (size_t offset = 0; offset < text.size();) characters += engine::DecodeUtf8(text, offset).value_or(U'\0');
    return characters;
}

}   // namespace

bool IsValidPilotName(std::string_view name, bool isNew) {
    const std::u32string characters = Decode(name);
    if (characters.size() < minNameLength || characters.size() > maxNameLength) return false;
    if (name.starts_with(' ') || name.ends_with(' ') || name.find("  ") != std::string_view::npos) return false;
    if (isNew && characters.find_first_of(blankLetters) != std::u32string::npos) return false;
    return std::ranges::all_of(characters, [](char32_t character) {
        return iswalnum_l(character, UnicodeLocale()) ||
               std::u32string_view(U" _-.").find(character) != std::u32string_view::npos;
    });
}

std::string PilotNameKey(std::string_view name) {
    std::string key;
    for (char32_t character : Decode(name)) key += std::to_string(towlower_l(character, UnicodeLocale())) + " ";
    return key;
}

std::string AvatarName(int number) {
    return std::string("Menu/Avatars/avatar-") + (number < 10 ? "0" : "") + std::to_string(number);
}

bool IsValidAvatar(std::string_view avatar) {
    for (int number = 1; number <= avatarCount; ++number) {
        if (avatar == AvatarName(number)) return true;
    }
    return false;
}

}   // namespace protocol
