#pragma once

#include <cstdint>

namespace engine {

// The game's time, in seconds. It is counted in ticks of 1/300 s, so that a frame (5) and a physics step (6)
// are whole numbers and waits and moves of one length end together.
namespace Time {

constexpr int ticksPerSecond = 300;
constexpr int ticksPerFrame = 5;
constexpr int ticksPerStep = 6;
constexpr float frame = 1.0f / 60;
constexpr float step = 0.02f;

float Now();         // game time since the scene began
float RealNow();     // goes on while the game stands still
float Delta();       // of this frame, or 0.02 inside a physics step
float RealDelta();   // of this frame, whatever the time scale
int64_t FrameCount();

// 1 is the usual speed, 0 stands still.
float Scale();
void SetScale(float scale);

// For the engine's own rooms.
double Ticks();
double RealTicks();
inline double ToTicks(float seconds) {
    return static_cast<double>(static_cast<int64_t>(seconds * ticksPerSecond + 0.5f));
}

}   // namespace Time

}   // namespace engine
