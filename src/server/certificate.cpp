#include "server/certificate.h"

#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include <memory>
#include <stdexcept>

#include "backend/secrets.h"
#include "platform/base/log.h"
#include "platform/io/files.h"

namespace server {

namespace {

constexpr int lifetime = 36500;                       // days; games check the key, not the dates
constexpr std::time_t warningTime = 14 * 24 * 3600;   // s

using Bio = std::unique_ptr<BIO, decltype(&BIO_free)>;
using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using X509Pointer = std::unique_ptr<X509, decltype(&X509_free)>;

void Check(bool condition, const std::string& message) {
    if (!condition) throw std::runtime_error(message);
}

Bio Open(const std::string& file) {
    Bio bio(BIO_new_file(file.c_str(), "r"), BIO_free);
    Check(bio != nullptr, "cannot read " + file);
    return bio;
}

std::string KeyFile(const std::string& folder) { return folder + "/key.pem"; }

X509Pointer LoadCertificate(const std::string& file) {
    X509Pointer certificate(PEM_read_bio_X509(Open(file).get(), nullptr, nullptr, nullptr), X509_free);
    Check(certificate != nullptr, file + " is not a certificate in PEM format");
    return certificate;
}

void CheckChain(const std::string& file) {
    const std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> context(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
    Check(context && SSL_CTX_use_certificate_chain_file(context.get(), file.c_str()) == 1,
          file + " has a damaged or too weak certificate");
}

Key LoadKey(const std::string& file) {
    auto noPassword = [](char*, int, int, void*) { return -1; };
    Key key(PEM_read_bio_PrivateKey(Open(file).get(), nullptr, noPassword, nullptr), EVP_PKEY_free);
    Check(key != nullptr, file + " is not an unencrypted private key in PEM format");
    return key;
}

// Returns what `write` puts into a buffer.
template <class Write>
std::string Encode(Write write) {
    const Bio buffer(BIO_new(BIO_s_mem()), BIO_free);
    Check(buffer && write(buffer.get()) == 1, "cannot encode a key or a certificate");
    char* bytes = nullptr;
    const long size = BIO_get_mem_data(buffer.get(), &bytes);
    return {bytes, static_cast<size_t>(size)};
}

void Save(const std::string& file, const std::string& text) {
    Check(engine::WriteFile(file, text), "cannot write " + file);
}

void CreateKey(const std::string& file) {
    const Key key(EVP_EC_gen("P-256"), EVP_PKEY_free);
    Check(key != nullptr, "cannot create a key");
    Save(file, Encode([&](BIO* bio) {
             return PEM_write_bio_PrivateKey(bio, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
         }));
}

void CreateCertificate(const std::string& file, const Key& key) {
    const X509Pointer owner(X509_new(), X509_free);
    X509* certificate = owner.get();
    Check(certificate, "cannot create a certificate");
    X509_NAME* name = X509_get_subject_name(certificate);
    const auto* commonName = reinterpret_cast<const unsigned char*>("Skyrovant server");
    Check(X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, commonName, -1, -1, 0) &&
              X509_set_issuer_name(certificate, name) && ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1) &&
              X509_time_adj_ex(X509_getm_notBefore(certificate), -1, 0, nullptr) &&
              X509_time_adj_ex(X509_getm_notAfter(certificate), lifetime, 0, nullptr) &&
              X509_set_pubkey(certificate, key.get()) && X509_sign(certificate, key.get(), EVP_sha256()),
          "cannot create a certificate");
    Save(file, Encode([&](BIO* bio) { return PEM_write_bio_X509(bio, certificate); }));
}

}   // namespace

Certificate Certificate::Load(const std::string& file, const std::string& keyFile) {
    const X509Pointer certificate = LoadCertificate(file);
    CheckChain(file);
    const Key key = LoadKey(keyFile);
    Check(X509_check_private_key(certificate.get(), key.get()) == 1, keyFile + " is not the key of " + file);
    if (X509_self_signed(certificate.get(), 1) != 1) {
        std::tm end{};
        ASN1_TIME_to_tm(X509_get0_notAfter(certificate.get()), &end);
        const std::time_t expiry = timegm(&end);
        Check(expiry > std::time(nullptr), file + " has expired");
        return {file, keyFile, "", expiry};
    }
    return {file, keyFile, backend::Hash(Encode([&](BIO* bio) { return i2d_PUBKEY_bio(bio, key.get()); }))};
}

Certificate Certificate::LoadOrCreate(const std::string& folder) {
    const std::string file = folder + "/certificate.pem", keyFile = KeyFile(folder);
    if (engine::IsFileMissing(file)) {
        if (!HasKey(folder)) CreateKey(keyFile);
        CreateCertificate(file, LoadKey(keyFile));
    }
    return Load(file, keyFile);
}

bool Certificate::HasKey(const std::string& folder) { return !engine::IsFileMissing(KeyFile(folder)); }

void Certificate::CheckHost(const std::string& host) const {
    if (!fingerprint.empty()) return;
    const X509Pointer certificate = LoadCertificate(file);
    Check(X509_check_host(certificate.get(), host.data(), host.size(), 0, nullptr) == 1 ||
              X509_check_ip_asc(certificate.get(), host.c_str(), 0) == 1,
          file + " is not valid for " + host + "; give its host name with --host");
}

void Certificate::WarnOfExpiry() const {
    if (expiry == 0 || std::time(nullptr) < expiry - warningTime) return;
    char day[16];
    std::strftime(day, sizeof day, "%F", std::gmtime(&expiry));
    engine::Log("The certificate in use expires on " + std::string(day) + ". Restart the server once " + file +
                " is renewed, or no player can connect any more.");
}

}   // namespace server
