#pragma once

#include "game/bosses/framework/damaged_part.h"

// One phase of a miniboss: its share of the health is split over its hit boxes, and it is over when all have broken.
struct MiniBossPhase {
    float phaseHealthPercento = 100;        // of the miniboss's health
    std::vector<std::string> hitBoxNames;   // the first one tells how worn it is
    float invulnerableHitBoxDelay = 0;      // s, from the phase's start
    std::vector<DamagedPart> damagedParts;
    int brokenPartCount = 0;

    void StartPhase() { brokenPartCount = 0; }
    // True when it was the last one.
    bool HitBoxBroken() { return ++brokenPartCount >= static_cast<int>(hitBoxNames.size()); }

    RECORD(phaseHealthPercento, hitBoxNames, invulnerableHitBoxDelay, damagedParts)
};
