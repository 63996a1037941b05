#pragma once

#include <string>
#include <string_view>

namespace backend {

// "wss://host:port/#fingerprint". Without a fingerprint, the server needs a certificate from an authority.
struct ServerAddress {
    std::string host;   // in lower case; an IPv6 address has no brackets here
    int port = 443;
    std::string fingerprint;   // SHA-256 of the server's public key, in hexadecimal

    // Throws std::invalid_argument.
    static ServerAddress Parse(const std::string& text);
    std::string Text() const;

    // What a TLS handshake proves about the server.
    const std::string& VerifiedName() const { return fingerprint.empty() ? host : fingerprint; }
    bool IsLoopback() const;
};

}   // namespace backend
