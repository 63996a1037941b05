#pragma once

namespace engine {

// Seconds since the game started, for deadlines that two devices must reach together. Unlike Time::RealNow it includes
// the time in which no frames ran, because the device was too slow or the game was suspended. A test or a scripted run
// loses no time, so it stays deterministic.
class MonotonicClock {
public:
    static double Now();
    // Called by the main loop when it drops frames, and by tests.
    static void AddLostTime(double seconds) { lostTime += seconds; }

private:
    static inline double lostTime = 0;
};

}   // namespace engine
