#include "backend/secrets.h"

#include <sodium.h>

#include <array>
#include <span>
#include <stdexcept>

namespace backend {

namespace {

constexpr size_t idSize = 8, secretSize = 32;   // bytes

void Initialize() {
    static const bool isReady = sodium_init() >= 0;
    if (!isReady) throw std::runtime_error("cannot initialise libsodium");
}

std::string ToHex(std::span<const unsigned char> bytes) {
    std::string hex(2 * bytes.size(), '\0');
    sodium_bin2hex(hex.data(), hex.size() + 1, bytes.data(), bytes.size());
    return hex;
}

template <size_t size>
std::string RandomHex() {
    Initialize();
    std::array<unsigned char, size> bytes{};
    randombytes_buf(bytes.data(), size);
    return ToHex(bytes);
}

}   // namespace

std::string NewId() {
    std::string id = RandomHex<idSize>();
    for (char& digit : id) digit = static_cast<char>(std::toupper(digit));
    return id;
}

std::string NewSecret() { return RandomHex<secretSize>(); }

bool IsSecret(std::string_view text) {
    return text.size() == 2 * secretSize && text.find_first_not_of("0123456789abcdef") == std::string_view::npos;
}

std::string Hash(std::string_view text) {
    Initialize();
    std::array<unsigned char, crypto_hash_sha256_BYTES> hash{};
    crypto_hash_sha256(hash.data(), reinterpret_cast<const unsigned char*>(text.data()), text.size());
    return ToHex(hash);
}

std::string HashPassword(std::string_view password, const Limits& limits) {
    Initialize();
    char hash[crypto_pwhash_STRBYTES];
    if (crypto_pwhash_str_alg(hash, password.data(), password.size(), limits.passwordPasses, limits.passwordMemory,
                              crypto_pwhash_ALG_ARGON2ID13) != 0)
        throw std::runtime_error("not enough memory to hash a password");
    return hash;
}

bool VerifyPassword(std::string_view password, const std::string& hash) {
    Initialize();
    return crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0;
}

}   // namespace backend
