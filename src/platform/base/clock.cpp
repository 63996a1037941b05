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
    int64_t now = duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
    time_t seconds = now / 1000;
    tm local{};
    tzset();   // the zone may have changed since the last call
    localtime_r(&seconds, &local);
    return now + local.tm_gmtoff * 1000;
}

int64_t Clock::UtcSeconds() { return fixedTime ? *fixedTime / 1000 : std::time(nullptr); }

void Clock::Set(int seconds) { fixedTime = int64_t{seconds} * 1000; }

void Clock::UseSystemTime() { fixedTime.reset(); }

}   // namespace engine
