#pragma once

#include <sys/socket.h>

#include <optional>
#include <string>

namespace server {

// A TCP socket that accepts connections without blocking.
class Listener {
public:
    struct Accepted {
        int descriptor;
        std::string address;   // its LimitKey
    };

    // An empty `ip` means all addresses, and port 0 any free port. Throws std::runtime_error.
    Listener(const std::string& ip, int port);
    ~Listener();
    Listener(const Listener&) = delete;

    int Descriptor() const { return descriptor; }
    int Port() const;
    // Returns nullopt when nobody is waiting. Throws std::system_error when the process has run out of descriptors.
    std::optional<Accepted> Accept() const;

private:
    int descriptor = -1;
};

// What limits count by: an IPv4 address, or the 56-bit prefix of an IPv6 one, which a single household may own.
std::string LimitKey(const sockaddr& client);

// The first IPv4 address of this machine that other machines may reach, or "localhost".
std::string OwnAddress();

}   // namespace server
