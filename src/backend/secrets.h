#pragma once

#include <string>
#include <string_view>

#include "backend/limits.h"

namespace backend {

// 16 random upper-case hexadecimal digits, for an account, a pilot or the service.
std::string NewId();

// A secret and a hash are both 32 bytes, in hexadecimal.
std::string NewSecret();
bool IsSecret(std::string_view text);
std::string Hash(std::string_view text);

// What a device sends to log in. It reveals nothing of the secret, and is useless at a service with another name.
inline std::string DeviceKey(const std::string& secret, const std::string& serviceName) {
    return Hash(secret + "\n" + serviceName);
}

// Argon2id, which is slow on purpose. The hash includes its salt and its parameters.
std::string HashPassword(std::string_view password, const Limits& limits);
bool VerifyPassword(std::string_view password, const std::string& hash);

}   // namespace backend
