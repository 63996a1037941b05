#include "oscillator.h"

#include <numbers>

namespace {

constexpr float twoPi = 2 * std::numbers::pi_v<float>;

// PolyBLEP: smooths the saw's discontinuity over one sample on each side to reduce aliasing.
float PolyBlep(float t, float step) {
    if (t < step) {
        float distance = t / step;
        return 2 * distance - distance * distance - 1;
    }
    if (t > 1 - step) {
        float distance = (t - 1) / step;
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
    float t = static_cast<float>(phase);
    phase += step;
    phase -= std::floor(phase);
    switch (wave) {
        case Wave::Sine: return std::sin(twoPi * t);
        case Wave::Triangle: return 1 - 4 * std::abs(std::round(t - 0.25f) - (t - 0.25f));
        case Wave::Saw: return Saw(t, step);
        case Wave::Pulse: return Saw(t, step) - Saw(t + width < 1 ? t + width : t + width - 1, step);
        case Wave::White: return random.Signed();
        case Wave::Pink: return Pink();
        case Wave::Fm: break;
    }
    float modulator = std::sin(twoPi * static_cast<float>(modulatorPhase));
    modulatorPhase += step * modulatorRatio;
    modulatorPhase -= std::floor(modulatorPhase);
    return std::sin(twoPi * t + modulatorDepth * modulation * modulator);
}

float Oscillator::Saw(float t, float step) const { return 2 * t - 1 - PolyBlep(t, step); }

// Summing three one-pole low-pass filters of white noise gives about -3 dB per octave.
float Oscillator::Pink() {
    float white = random.Signed();
    slow = 0.99765f * slow + 0.0990460f * white;
    middle = 0.96300f * middle + 0.2965164f * white;
    fast = 0.57000f * fast + 1.0526913f * white;
    return 0.25f * (slow + middle + fast + 0.1848f * white);
}
