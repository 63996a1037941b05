#pragma once

#include <ctime>
#include <string>

namespace server {

// A TLS certificate and its private key, as PEM files. The functions throw std::runtime_error.
struct Certificate {
    std::string file, keyFile;
    // SHA-256 of the public key, which players' games check. Empty if an authority has signed the certificate.
    std::string fingerprint;
    std::time_t expiry = 0;   // of an authority's certificate

    // Checks that the files are readable and belong together.
    static Certificate Load(const std::string& file, const std::string& keyFile);
    // The folder's self-signed certificate. Creates it if it is missing, for the existing key if there is one.
    static Certificate LoadOrCreate(const std::string& folder);
    static bool HasKey(const std::string& folder);

    // Checks that games will accept it from this host.
    void CheckHost(const std::string& host) const;
    // Logs it if games will soon refuse it.
    void WarnOfExpiry() const;
};

}   // namespace server
