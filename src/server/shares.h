#pragma once

#include <array>
#include <mutex>
#include <string>

#include "backend/rate_limit.h"

namespace server {

// Counts what each IP address uses of what all players share, however it does so. Whoever works for an address that has
// nothing left leaves the rest for later. Thread-safe.
class Shares {
public:
    explicit Shares(const backend::Limits& limits);

    // Charges for the loop's thread since `start`, which becomes now.
    void ChargeTime(const std::string& address, double& start);
    void ChargeDatabase(const std::string& address, double seconds, int64_t bytesWritten);
    void ChargeAnswer(const std::string& address, size_t bytes);
    // For more of the address's own messages and calls.
    bool HasLeft(const std::string& address);
    // For those of its calls that need the database.
    bool HasDatabaseLeft(const std::string& address);

    void ChargeSent(const std::string& address, size_t bytes);
    bool MaySend(const std::string& address);

private:
    enum Resource { Thread, ThreadInARow, Database, Answers, Disk, Line, Count };
    struct Use : std::array<backend::RateLimit, Count> {
        bool HasExpired(double now) const;
    };

    void Charge(const std::string& address, std::initializer_list<Resource> resources, double now, double cost);
    bool IsExceeded(const std::string& address, std::initializer_list<Resource> resources);

    const std::array<backend::Rate, Count> rates;
    std::mutex mutex;
    backend::ExpiringMap<Use> addresses;
};

}   // namespace server
