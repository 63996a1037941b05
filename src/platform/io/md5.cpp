// MD5 pads the message to whole blocks of 64 bytes and mixes each block into four words, in four rounds of 16 steps.

#include <array>
#include <bit>
#include <cmath>

#include "platform/io/encoding.h"

namespace engine {

namespace {

using Digest = std::array<uint32_t, 4>;

constexpr size_t blockSize = 64;
constexpr int rotations[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

// Little-endian. The index wraps around.
uint32_t WordAt(std::string_view block, size_t index) {
    uint32_t word = 0;
    for (size_t byte = 4; byte-- > 0;) word = word << 8 | static_cast<uint8_t>(block[index % 16 * 4 + byte]);
    return word;
}

void MixBlock(Digest& digest, std::string_view block) {
    auto [a, b, c, d] = digest;
    for (size_t step = 0; step < 64; ++step) {
        const size_t round = step / 16;
        const uint32_t mixed[] = {(b & c) | (~b & d), (d & b) | (~d & c), b ^ c ^ d, c ^ (b | ~d)};
        const size_t wordIndex[] = {step, 5 * step + 1, 3 * step + 5, 7 * step};
        const auto constant = static_cast<uint32_t>(std::abs(std::sin(static_cast<double>(step + 1))) * 0x1p32);
        const uint32_t sum = a + mixed[round] + constant + WordAt(block, wordIndex[round]);
        a = d;
        d = c;
        c = b;
        b += std::rotl(sum, rotations[round][step % 4]);
    }
    digest = {digest[0] + a, digest[1] + b, digest[2] + c, digest[3] + d};
}

}   // namespace

std::string Md5(std::string_view bytes) {
    std::string message = std::string(bytes) + '\x80';
    while (message.size() % blockSize != blockSize - 8) message += '\0';
    for (int shift = 0; shift < 64; shift += 8) message += static_cast<char>(uint64_t{bytes.size()} * 8 >> shift);

    Digest digest = {0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
    for (size_t start = 0; start < message.size(); start += blockSize)
        MixBlock(digest, std::string_view(message).substr(start, blockSize));

    std::string hex;
    for (uint32_t word : digest) {
        for (int shift : {4, 0, 12, 8, 20, 16, 28, 24}) hex += "0123456789abcdef"[word >> shift & 15];
    }
    return hex;
}

}   // namespace engine
