/*
 * Resets what a lunge can leave behind: the rotation on enabling, and the animator flag set
 * through TriggerAnim on death.
 */
#include "game/battle/enemies/creeps/stalker.h"

#include "platform/animation/animator.h"

// A lunge may have left it rotated.
void Stalker::OnEnable() {
    Creep::OnEnable();
    GetNode()->SetLocalRotation(0);
}

void Stalker::TriggerAnim(bool trigger) {
    if (animator) animator->Set("1", trigger);
}

void Stalker::Die(bool killed) {
    Creep::Die(killed);
    TriggerAnim(false);
}

COMPONENT(Stalker)
