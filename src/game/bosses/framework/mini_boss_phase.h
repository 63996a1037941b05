#pragma once

#include "game/bosses/framework/damaged_part.h"

// One phase of a miniboss. Its health is split evenly over its hit boxes, and it ends when all are broken.
struct MiniBossPhase {
    float phaseHealthPercento = 100;        // of the miniboss's health
    std::vector<std::string> hitBoxNames;   // HealthFraction uses the first
    float invulnerableHitBoxDelay = 0;      // s, from the phase's start
    std::vector<DamagedPart> damagedParts;
    int brokenPartCount = 0;

    void StartPhase() { brokenPartCount = 0; }
    // Returns true if that was the last hit box.
    bool HitBoxBroken() { return ++brokenPartCount >= static_cast<int>(hitBoxNames.size()); }

    RECORD(phaseHealthPercento, hitBoxNames, invulnerableHitBoxDelay, damagedParts)
};
