#include "backend/server_address.h"

#include <arpa/inet.h>

#include <regex>
#include <stdexcept>

namespace backend {

constexpr size_t maxLength = 400;
constexpr int maxPort = 65535;
constexpr unsigned loopbackNetwork = 127;

ServerAddress ServerAddress::Parse(const std::string& text) {
    static const std::regex format(
        R"(wss://(?:([-.a-z0-9]+)|\[([:.a-f0-9]+)\])(?::([0-9]{1,5}))?/?(?:#([a-f0-9]{64}))?)");
    std::string lowered = text.substr(0, maxLength);
    for (char& character : lowered) character = static_cast<char>(std::tolower(static_cast<unsigned char>(character)));
    std::smatch parts;
    ServerAddress address;
    const bool isMatch = text.size() <= maxLength && std::regex_match(lowered, parts, format);
    if (isMatch && parts[3].matched) address.port = std::stoi(parts[3]);
    if (!isMatch || address.port < 1 || address.port > maxPort)
        throw std::invalid_argument("expected an address like wss://host:port/#fingerprint, as ./serve prints it");
    address.host = parts[1].matched ? parts[1] : parts[2];
    address.fingerprint = parts[4];
    return address;
}

std::string ServerAddress::Text() const {
    const bool isIpv6 = host.find(':') != std::string::npos;
    return "wss://" + (isIpv6 ? "[" + host + "]" : host) + ":" + std::to_string(port) + "/" +
           (fingerprint.empty() ? "" : "#" + fingerprint);
}

bool ServerAddress::IsLoopback() const {
    in_addr ipv4{};
    if (inet_pton(AF_INET, host.c_str(), &ipv4) == 1) return ntohl(ipv4.s_addr) >> 24 == loopbackNetwork;
    return host == "localhost" || host == "::1";
}

}   // namespace backend
