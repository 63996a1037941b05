#pragma once

#include <cstdint>

namespace engine {

// The calendar clock of the player's wall: seconds from 1970-01-01 00:00 to the local date and time. It jumps when
// the player changes the device's clock or travels. For the time within a battle see the scene's own clock.
class Clock {
public:
    static int Seconds() { return static_cast<int>(Milliseconds() / 1000); }
    static int64_t Milliseconds();

    // When today began.
    static int Midnight() { return Seconds() - Seconds() % secondsPerDay; }
    static int Day() { return Seconds() / secondsPerDay; }   // since 1970

    // From now on the clock stands where a test sets it.
    static void Set(int seconds);
    static void Advance(int seconds) { Set(Seconds() + seconds); }
    static void FollowDevice();

    static constexpr int secondsPerDay = 86400;
};

}   // namespace engine
