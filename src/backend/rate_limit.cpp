#include "backend/rate_limit.h"

#include <algorithm>

namespace backend {

constexpr double tolerance = 1e-6;   // s; rounding must not cost the last token of a burst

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
    return limits.Find(key, now).Take(rate, now, cost);
}

void RateLimits::Refund(const std::string& key, double now) {
    std::lock_guard lock(mutex);
    limits.Find(key, now).Refund(rate);
}

}   // namespace backend
