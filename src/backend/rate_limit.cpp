#include "backend/rate_limit.h"

#include <algorithm>

namespace backend {

constexpr double sweepInterval = 60;   // s
constexpr double tolerance = 1e-6;     // s; rounding must not cost the last token of a burst

bool RateLimit::Take(Rate rate, double now, double cost) {
    const double next = std::max(fullAt, now) + cost * rate.interval;
    if (next - now > rate.burst * rate.interval + tolerance) return false;
    fullAt = next;
    return true;
}

void RateLimit::Charge(Rate rate, double now, double cost) { fullAt = std::max(fullAt, now) + cost * rate.interval; }

bool RateLimit::IsExceeded(Rate rate, double now) const {
    return fullAt - now > rate.burst * rate.interval + tolerance;
}

bool RateLimits::Take(const std::string& key, double now, double cost) {
    std::lock_guard lock(mutex);
    if (now >= nextSweep) {
        std::erase_if(limits, [&](const auto& entry) { return entry.second.IsFull(now); });
        nextSweep = now + sweepInterval;
    }
    return limits[key].Take(rate, now, cost);
}

void RateLimits::Refund(const std::string& key) {
    std::lock_guard lock(mutex);
    limits[key].Refund(rate);
}

}   // namespace backend
