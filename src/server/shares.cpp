#include "server/shares.h"

#include <algorithm>
#include <utility>

#include "server/event_loop.h"

namespace server {

constexpr double longestCharge = 0.05;      // s; the clock also runs while the machine is paused
constexpr int64_t commitSize = 10 << 10;    // bytes that each one costs besides: blocks of the file system or the log
constexpr int64_t largestWrite = 1 << 20;   // bytes; only the service's own clean-up writes more, and mustn't wait

Shares::Shares(const backend::Limits& limits)
    : rates{limits.threadTime,    limits.threadTimeInARow, limits.databaseTime,
            limits.answeredBytes, limits.writtenBytes,     limits.sentBytes} {}

bool Shares::Use::HasExpired(double now) const {
    return std::ranges::all_of(*this, [now](const backend::RateLimit& limit) { return limit.HasExpired(now); });
}

void Shares::ChargeTime(const std::string& address, double& start) {
    const double now = MonotonicSeconds();
    Charge(address, {Thread, ThreadInARow}, now, std::min(now - std::exchange(start, now), longestCharge));
}

void Shares::ChargeDatabase(const std::string& address, double seconds, int64_t bytesWritten) {
    const double now = MonotonicSeconds();
    Charge(address, {Database}, now, seconds);
    if (bytesWritten > 0)
        Charge(address, {Disk}, now, static_cast<double>(std::min(bytesWritten + commitSize, largestWrite)));
}

void Shares::ChargeAnswer(const std::string& address, size_t bytes) {
    Charge(address, {Answers}, MonotonicSeconds(), static_cast<double>(bytes));
}

void Shares::ChargeSent(const std::string& address, size_t bytes) {
    Charge(address, {Line}, MonotonicSeconds(), static_cast<double>(bytes));
}

void Shares::Charge(const std::string& address, std::initializer_list<Resource> resources, double now, double cost) {
    std::lock_guard lock(mutex);
    Use& use = addresses.Find(address, now);
    for (Resource resource : resources) use[resource].Charge(rates[resource], now, cost);
}

bool Shares::HasLeft(const std::string& address) {
    return !IsExceeded(address, {Thread, ThreadInARow, Database, Answers});
}

bool Shares::HasDatabaseLeft(const std::string& address) {
    return !IsExceeded(address, {Thread, ThreadInARow, Database, Answers, Disk});
}

bool Shares::MaySend(const std::string& address) { return !IsExceeded(address, {Line}); }

bool Shares::IsExceeded(const std::string& address, std::initializer_list<Resource> resources) {
    const double now = MonotonicSeconds();
    std::lock_guard lock(mutex);
    const Use& use = addresses.Find(address, now);
    return std::ranges::any_of(resources,
                               [&](Resource resource) { return use[resource].IsExceeded(rates[resource], now); });
}

}   // namespace server
