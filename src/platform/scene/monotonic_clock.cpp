/*
 * Adds the recorded lost seconds to real ticks converted to seconds.
 */
#include "platform/scene/monotonic_clock.h"

#include "platform/scene/time.h"

namespace engine {

double MonotonicClock::Now() { return Time::RealTicks() / Time::ticksPerSecond + lostTime; }

}   // namespace engine
