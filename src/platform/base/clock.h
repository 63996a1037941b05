#pragma once

#include <cstdint>

namespace engine {

// Wall-clock time: seconds from 1970-01-01 00:00 to the local date and time. It jumps when the player changes the
// device's clock or time zone. For game time, see Time.
class Clock {
public:
    static int Seconds() { return static_cast<int>(Milliseconds() / 1000); }
    static int64_t Milliseconds();
    // Without the time zone's offset.
    static int64_t UtcSeconds();
    static int UtcOffset();   // s that the local time is ahead

    // The start of today.
    static int Midnight() { return Seconds() - Seconds() % secondsPerDay; }
    static int Day() { return Seconds() / secondsPerDay; }   // since 1970

    // For tests: freezes the clock at the given time until UseSystemTime is called.
    static void Set(int seconds);
    static void Advance(int seconds) { Set(Seconds() + seconds); }
    static void UseSystemTime();

    static constexpr int secondsPerDay = 86400;
};

}   // namespace engine
