/*
 * Replaces numbered placeholders in a text with strings and formatted numbers. FillText copies the
 * text piece by piece, splits a placeholder into index, width and format, and asks the matching
 * Filling to write itself. A Filling keeps its default text beside the number, so a format it
 * can't read falls back to that text. Doubled braces have no special meaning here.
 */
#include "game/core/fill_text.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

// With so many digits behind the point and at least so many before it.
std::string WriteNumber(double value, int before, int behind) {
    char digits[400];
    auto end = std::to_chars(digits, digits + sizeof digits, std::abs(value), std::chars_format::fixed, behind).ptr;
    std::string written(digits, end);
    size_t whole = std::min(written.find('.'), written.size());
    if (whole < static_cast<size_t>(before)) written.insert(0, static_cast<size_t>(before) - whole, '0');
    // Keeps a rounded zero from showing a sign: -0.4 without decimals becomes "0", not "-0".
    bool isZero = written.find_first_not_of("0.") == std::string::npos;
    return value < 0 && !isZero ? "-" + written : written;
}

void GroupDigits(std::string& written) {
    size_t first = written.starts_with('-') ? 1 : 0;
    // Works leftwards from the point so that inserted commas don't shift the positions still to
    // come: "1234567" gets one at 4, then at 1, giving "1,234,567".
    for (size_t at = std::min(written.find('.'), written.size()); at > first + 3;) written.insert(at -= 3, ",");
}

bool ReadWhole(std::string_view text, int& value) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
}

}   // namespace

// As few digits as tell it from all others of single precision.
Filling::Filling(double value, int) : number(value), isNumber(true) {
    char digits[40];
    // Without the cast a float 0.1, widened to double, would be written as 0.10000000149011612.
    text.assign(digits, std::to_chars(digits, digits + sizeof digits, static_cast<float>(value)).ptr);
}

std::string Filling::Write(std::string_view format) const {
    if (!isNumber || format.empty()) return text;
    if (format.find_first_not_of("0.") == std::string_view::npos) {
        size_t point = std::min(format.find('.'), format.size());
        // "0.00" has its point at 1, so 4 - 2 = 2 decimals; "000" has no point, so 3 - 3 = 0
        // decimals and at least three digits.
        size_t behind = format.size() - std::min(point + 1, format.size());
        return WriteNumber(number, static_cast<int>(point), static_cast<int>(behind));
    }
    int digits = 0;
    if (format[0] != 'N' || !ReadWhole(format.substr(1), digits)) return text;
    std::string written = WriteNumber(number, 1, std::clamp(digits, 0, 9));
    GroupDigits(written);
    return written;
}

std::string FillText(std::string_view text, std::initializer_list<Filling> values) {
    std::string filled;
    while (!text.empty()) {
        size_t begin = std::min(text.find('{'), text.size());
        size_t end = text.find('}', begin);
        filled += text.substr(0, begin);
        // With no '{' left, begin is the length and end is npos, so the plain tail ends up here
        // too.
        if (end == text.npos) return filled.append(text.substr(begin));
        std::string_view place = text.substr(begin + 1, end - begin - 1);
        std::string_view format, width;
        if (size_t colon = place.find(':'); colon != place.npos) {
            format = place.substr(colon + 1);
            place = place.substr(0, colon);
        }
        if (size_t comma = place.find(','); comma != place.npos) {
            width = place.substr(comma + 1);
            place = place.substr(0, comma);
        }
        int index = -1, least = 0;
        bool known = ReadWhole(place, index) && index >= 0 && index < static_cast<int>(values.size()) &&
                     (width.empty() || ReadWhole(width, least));
        if (known) {
            std::string value = values.begin()[index].Write(format);
            // "{0,5}" with "42" gives 5 - 2 = 3 blanks in front; a longer value gets none and
            // isn't cut.
            size_t blanks = static_cast<size_t>(std::min(std::abs(least), 99));
            blanks -= std::min(blanks, value.size());
            value.insert(least > 0 ? 0 : value.size(), blanks, ' ');
            filled += value;
        } else filled += text.substr(begin, end + 1 - begin);
        text.remove_prefix(end + 1);
    }
    return filled;
}
