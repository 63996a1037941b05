/*
 * Fix searches the particles below its node by name, disables those of each matching branch and
 * logs a running count of the matches.
 */
#include "game/battle/effects/fix_particle.h"

#include "platform/graphics/particles.h"

void FixParticle::Fix() {
    int count = 0;
    for (Particles* tail : GetNode()->GetAllInChildren<Particles>()) {
        if (tail->GetNode()->name.find("Duoi") == std::string::npos) continue;
        for (Particles* particles : tail->GetNode()->GetAllInChildren<Particles>()) particles->SetEnabled(false);
        Log("Fixed Particle= " + std::to_string(++count));
    }
}

COMPONENT(FixParticle)   // dormant
