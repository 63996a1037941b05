#pragma once

#include <cstdint>

namespace engine {

// Game time, in seconds. It is counted internally in ticks of 1/300 s, so that a frame (5) and a physics step (6) are
// both integers, and waits and tweens of equal duration end on the same frame.
namespace Time {

constexpr int ticksPerSecond = 300;
constexpr int ticksPerFrame = 5;
constexpr int ticksPerStep = 6;
constexpr float frame = 1.0f / 60;
constexpr float step = 0.02f;

// These stay exact when the game runs for months, so keep their values as doubles too.
double Now();        // game time since the scene began
double RealNow();    // ignores the time scale, and keeps counting across scenes
float Delta();       // scaled frame time, or 0.02 inside a physics step
float RealDelta();   // unscaled frame time
int64_t FrameCount();

// 1 is normal speed, 0 is paused.
float Scale();
void SetScale(float scale);

// For tests: as if the game had run for that long.
void Skip(double seconds);

// For engine use.
double Ticks();
double RealTicks();
inline double ToTicks(float seconds) {
    return static_cast<double>(static_cast<int64_t>(seconds * ticksPerSecond + 0.5f));
}

}   // namespace Time

}   // namespace engine
