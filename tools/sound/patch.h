#pragma once

#include <cmath>
#include <optional>
#include <string>
#include <vector>

// The fields of a patch file, with their defaults. Volumes are in decibels, times in seconds.

struct Pitch {
    float semitones = 69;   // MIDI note number: 69 is A4

    float Hertz() const { return 440 * std::exp2((semitones - 69) / 12); }
};

// Parses a note name such as "D4", "F#5" or "Bb2". Throws std::runtime_error for anything else.
Pitch ParsePitch(const std::string& name);

struct Envelope {
    float attack = 0.001f;
    float hold = 0;
    float decay = 0.2f;
    float sustain = 0;       // fraction of the peak level, held until the note ends
    float release = 0.05f;   // after the note's end
};

// A sine LFO, for vibrato, tremolo or a filter sweep.
struct Lfo {
    float rate = 0;    // Hz
    float depth = 0;   // semitones for pitch, fraction for volume, octaves for a filter
    float delay = 0;   // fade-in time
};

struct Slide {
    float by = 0;   // semitones
    float over = 0.1f;
    float curve = 1;   // above 1 eases out, below 1 eases in
};

enum class Wave { Sine, Triangle, Saw, Pulse, White, Pink, Fm };

// FM: a second sine modulates the carrier's phase, for bells, metal and growls.
struct Modulator {
    float ratio = 2;   // modulator frequency / carrier frequency
    float depth = 2;
    float fade = 0;   // decay time of the depth; 0: constant
};

enum class Pass { All, Low, High, Band };

struct Filter {
    Pass pass = Pass::All;
    float cutoff = 1000;   // Hz
    float peak = 0;        // Hz, the cutoff at the envelope's peak; 0: no envelope
    Envelope envelope;
    Lfo wobble;
    float resonance = 0;   // 0 to 1
    bool steep = false;    // 24 dB per octave instead of 12
    bool follow = false;   // key tracking: the cutoff is given for A4
};

struct Crush {
    float bits = 0;       // 0: off
    float rate = 44100;   // Hz
};

struct Voice {
    Wave wave = Wave::Sine;
    float width = 0.5f;   // pulse width
    Modulator modulator;
    int copies = 1;               // unison oscillators
    float detune = 0.1f;          // semitones between the lowest and the highest copy
    std::optional<Pitch> pitch;   // fixed pitch, overriding the note
    float tune = 0;               // semitones above the note
    Slide slide;
    Lfo vibrato;
    Lfo tremolo;
    Envelope envelope;
    Filter filter;
    float drive = 0;
    Crush crush;
    float volume = 0;
};

using Instrument = std::vector<Voice>;

// An instrument and the timing of its hits.
struct Layer {
    Instrument instrument;
    float start = 0;
    std::vector<Pitch> notes;   // one per hit
    int times = 0;              // number of hits; 0: one per note
    float every = 0.1f;         // interval between hits
    float hurry = 1;            // multiplies the interval after each hit
    float rise = 0;             // semitones added per hit
    float fade = 0;             // decibels added per hit
    float scatter = 0;          // maximum random delay of a hit
    float length = 0;           // note length; 0: the envelope's length
    float shift = 0;            // semitones; transposes pitch and filters together
    float stretch = 1;          // multiplies the envelope and slide times
    bool steady = false;        // in a loop: sustains across the loop point
    float volume = 0;
    float pan = 0;   // -1 left, 1 right
};

struct Echo {
    float time = 0;          // 0: none
    float feedback = 0.3f;   // fraction
    float volume = -12;
};

struct Reverb {
    float time = 0;   // decay time; 0: none
    float volume = -15;
    float bright = 0.5f;   // 0 to 1
};

// The random range (plus or minus) of a patch's variations.
struct Variance {
    float pitch = 0;   // semitones; also shifts the filters
    float time = 0;    // fraction
    float volume = 0;
    std::vector<float> transpose;   // semitones per variation, to keep it in key
};

struct Patch {
    std::vector<Layer> layers;
    float drive = 0;
    Echo echo;
    Reverb reverb;
    float loop = 0;         // loop length; 0: plays once
    float loudness = -20;   // of the loudest 0.2 s, see finish.h
    int variations = 0;     // 0: one file without a number
    Variance vary;
};
