#pragma once

#include "patch.h"

#include <map>
#include <string>
#include <vector>

// What a score says. A line of a pattern is text, one word for each step:
// "D4" starts a note, "D4+A4" a chord, "-" holds it, "." is silence; "!" behind a note accents it, "?" softens it,
// "??" still more. A word with a number lasts that many steps: "D4:6", "D4?:6", ".:16".

struct Track {
    Instrument instrument;
    std::map<std::string, Instrument> kit;   // percussion: the word that strikes each drum
    float volume = 0;
    float pan = 0;
    float spread = 0;    // of a chord's notes, from left to right
    float late = 0;      // seconds behind the beat
    float scatter = 0;   // a note comes up to this much later still
    float sway = 0;      // and is up to this many decibels softer
    float lift = 0;      // decibels an octave by which higher notes are louder, as when singing
    bool tie = false;    // a note that the next chord shares sounds on
    float drive = 0;
    Echo echo;   // its time is in beats
    Reverb reverb;
    float duck = 0;      // decibels by which the track gives way to each strike
    std::string under;   // of this word of a kit, mostly the bass drum
};

struct Pattern {
    int bars = 0;                               // 0: as long as its longest line; shorter lines repeat
    std::string from;                           // a pattern whose lines it takes over, but for its own
    std::map<std::string, std::string> lines;   // by track
};

struct Score {
    float tempo = 120;      // beats a minute
    int beats = 4;          // in a bar
    int steps = 4;          // in a beat
    float swing = 0;        // share of a step by which every second one comes late
    float loudness = -18;   // of the whole, in LUFS
    float room = 0;         // decibels by which it leaves 2 to 5 kHz to the effects
    std::map<std::string, Track> tracks;
    std::map<std::string, Pattern> patterns;
    std::vector<std::string> intro;   // patterns in their order, played once
    std::vector<std::string> loop;    // and over and over; none: the music ends
};
