/*
 * Reads the system clock and shifts it to local time, unless a fixed time is set, which then
 * replaces all system readings.
 */
#include "platform/base/clock.h"

#include <chrono>
#include <ctime>
#include <optional>

namespace engine {

namespace {

std::optional<int64_t> fixedTime;   // ms; set by tests

}   // namespace

int64_t Clock::Milliseconds() {
    if (fixedTime) return *fixedTime;
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() + int64_t{UtcOffset()} * 1000;
}

int64_t Clock::UtcSeconds() { return fixedTime ? *fixedTime / 1000 : std::time(nullptr); }

int Clock::UtcOffset() {
    // A frozen clock has no zone, so local time and UTC agree.
    if (fixedTime) return 0;
    const time_t now = std::time(nullptr);
    tm local{};
    tzset();   // the zone may have changed since the last call
    localtime_r(&now, &local);
    return static_cast<int>(local.tm_gmtoff);
}

// Widened before multiplying, since milliseconds overflow an int after about 24 days.
void Clock::Set(int seconds) { fixedTime = int64_t{seconds} * 1000; }

void Clock::UseSystemTime() { fixedTime.reset(); }

}   // namespace engine
