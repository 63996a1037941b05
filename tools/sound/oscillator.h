#pragma once

#include "patch.h"
#include "random.h"

// The raw wave of one copy of a voice.
class Oscillator {
public:
    Oscillator(const Voice& voice, float startPhase, uint64_t seed);

    void Restart();                             // from the same phase and with the same noise again
    float Next(float step, float modulation);   // step in turns a sample, modulation as a share of its depth
    void SetRatio(float ratio) { modulatorRatio = ratio; }

private:
    float Saw(float at, float step) const;
    float Pink();

    Wave wave;
    float width, modulatorRatio, modulatorDepth;
    float startPhase;
    double phase = 0, modulatorPhase = 0;   // turns; double, since a long note adds up many small steps
    uint64_t seed;
    Random random;
    float slow = 0, middle = 0, fast = 0;   // the three parts of pink noise
};
