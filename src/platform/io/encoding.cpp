/*
 * Converts whole in-memory strings to and from Base64 and gzip, and hashes them with MD5. Both
 * Base64 directions rest on one alphabet, from which the decoding table is computed at compile
 * time. Both gzip directions point zlib at a string sized beforehand and cut it to the bytes
 * produced. Malformed input yields nullopt, whereas a failing library call at setup throws.
 */
#include "platform/io/encoding.h"

#define ZLIB_CONST
#include <openssl/evp.h>
#include <zlib.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <stdexcept>

namespace engine {

namespace {

constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
// The inverse of the alphabet: 'A' gives 0 and '/' gives 63. Bytes outside it, including '=', give
// -1.
constexpr auto digitValues = [] {
    std::array<int8_t, 256> values{};
    values.fill(-1);
    for (size_t index = 0; index < alphabet.size(); ++index)
        values[static_cast<uint8_t>(alphabet[index])] = static_cast<int8_t>(index);
    return values;
}();

constexpr int gzipWindowBits = MAX_WBITS + 16;   // zlib's way of asking for a gzip header

// The output must already have its full size and must not be resized before zlib is done, because
// the stream keeps raw pointers into it.
void SetBuffers(z_stream& stream, std::string_view input, std::string& output) {
    stream.next_in = reinterpret_cast<const Bytef*>(input.data());
    stream.avail_in = static_cast<uInt>(input.size());
    stream.next_out = reinterpret_cast<Bytef*>(output.data());
    stream.avail_out = static_cast<uInt>(output.size());
}

}   // namespace

std::string Base64Encode(std::string_view bytes) {
    std::string text;
    // Rounds up to whole groups: 4 bytes need (4 + 2) / 3 * 4 = 8 characters.
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t start = 0; start < bytes.size(); start += 3) {
        size_t count = std::min<size_t>(3, bytes.size() - start);
        uint32_t group = 0;
        for (size_t i = 0; i < 3; ++i) group = group << 8 | (i < count ? static_cast<uint8_t>(bytes[start + i]) : 0);
        // A group of `count` bytes fills count + 1 digits. The single byte "M" (0x4D) makes the
        // group 0x4D0000, whose first digits are 19 and 16, hence "TQ==".
        for (size_t i = 0; i < 4; ++i) text += i <= count ? alphabet[group >> (18 - 6 * i) & 63] : '=';
    }
    return text;
}

std::optional<std::string> Base64Decode(std::string_view text) {
    if (text.size() % 4 != 0) return {};
    // Strips at most two; any other '=' reaches the table and is rejected there.
    for (int padding = 0; padding < 2 && text.ends_with('='); ++padding) text.remove_suffix(1);
    std::string bytes;
    bytes.reserve(text.size() * 3 / 4);
    uint32_t bits = 0;
    int bitCount = 0;
    for (char digit : text) {
        int value = digitValues[static_cast<uint8_t>(digit)];
        if (value < 0) return {};
        bits = bits << 6 | static_cast<uint32_t>(value);
        bitCount += 6;
        // The cast keeps the lowest 8 bits, so bits already emitted do no harm. For "TQ", 19 << 6
        // | 16 = 1232, and shifted right by 4 that is 77, "M" again.
        if (bitCount >= 8) bytes += static_cast<char>(bits >> (bitCount -= 8));
    }
    return bytes;
}

std::string Gzip(std::string_view bytes) {
    constexpr int memoryLevel = 8;   // zlib's default
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipWindowBits, memoryLevel, Z_DEFAULT_STRATEGY) !=
        Z_OK)
        throw std::bad_alloc();
    // The bound is large enough for a single deflate call to finish the stream.
    std::string member(deflateBound(&stream, bytes.size()), '\0');
    SetBuffers(stream, bytes, member);
    deflate(&stream, Z_FINISH);
    member.resize(stream.total_out);
    deflateEnd(&stream);
    return member;
}

std::optional<std::string> Gunzip(std::string_view member, size_t maxSize) {
    z_stream stream{};
    if (inflateInit2(&stream, gzipWindowBits) != Z_OK) throw std::bad_alloc();
    std::string bytes(maxSize, '\0');
    SetBuffers(stream, member, bytes);
    // Damage, a truncated member and a full buffer all end in another result than Z_STREAM_END.
    bool isComplete = inflate(&stream, Z_FINISH) == Z_STREAM_END;
    bytes.resize(stream.total_out);
    inflateEnd(&stream);
    if (!isComplete) return {};
    return bytes;
}

std::string Md5(std::string_view bytes) {
    std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
    size_t size = 0;
    if (!EVP_Q_digest(nullptr, "MD5", nullptr, bytes.data(), bytes.size(), digest.data(), &size))
        throw std::runtime_error("OpenSSL offers no MD5");
    std::string hex;
    for (size_t index = 0; index < size; ++index) {
        for (int shift : {4, 0}) hex += "0123456789abcdef"[digest[index] >> shift & 15];
    }
    return hex;
}

}   // namespace engine
