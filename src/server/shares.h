#pragma once

#include <array>
#include <mutex>
#include <string>
#include <unordered_map>

#include "backend/rate_limit.h"

namespace server {

// Counts what each IP address uses of what all players share, however it does so. Whoever works for an address that has
// nothing left leaves the rest for later. Thread-safe.
class Shares {
public:
    explicit Shares(const backend::Limits& limits);

    // Charges for the loop's thread since `start`, which becomes now.
    void ChargeTime(const std::string& address, double& start);
    void ChargeDatabase(const std::string& address, double seconds);
    void ChargeOutput(const std::string& address, size_t bytes);
    bool HasLeft(const std::string& address);

private:
    enum Resource { Thread, Database, Output, Count };
    struct Use {
        backend::RateLimit overall, atOnce;
    };

    void Charge(Resource resource, const std::string& address, double now, double cost);

    const std::array<backend::Share, Count> shares;
    std::mutex mutex;
    std::unordered_map<std::string, std::array<Use, Count>> addresses;
    double nextSweep = 0;
};

}   // namespace server
