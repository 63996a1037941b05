#pragma once

#include "game/bosses/framework/mob_behavior.h"

// A boss that opens each phase with a clip of its own and then idles differently. It flies in looping Action1, which
// ends with ActionEnd1; Action2 and Action3 follow the stuns.
class TransformingBossBehavior : public MobBehavior {
public:
    void SpawnBoss() override;
    void Validate(Reader& reader) const override;

protected:
    // Ends the entry animation, or plays the stun and the transformation, and then starts the phase.
    Coroutine OpenPhase();

private:
    Coroutine Stunned() override;

    std::vector<const Clip*> idleAnims;   // by phase
    PROPERTIES(MobBehavior, idleAnims)
};
