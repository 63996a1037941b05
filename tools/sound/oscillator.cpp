#include "oscillator.h"

#include <numbers>

namespace {

constexpr float fullTurn = 2 * std::numbers::pi_v<float>;

// Rounds off the jump of a saw over one sample on each side. A sharp one would fold back as false tones.
float Rounding(float at, float step) {
    if (at < step) {
        float distance = at / step;
        return 2 * distance - distance * distance - 1;
    }
    if (at > 1 - step) {
        float distance = (at - 1) / step;
        return distance * distance + 2 * distance + 1;
    }
    return 0;
}

}   // namespace

Oscillator::Oscillator(const Voice& voice, float startPhase, uint64_t seed)
    : wave(voice.wave),
      width(voice.width),
      modulatorRatio(voice.modulator.ratio),
      modulatorDepth(voice.modulator.depth),
      startPhase(startPhase),
      seed(seed),
      random(seed) {
    Restart();
}

void Oscillator::Restart() {
    phase = startPhase;
    modulatorPhase = 0;
    random = Random(seed);
}

float Oscillator::Next(float step, float modulation) {
    float at = static_cast<float>(phase);
    phase += step;
    phase -= std::floor(phase);
    switch (wave) {
        case Wave::Sine: return std::sin(fullTurn * at);
        case Wave::Triangle: return 1 - 4 * std::abs(std::round(at - 0.25f) - (at - 0.25f));
        case Wave::Saw: return Saw(at, step);
        case Wave::Pulse: return Saw(at, step) - Saw(at + width < 1 ? at + width : at + width - 1, step);
        case Wave::White: return random.Signed();
        case Wave::Pink: return Pink();
        case Wave::Fm: break;
    }
    float shake = std::sin(fullTurn * static_cast<float>(modulatorPhase));
    modulatorPhase += step * modulatorRatio;
    modulatorPhase -= std::floor(modulatorPhase);
    return std::sin(fullTurn * at + modulatorDepth * modulation * shake);
}

float Oscillator::Saw(float at, float step) const { return 2 * at - 1 - Rounding(at, step); }

// White noise through three slow followers falls by about 3 dB an octave.
float Oscillator::Pink() {
    float white = random.Signed();
    slow = 0.99765f * slow + 0.0990460f * white;
    middle = 0.96300f * middle + 0.2965164f * white;
    fast = 0.57000f * fast + 1.0526913f * white;
    return 0.25f * (slow + middle + fast + 0.1848f * white);
}
