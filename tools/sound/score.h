#pragma once

#include "patch.h"

#include <map>
#include <string>
#include <vector>

// The fields of a score file. A pattern line is a string with one token per step: "D4" starts a note, "D4+A4" a chord,
// "-" holds it and "." is a rest. A trailing "!" accents a note, "?" softens it and "??" softens it more. A ":N" suffix
// makes a token last N steps: "D4:6", "D4?:6", ".:16".

struct Track {
    Instrument instrument;
    std::map<std::string, Instrument> kit;   // percussion: drums by token
    float volume = 0;
    float pan = 0;
    float spread = 0;    // stereo spread of a chord's notes
    float late = 0;      // seconds behind the beat
    float scatter = 0;   // maximum extra random delay, in seconds
    float sway = 0;      // maximum random attenuation, in decibels
    float lift = 0;      // decibels per octave by which higher notes are louder
    bool tie = false;    // hold notes that the next chord also contains
    float drive = 0;
    Echo echo;   // its time is in beats
    Reverb reverb;
    float duck = 0;      // ducking depth, in decibels
    std::string under;   // the kit token that triggers ducking, usually the bass drum
};

struct Pattern {
    int bars = 0;                               // 0: as long as its longest line; shorter lines repeat
    std::string from;                           // inherit this pattern's lines, unless overridden
    std::map<std::string, std::string> lines;   // by track
};

struct Score {
    float tempo = 120;      // beats per minute
    int beats = 4;          // per bar
    int steps = 4;          // per beat
    float swing = 0;        // delay of every second step, as a fraction of a step
    float loudness = -18;   // integrated, in LUFS
    float room = 0;         // decibels cut at 2 to 5 kHz to leave space for effects
    std::map<std::string, Track> tracks;
    std::map<std::string, Pattern> patterns;
    std::vector<std::string> intro;   // pattern names, played once
    std::vector<std::string> loop;    // pattern names, repeated; empty: the music ends
};
