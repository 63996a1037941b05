#pragma once

#include "patch.h"
#include "random.h"

// Generates the waveform of one unison copy of a voice.
class Oscillator {
public:
    Oscillator(const Voice& voice, float startPhase, uint64_t seed);

    void Restart();                             // resets the phase and the noise sequence
    float Next(float step, float modulation);   // step in cycles per sample; modulation scales the FM depth
    void SetRatio(float ratio) { modulatorRatio = ratio; }

private:
    float Saw(float t, float step) const;
    float Pink();

    Wave wave;
    float width, modulatorRatio, modulatorDepth;
    float startPhase;
    double phase = 0, modulatorPhase = 0;   // in cycles; double, to limit drift over long notes
    uint64_t seed;
    Random random;
    float slow = 0, middle = 0, fast = 0;   // pink noise filter states
};
