#pragma once

#include <cmath>
#include <optional>
#include <string>
#include <vector>

// What a patch says, with the values of everything that it leaves out. Volumes are in decibels, times in seconds.

struct Pitch {
    float semitones = 69;   // counted so that 69 is A4

    float Hertz() const { return 440 * std::exp2((semitones - 69) / 12); }
};

// "D4", "F#5", "Bb2". Throws std::runtime_error for anything else.
Pitch ReadPitch(const std::string& name);

struct Envelope {
    float attack = 0.001f;
    float hold = 0;
    float decay = 0.2f;
    float sustain = 0;       // share of the full level, kept until the note ends
    float release = 0.05f;   // after the note's end
};

// A slow sine that moves something: vibrato, tremolo, a filter.
struct Wobble {
    float rate = 0;    // Hz
    float depth = 0;   // semitones for a pitch, share for a volume, octaves for a filter
    float delay = 0;   // until it has its full depth
};

struct Slide {
    float by = 0;   // semitones
    float over = 0.1f;
    float curve = 1;   // above 1 most of the way is made at the start, below 1 at the end
};

enum class Wave { Sine, Triangle, Saw, Pulse, White, Pink, Fm };

// A second sine shakes the phase of the first: bells, metal, growls.
struct Modulator {
    float ratio = 2;   // its pitch over that of the voice
    float depth = 2;
    float fade = 0;   // until the depth has faded; 0: it stays
};

enum class Pass { All, Low, High, Band };

struct Filter {
    Pass pass = Pass::All;
    float cutoff = 1000;   // Hz
    float peak = 0;        // Hz, where its envelope takes it; 0: it stays
    Envelope envelope;
    Wobble wobble;
    float resonance = 0;   // 0 to 1
    bool steep = false;    // 24 dB an octave in place of 12
    bool follow = false;   // moves with the note, as if written for A4
};

struct Crush {
    float bits = 0;       // 0: off
    float rate = 44100;   // Hz
};

struct Voice {
    Wave wave = Wave::Sine;
    float width = 0.5f;   // of a pulse
    Modulator modulator;
    int copies = 1;               // played together,
    float detune = 0.1f;          // this many semitones apart from first to last
    std::optional<Pitch> pitch;   // its own; without one it plays the note
    float tune = 0;               // semitones above the note
    Slide slide;
    Wobble vibrato;
    Wobble tremolo;
    Envelope envelope;
    Filter filter;
    float drive = 0;
    Crush crush;
    float volume = 0;
};

using Instrument = std::vector<Voice>;

// An instrument and when it is struck.
struct Layer {
    Instrument instrument;
    float start = 0;
    std::vector<Pitch> notes;   // one strike each
    int times = 0;              // strikes, when not one for each note
    float every = 0.1f;         // from strike to strike
    float hurry = 1;            // each pause is this much of the one before
    float rise = 0;             // semitones from strike to strike
    float fade = 0;             // decibels from strike to strike
    float scatter = 0;          // a strike comes up to this much later
    float length = 0;           // of a note; 0: as its envelope has it
    float shift = 0;            // semitones for all of it, filters too: makes an instrument smaller or larger
    float stretch = 1;          // and slower, as a factor for all its times
    bool steady = false;        // in a loop: sounds on through the seam
    float volume = 0;
    float pan = 0;   // -1 left, 1 right
};

struct Echo {
    float time = 0;          // 0: none
    float feedback = 0.3f;   // share
    float volume = -12;
};

struct Reverb {
    float time = 0;   // until it has died away; 0: none
    float volume = -15;
    float bright = 0.5f;   // 0 to 1
};

// How far a variation may stray, up and down.
struct Variance {
    float pitch = 0;   // semitones; filters move along
    float time = 0;    // share
    float volume = 0;
    std::vector<float> transpose;   // semitones for each variation, so that it stays in key
};

struct Patch {
    std::vector<Layer> layers;
    float drive = 0;
    Echo echo;
    Reverb reverb;
    float loop = 0;         // 0: plays once
    float loudness = -20;   // of its loudest moment, see finish.h
    int variations = 0;     // 0: one file without a number
    Variance vary;
};
