#include <charconv>

#include "game/data/static.h"
#include "platform/io/json.h"

// A scrambled string is a comma-separated list of numbers: a stride, then the string's bytes, with a random filler
// number before every `stride` bytes.

std::string Static::Encrypt(std::string_view text) {
    int stride = rng.Int(3, 10);
    std::string list = std::to_string(stride);
    for (size_t index = 0; index < text.size(); ++index) {
        if (index % static_cast<size_t>(stride) == 0) list += "," + std::to_string(rng.Int(1, 100));
        list += "," + std::to_string(static_cast<unsigned char>(text[index]));
    }
    return list;
}

std::string Static::Decrypt(std::string_view text) {
    if (text.empty() || text.find('{') != std::string_view::npos) return std::string(text);
    std::string plain;
    int64_t stride = 0, filler = 1;
    const char *next = text.data(), *end = next + text.size();
    for (int64_t position = 0; next <= end; ++position, ++next) {
        int number = 0;
        auto [rest, error] = std::from_chars(next, end, number);
        if (error != std::errc() || (rest != end && *rest != ','))
            throw DataError("neither JSON nor a scrambled string");
        if (position == 0) stride = number;
        else if (position == filler) filler += stride + 1;
        else plain += static_cast<char>(number);
        next = rest;
    }
    return plain;
}
