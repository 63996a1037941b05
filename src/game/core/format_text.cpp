/*
 * Fills numbered placeholders in a text with strings and formatted numbers, and parses whole
 * integers. FormatText walks through the text, resolves doubled braces, splits a placeholder into
 * index, width and format, and calls Format on the chosen argument. Format returns the default
 * text or uses FormatFixed, which rounds and pads; ParseInt reads the numbers in both the
 * placeholders and the formats.
 */
#include "game/core/format_text.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

// Fixed-point notation, zero-padded to at least minDigits before the point.
std::string FormatFixed(double value, int minDigits, int decimals) {
    char digits[400];
    auto end = std::to_chars(digits, digits + sizeof digits, std::abs(value), std::chars_format::fixed, decimals).ptr;
    std::string result(digits, end);
    size_t integerDigits = std::min(result.find('.'), result.size());
    if (integerDigits < static_cast<size_t>(minDigits))
        result.insert(0, static_cast<size_t>(minDigits) - integerDigits, '0');
    bool isZero = result.find_first_not_of("0.") == std::string::npos;
    return value < 0 && !isZero ? "-" + result : result;
}

void GroupDigits(std::string& result) {
    size_t first = result.starts_with('-') ? 1 : 0;
    // For "-1234567" first is 1; commas go in at 5 and then at 2, where 2 > 4 ends the loop:
    // "-1,234,567".
    for (size_t pos = std::min(result.find('.'), result.size()); pos > first + 3;) result.insert(pos -= 3, ",");
}

}   // namespace

std::optional<int> ParseInt(std::string_view text) {
    int value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // from_chars reads "12a" as 12 without an error, so the end must be compared as well; empty or
    // overflowing text does set an error.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return value;
}

// Uses the shortest form that round-trips as a float.
FormatArg::FormatArg(double value, int) : number(value), isNumber(true) {
    char digits[40];
    text.assign(digits, std::to_chars(digits, digits + sizeof digits, static_cast<float>(value)).ptr);
}

std::string FormatArg::Format(std::string_view format) const {
    if (!isNumber || format.empty()) return text;
    if (format.find_first_not_of("0.") == std::string_view::npos) {
        size_t point = std::min(format.find('.'), format.size());
        size_t decimals = format.size() - std::min(point + 1, format.size());
        return FormatFixed(number, static_cast<int>(point), static_cast<int>(decimals));
    }
    // A bare "D" counts as 0 digits, which the clamp raises to 1; a bare "N" gets the default text
    // further down.
    std::optional<int> digits = format.size() > 1 ? ParseInt(format.substr(1)) : 0;
    if (!digits) return text;
    // Pads 7 to "007" for "D3"; a fraction is rounded, since no decimals are asked for.
    if (format[0] == 'D') return FormatFixed(number, std::clamp(*digits, 1, 99), 0);
    if (format[0] != 'N' || format.size() == 1) return text;
    std::string result = FormatFixed(number, 1, std::clamp(*digits, 0, 9));
    GroupDigits(result);
    return result;
}

std::string FormatText(std::string_view text, std::initializer_list<FormatArg> values) {
    std::string result;
    while (!text.empty()) {
        size_t begin = std::min(text.find_first_of("{}"), text.size());
        result += text.substr(0, begin);
        std::string_view braces = text.substr(begin, 2);
        if (braces == "{{" || braces.starts_with('}')) {   // a doubled brace is a literal one
            result += braces[0];
            // Taking both braces keeps the second from being read again: "{{0}}" becomes "{0}". A
            // lone '}' is copied as it is.
            text.remove_prefix(begin + (braces == "{{" || braces == "}}" ? 2 : 1));
            continue;
        }
        size_t end = text.find('}', begin);
        if (end == text.npos) return result.append(text.substr(begin));
        std::string_view placeholder = text.substr(begin + 1, end - begin - 1);
        std::string_view format, width;
        // The colon is split off first, so a comma after it belongs to the format, not to the
        // width.
        if (size_t colon = placeholder.find(':'); colon != placeholder.npos) {
            format = placeholder.substr(colon + 1);
            placeholder = placeholder.substr(0, colon);
        }
        if (size_t comma = placeholder.find(','); comma != placeholder.npos) {
            width = placeholder.substr(comma + 1);
            placeholder = placeholder.substr(0, comma);
        }
        int index = ParseInt(placeholder).value_or(-1);
        std::optional<int> minWidth = width.empty() ? 0 : ParseInt(width);
        // A bad index has become -1 and a bad width nullopt, so both lead to the placeholder being
        // copied unchanged.
        if (index >= 0 && std::cmp_less(index, values.size()) && minWidth) {
            std::string value = values.begin()[index].Format(format);
            size_t padding = static_cast<size_t>(std::min(std::abs(*minWidth), 99));
            padding -= std::min(padding, value.size());
            value.insert(*minWidth > 0 ? 0 : value.size(), padding, ' ');
            result += value;
        } else result += text.substr(begin, end + 1 - begin);
        text.remove_prefix(end + 1);
    }
    return result;
}
