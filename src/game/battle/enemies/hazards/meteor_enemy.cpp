/*
 * Picks a spin once at the start and turns the stone by it in each update, apart from the node
 * that carries it.
 */
#include "game/battle/enemies/hazards/meteor_enemy.h"

#include "platform/animation/animator.h"
#include "platform/base/random.h"

void MeteorEnemy::Start() {
    // With fewer than two entries rotateSpeed keeps its value.
    if (rotateRange.size() >= 2) rotateSpeed = static_cast<float>(Random::gameplay.Int(rotateRange[0], rotateRange[1]));
}

void MeteorEnemy::OnDisable() {
    if (animator) animator->SetEnabled(false);
}

void MeteorEnemy::Update() {
    BaseEnemy::Update();
    stone->SetLocalRotation(stone->LocalRotation() + rotateSpeed * Time::Delta());
}

void MeteorEnemy::Die(bool killed) {
    BaseEnemy::Die(killed);
    if (killed) ReportKill("creep");
}

COMPONENT(MeteorEnemy)
