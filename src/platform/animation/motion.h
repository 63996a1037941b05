#pragma once

#include <array>
#include <vector>

#include "platform/scene/tween.h"

namespace engine {

// An animation curve for one channel: either keyframes or an endless wave.
class Motion {
public:
    struct Key {
        float time = 0, value = 0;
        Ease ease = Ease::InOutSine;   // from the previous key to this one
        bool atRest = false;           // use the part's rest value
    };
    enum class Wave : uint8_t {
        None,
        Sway,      // sine around the neutral value
        Shake,     // noise around the neutral value
        Pulse,     // smoothly from low to high and back
        Beat,      // like a wing beat: fast stroke, slow return
        Flicker,   // noise between low and high
        Blink,     // square wave
        Spin,      // continuous rotation, in degrees per period
        Jump       // like Spin, in one step per period
    };

    // Keys use `time`, which restarts with each loop; waves use `age`, which doesn't.
    float Evaluate(float time, double age, float rest) const;
    float Length() const { return keys.empty() ? 0 : keys.back().time; }
    bool IsWave() const { return wave != Wave::None; }

    std::vector<Key> keys;
    Wave wave = Wave::None;
    float low = 0, high = 0;       // wave range
    float period = 1, phase = 0;   // s; starting phase as a fraction of the period

private:
    float EvaluateWave(double age) const;
};

// Describes a property for ReadMotions, which returns one Motion per component (two for `at`, three for a colour).
//
//     30                                  constant
//     [[0.2, 30], [0.5, 0, "OutBack"]]    30 at 0.2 s, 0 at 0.5 s; null is the rest value
//     "sway 12 0.8"                       amplitude 12, period 0.8 s
//     "pulse 0.4..1 0.8 0.25"             between 0.4 and 1, starting a quarter into the period
//
// A wave's amplitude is relative to `neutral`, the value that leaves the part unchanged.
struct MotionFormat {
    size_t count = 1;
    bool isColor = false;
    float neutral = 0;
    bool needsRange = false;   // there is no neutral value
};
std::vector<Motion> ReadMotions(const Json& from, const MotionFormat& format, Reader& reader);

}   // namespace engine
