#include "server/listener.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>

TEST(Listener, CountsAllAddressesOfOneOwnerAsOne) {
    const std::pair<const char*, const char*> cases[] = {
        {"::ffff:192.0.2.7", "192.0.2.7"},   // IPv4 on an IPv6 socket
        {"2001:db8:1:2ff:aaaa::1", "2001:db8:1:200::"},
        {"2001:db8:1:2ee:bbbb::1", "2001:db8:1:200::"},
        {"2001:db8:1:3ff::1", "2001:db8:1:300::"},
        // These contain the IPv4 address of their owner, who would have many prefixes.
        {"2002:c000:207::1", "192.0.2.7"},   // 6to4
        {"2002:c000:207:ff00::1", "192.0.2.7"},
        {"2001:0:4136:e378:8000:63bf:3fff:fdf8", "192.0.2.7"},   // Teredo, at one server
        {"2001:0:5050:5050:8000:1234:3fff:fdf8", "192.0.2.7"},   // and at another
        {"64:ff9b::c000:207", "192.0.2.7"},                      // translated by the network
    };
    for (const auto& [client, key] : cases) {
        sockaddr_in6 address{.sin6_family = AF_INET6};
        ASSERT_EQ(inet_pton(AF_INET6, client, &address.sin6_addr), 1);
        EXPECT_EQ(server::LimitKey(reinterpret_cast<const sockaddr&>(address)), key) << client;
    }
}
