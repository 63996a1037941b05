#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/projectiles/aiming.h"
#include "game/battle/projectiles/bullet.h"
#include "game/core/in_game_sound.h"
#include "game/session/quests/quest_data_collection.h"
#include "platform/animation/animator.h"
#include "platform/collision/contacts.h"

namespace {

constexpr float fuseTime = 1;   // s
constexpr int spikeCount = 5;

}   // namespace

// Explodes when it is touched or shot down, or a second after the ship comes near. It never drops anything.
class CreepMine : public BaseEnemy {
public:
    void TriggerMine();
    void MineExplode();
    void TakeDamage(float damage) override;

    void OnSpawn() override { isArmed = false; }
    void OnContactBegin(const Contact& contact) override;

private:
    void ThrowSpikes(Vec2 direction);

    float explodeAoe = 1.5f;   // radius, units
    bool spikedMine = false;
    bool isArmed = false;   // the fuse is burning
    PROPERTIES(BaseEnemy, explodeAoe, spikedMine)
};

// A child of a mine whose collider is the range at which the ship arms it.
class MineRadar : public Component {
public:
    void OnContactStay(const Contact& contact) override {
        if (contact.OtherHasTag("Ship")) GetNode()->GetInParents<CreepMine>()->TriggerMine();
    }
    PROPERTIES(Component)
};

// A child of a mine that sets it off when a boss's part smashes into it.
class MineCollide : public Component {
public:
    void OnContactBegin(const Contact& contact) override {
        if (contact.OtherHasTag("CollideEnemy")) GetNode()->GetInParents<CreepMine>()->MineExplode();
    }
    PROPERTIES(Component)
};

void CreepMine::TriggerMine() {
    if (std::exchange(isArmed, true)) return;
    animator->Trigger("Arm");
    InGameSound::Instance()->MiniBossTargetBomb();
    CallLater([this] { MineExplode(); }, fuseTime);
}

void CreepMine::OnContactBegin(const Contact& contact) {
    if (inScreen && contact.OtherHasTag("Ship")) MineExplode();
    else BaseEnemy::OnContactBegin(contact);
}

void CreepMine::TakeDamage(float damage) {
    if (!IsActiveAndEnabled()) return;
    HitFlash();
    InGameSound::Instance()->MiniBossGetHit();
    if (!health.TakeDamage(damage)) return;
    MineExplode();
    QuestDataCollection::Instance().KilledEnemy();
}

void CreepMine::MineExplode() {
    if (!IsActiveAndEnabled()) return;
    GameController& battle = *GameController::Instance();
    const Vec2 toShip = battle.ShipTransform()->WorldPosition() - GetNode()->WorldPosition();
    ShowExplosion();
    InGameSound::Instance()->BossPartExplode();
    if (spikedMine) ThrowSpikes(DirectionToShip(GetNode()->WorldPosition()));
    if (battle.playerShip && toShip.Length() <= explodeAoe) battle.playerShip->ShipGetHit();
    battle.RemoveEnemy(this, false, true);
}

void CreepMine::ThrowSpikes(Vec2 direction) {
    for (int index = 0; index < spikeCount; ++index) {
        Bullet* spike = FireBullet(bulletName, GetNode()->WorldPosition(),
                                   direction.Rotated(360.0f * index / spikeCount), bulletSpeed);
        spike->Floating(isFloating, floatSpeed);
        GameController::Instance()->UnlistEnemyBullet(spike);
    }
}

COMPONENT(CreepMine)
COMPONENT(MineRadar)
COMPONENT(MineCollide)
