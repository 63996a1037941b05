#pragma once

#include <array>
#include <vector>

#include "platform/scene/tween.h"

namespace engine {

// How one number of a part changes while a clip plays: from key to key, or in a wave that goes on for ever.
class Motion {
public:
    struct Key {
        float time = 0, value = 0;
        Ease ease = Ease::InOutSine;   // on the way to it
        bool atRest = false;           // the value that the part has when no clip moves it
    };
    enum class Wave : uint8_t {
        None,
        Sway,      // to both sides like a pendulum
        Shake,     // to both sides at random
        Pulse,     // softly there and back
        Beat,      // there and back like a wing, the stroke quicker than the return
        Flicker,   // there and back at random
        Blink,     // there for half the time
        Spin,      // on and on, so many degrees in each period
        Jump       // the same in one leap a period
    };

    // `time` since the pass began, `age` since the whole began: waves go on from pass to pass.
    float At(float time, float age, float rest) const;
    float Length() const { return keys.empty() ? 0 : keys.back().time; }
    bool IsWave() const { return wave != Wave::None; }

    std::vector<Key> keys;
    Wave wave = Wave::None;
    float low = 0, high = 0;      // what a wave moves between
    float period = 1, from = 0;   // s, and the share of it at which the wave begins

private:
    float WaveAt(float age) const;
};

// Reads a motion of one or several numbers (`at` has two, a colour three), each of which gets one of its own.
//
//     30                                  stays there
//     [[0.2, 30], [0.5, 0, "OutBack"]]    is 30 after 0.2 s, 0 after 0.5 s; null is the value at rest
//     "sway 12 0.8"                       12 to both sides in 0.8 s
//     "pulse 0.4..1 0.8 0.25"             between 0.4 and 1, beginning with the second quarter
//
// A wave's single number counts from `neutral`, where the part is when nothing moves it.
struct MotionForm {
    size_t count = 1;
    bool isColor = false;
    float neutral = 0;
    bool needsRange = false;   // there is no neutral value
};
std::vector<Motion> ReadMotions(const Json& from, const MotionForm& form, Reader& reader);

}   // namespace engine
