#pragma once

#include "game/battle/enemies/base_enemy.h"
#include "game/core/singleton.h"

// The fallback target for the player's shots when there is no enemy. It absorbs every shot that reaches it. It isn't in
// the battle's enemy list, so nothing else targets it.
class DummyTarget : public SceneSingleton<DummyTarget, BaseEnemy> {
public:
    void TakeDamage(float) override {}

    void Start() override { inScreen = true; }
    void OnContactBegin(const Contact& contact) override;
    void OnContactStay(const Contact& contact) override { OnContactBegin(contact); }
    void OnBecameInvisible() override {}

private:
    PROPERTIES(SceneSingleton)
};
