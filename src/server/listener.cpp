#include "server/listener.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <unistd.h>

#include <cstring>
#include <memory>
#include <system_error>

namespace server {

namespace {

// Bytes, for each connection. By themselves they would grow to several MB while either side doesn't read.
constexpr int sendBufferSize = 128 << 10, receiveBufferSize = 64 << 10;
constexpr size_t ipv6PrefixSize = 7;   // bytes

union SocketAddress {
    sockaddr any;
    sockaddr_in ipv4;
    sockaddr_in6 ipv6;
};

std::string IpText(int family, const void* address) {
    char text[INET6_ADDRSTRLEN] = {};
    inet_ntop(family, address, text, sizeof text);
    return text;
}

// IPv6 addresses that belong to the owner of an IPv4 one, which they contain.
struct Ipv4Container {
    std::string_view prefix;
    size_t offset;      // bytes
    uint8_t mask = 0;   // the contained bytes were XORed with it
};
constexpr Ipv4Container ipv4Containers[] = {
    {{"\0\0\0\0\0\0\0\0\0\0\xFF\xFF", 12}, 12},     // ::ffff:0:0/96, IPv4 on an IPv6 socket
    {{"\0\x64\xFF\x9B\0\0\0\0\0\0\0\0", 12}, 12},   // 64:ff9b::/96, translated by the network
    {{"\x20\x02", 2}, 2},                           // 2002::/16, 6to4
    {{"\x20\x01\0\0", 4}, 12, 0xFF},                // 2001::/32, Teredo
};

void SetOption(int descriptor, int level, int option, int value) {
    setsockopt(descriptor, level, option, &value, sizeof value);
}

bool HasIpv6() {
    const int probe = socket(AF_INET6, SOCK_STREAM | SOCK_CLOEXEC, 0);
    return probe >= 0 && close(probe) == 0;
}

}   // namespace

std::string LimitKey(const sockaddr& client) {
    if (client.sa_family == AF_INET) return IpText(AF_INET, &reinterpret_cast<const sockaddr_in&>(client).sin_addr);
    in6_addr address = reinterpret_cast<const sockaddr_in6&>(client).sin6_addr;
    const std::string_view bytes(reinterpret_cast<const char*>(address.s6_addr), sizeof address);
    for (const auto& [prefix, offset, mask] : ipv4Containers) {
        if (!bytes.starts_with(prefix)) continue;
        uint8_t* ipv4 = address.s6_addr + offset;
        for (size_t index = 0; index < sizeof(in_addr); ++index) ipv4[index] ^= mask;
        return IpText(AF_INET, ipv4);
    }
    std::memset(address.s6_addr + ipv6PrefixSize, 0, sizeof address - ipv6PrefixSize);
    return IpText(AF_INET6, &address);
}

Listener::Listener(const std::string& ip, int port) {
    const std::string host = !ip.empty() ? ip : HasIpv6() ? "::" : "0.0.0.0";
    const addrinfo hints{.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV, .ai_socktype = SOCK_STREAM};
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found) != 0)
        throw std::runtime_error(host + " is not an IP address");
    const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> owner(found, freeaddrinfo);

    descriptor = socket(found->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    SetOption(descriptor, SOL_SOCKET, SO_REUSEADDR, 1);
    // Its connections inherit these.
    SetOption(descriptor, SOL_SOCKET, SO_SNDBUF, sendBufferSize);
    SetOption(descriptor, SOL_SOCKET, SO_RCVBUF, receiveBufferSize);
    SetOption(descriptor, IPPROTO_TCP, TCP_NOTSENT_LOWAT, 1);   // takes nothing more while there is unsent data
    if (found->ai_family == AF_INET6) SetOption(descriptor, IPPROTO_IPV6, IPV6_V6ONLY, 0);
    if (descriptor >= 0 && bind(descriptor, found->ai_addr, found->ai_addrlen) == 0 &&
        listen(descriptor, SOMAXCONN) == 0)
        return;
    const int error = errno;
    close(descriptor);
    throw std::system_error(error, std::generic_category(), "cannot listen on port " + std::to_string(port));
}

Listener::~Listener() { close(descriptor); }

int Listener::Port() const {
    SocketAddress own{};
    socklen_t size = sizeof own;
    getsockname(descriptor, &own.any, &size);
    return ntohs(own.any.sa_family == AF_INET ? own.ipv4.sin_port : own.ipv6.sin6_port);
}

std::optional<Listener::Accepted> Listener::Accept() const {
    SocketAddress peer{};
    socklen_t size = sizeof peer;
    const int accepted = accept4(descriptor, &peer.any, &size, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (accepted >= 0) {
        SetOption(accepted, IPPROTO_TCP, TCP_NODELAY, 1);
        return Accepted{accepted, LimitKey(peer.any)};
    }
    if (errno == EMFILE || errno == ENFILE || errno == ENOBUFS || errno == ENOMEM)
        throw std::system_error(errno, std::generic_category(), "cannot accept a connection");
    return {};
}

std::string OwnAddress() {
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return "localhost";
    const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> owner(first, freeifaddrs);
    for (const ifaddrs* entry = first; entry; entry = entry->ifa_next) {
        const bool isUp = (entry->ifa_flags & IFF_RUNNING) && !(entry->ifa_flags & IFF_LOOPBACK);
        if (isUp && entry->ifa_addr && entry->ifa_addr->sa_family == AF_INET)
            return IpText(AF_INET, &reinterpret_cast<const sockaddr_in*>(entry->ifa_addr)->sin_addr);
    }
    return "localhost";
}

}   // namespace server
