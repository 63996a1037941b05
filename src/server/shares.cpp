#include "server/shares.h"

#include <algorithm>
#include <utility>

#include "server/event_loop.h"

namespace server {

constexpr double longestCharge = 0.05;   // s; the clock also runs while the machine is paused or the database is away
constexpr double sweepInterval = 60;     // s

Shares::Shares(const backend::Limits& limits) : shares{limits.threadTime, limits.databaseTime, limits.sentBytes} {}

void Shares::ChargeTime(const std::string& address, double& start) {
    const double now = MonotonicSeconds();
    Charge(Thread, address, now, std::min(now - std::exchange(start, now), longestCharge));
}

void Shares::ChargeDatabase(const std::string& address, double seconds) {
    Charge(Database, address, MonotonicSeconds(), std::min(seconds, longestCharge));
}

void Shares::ChargeOutput(const std::string& address, size_t bytes) {
    Charge(Output, address, MonotonicSeconds(), static_cast<double>(bytes));
}

void Shares::Charge(Resource resource, const std::string& address, double now, double cost) {
    std::lock_guard lock(mutex);
    if (now >= nextSweep) {
        std::erase_if(addresses, [now](const auto& entry) {
            return std::ranges::all_of(entry.second, [now](const Use& use) { return use.overall.IsFull(now); });
        });
        nextSweep = now + sweepInterval;
    }
    Use& use = addresses[address][resource];
    use.overall.Charge(shares[resource].overall, now, cost);
    use.atOnce.Charge(shares[resource].atOnce, now, cost);
}

bool Shares::HasLeft(const std::string& address) {
    const double now = MonotonicSeconds();
    std::lock_guard lock(mutex);
    const auto found = addresses.find(address);
    if (found == addresses.end()) return true;
    for (size_t resource = 0; resource < Count; ++resource) {
        const Use& use = found->second[resource];
        if (use.overall.IsExceeded(shares[resource].overall, now) ||
            use.atOnce.IsExceeded(shares[resource].atOnce, now))
            return false;
    }
    return true;
}

}   // namespace server
