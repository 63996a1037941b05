#pragma once

#include <string_view>

namespace engine {

// How many characters at the start of `text` are printable ASCII that stands for itself in a JSON string.
inline size_t CountPlain(std::string_view text) {
    constexpr size_t blockSize = 16;   // tested at once
    auto isPlain = [](unsigned char character) {
        return static_cast<bool>((character >= 0x20) & (character < 0x80) & (character != '"') & (character != '\\'));
    };
    size_t count = 0;
    for (; count + blockSize <= text.size(); count += blockSize) {
        bool allPlain = true;
        for (size_t index = count; index < count + blockSize; ++index) allPlain &= isPlain(text[index]);
        if (!allPlain) break;
    }
    while (count < text.size() && isPlain(text[count])) ++count;
    return count;
}

}   // namespace engine
