#pragma once

#include "game/bosses/framework/damaged_part.h"
#include "game/bosses/framework/gun.h"

// One phase of a boss: a portion of its health, reduced by hits on any of the phase's hit boxes.
struct MobPhase {
    float phaseHealthPercento = 0;   // of the boss's health
    std::vector<std::string> hitBoxNames;
    float invulnerableHitBoxDelay = 0;   // s, from the phase's start
    std::vector<Gun*> phaseGuns;
    std::vector<DamagedPart> damagedParts;   // shown when the phase ends
    float currentPhaseHealth = 0, phaseHealth = 0;

    void SetPhaseHealth(float health) { currentPhaseHealth = phaseHealth = health; }
    // Returns the fraction of the phase's health that is left.
    float TakeDamage(float damage) { return (currentPhaseHealth -= damage) / phaseHealth; }
    bool IsPhaseOver() const { return currentPhaseHealth <= 0; }
    void ShowDamagedParts(bool value) const {
        for (const DamagedPart& part : damagedParts) part.Show(value);
    }

    RECORD(phaseHealthPercento, hitBoxNames, invulnerableHitBoxDelay, phaseGuns, damagedParts)
};
