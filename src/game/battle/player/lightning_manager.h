#pragma once

#include "game/core/references.h"
#include "platform/collision/layers.h"

// A ship's chain lightning: strikes a target, then jumps to others nearby for half damage.
class LightningManager : public Component {
public:
    // Strikes at most `strikeTimes` targets. With `hitBullet` it also jumps to enemy bullets.
    void ChainLightning(Node* source, Node* target, int strikeTimes, bool hitBullet);
    void SetDamage(float damage) { lightningDamage = damage; }

    float lightningDamage = 0;   // of the first strike

private:
    Coroutine Strike(Ref<Node> source, Ref<Node> target, int strikeTimes, bool hitBullet);

    float strikeDelay = 0.28f;   // s
    float chainRange = 3;        // units
    BulletName lightningName = "Lightning";
    LayerMask enemyMask = "Enemy", bulletMask{"EnemyBullet", "EnemyCollisionBullet"};
    PROPERTIES(Component, strikeDelay, chainRange, lightningName, enemyMask, bulletMask)
};
