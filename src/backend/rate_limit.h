#pragma once

#include <mutex>
#include <string>
#include <unordered_map>

#include "backend/limits.h"

namespace backend {

// A token bucket, stored as the time at which it will be full again. Times are monotonic seconds.
class RateLimit {
public:
    // Returns false, and takes nothing, if the rate doesn't allow `cost` now.
    bool Take(Rate rate, double now, double cost = 1);
    // Takes `cost` in any case, so the rate may be exceeded for a while.
    void Charge(Rate rate, double now, double cost);
    bool IsExceeded(Rate rate, double now) const;
    void Refund(Rate rate) { fullAt -= rate.interval; }
    bool HasExpired(double now) const { return fullAt <= now; }   // it is as good as new

private:
    double fullAt = 0;
};

// Values by key, such as an IP address. Those that have expired are forgotten.
template <class Value>
class ExpiringMap {
public:
    Value& Find(const std::string& key, double now) {
        if (now >= nextSweep) {
            std::erase_if(values, [now](const auto& entry) { return entry.second.HasExpired(now); });
            nextSweep = now + sweepInterval;
        }
        return values[key];
    }
    // Null if there is none.
    const Value* FindExisting(const std::string& key) const {
        const auto found = values.find(key);
        return found == values.end() ? nullptr : &found->second;
    }

private:
    static constexpr double sweepInterval = 60;   // s
    std::unordered_map<std::string, Value> values;
    double nextSweep = 0;
};

// One RateLimit for each key. Thread-safe.
class RateLimits {
public:
    explicit RateLimits(Rate rate) : rate(rate) {}

    bool Take(const std::string& key, double now, double cost = 1);
    void Refund(const std::string& key, double now);

private:
    const Rate rate;
    std::mutex mutex;
    ExpiringMap<RateLimit> limits;
};

}   // namespace backend
