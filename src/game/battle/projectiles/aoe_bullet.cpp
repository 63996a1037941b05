#include "game/battle/projectiles/aoe_bullet.h"

#include "game/battle/effects/play_effect.h"
#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/area_damage.h"

constexpr float splashShare = 0.5f;   // of the damage

void AoeBullet::HitEnemy(BaseEnemy* enemy) {
    if (!enemy || !enemy->inScreen) return;
    const Vec2 position = GetNode()->WorldPosition();
    DamageEnemies({.center = position, .radius = aoe, .damage = damage * splashShare, .except = enemy->GetNode()});
    // Scaled as a whole, which the pool undoes for the effect's next user.
    if (Node* effect = PlayEffect(bullletExplodeName, position, 1)) effect->SetLocalScale(effect->LocalScale() * aoe);
    GameController::Instance()->RemoveBullet(this);
}

COMPONENT(AoeBullet)   // dormant
