#include "game/battle/effects/play_effect.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/trajectory.h"
#include "game/bosses/framework/boss_bullet.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"

// A blade that bounces off the edges of the screen a few times and then bursts.
class BouncingSaw : public BossBullet {
public:
    void Setup(Vec2 direction, float speed, float damage) override;
    void HitEnemy(BaseEnemy*) override;

    void FixedUpdate() override;

private:
    void BounceAt(Vec2 position);

    int bounceCount = 3;
    float rotateSpeed = 720;   // degrees/s
    float sawRadius = 0.4f;    // units
    float minBounceRad = 30;   // degrees
    float speed = 0;           // units/s; `direction` is a unit vector
    int bCount = 0;            // bounces left
    PROPERTIES(BossBullet, bounceCount, rotateSpeed, sawRadius, minBounceRad)
};

void BouncingSaw::Setup(Vec2 direction, float speed, float damage) {
    this->direction = direction;
    this->speed = speed;
    this->damage = damage;
    bCount = bounceCount;
}

void BouncingSaw::FixedUpdate() {
    Node* saw = GetNode();
    saw->SetLocalRotation(saw->LocalRotation() + rotateSpeed * Time::step);
    saw->SetWorldPosition(saw->WorldPosition() + direction * speed * Time::step);
    BounceAt(saw->WorldPosition());
}

// The saw isn't moved back inside the edge: if it is still beyond it at the next step, it spends another bounce.
void BouncingSaw::BounceAt(Vec2 position) {
    Vec2 impact = position;
    const bool atSide = std::abs(position.x) > Static::MaxX() - sawRadius;
    const bool atTopOrBottom = std::abs(position.y) > Static::MaxY() - sawRadius;
    if (!atSide && !atTopOrBottom) return;
    if (atSide) {
        direction = Bounce(direction, Wall::Side, minBounceRad);
        impact.x = std::copysign(Static::MaxX(), position.x);
    }
    if (atTopOrBottom) {
        direction = Bounce(direction, Wall::TopOrBottom, minBounceRad);
        impact.y = std::copysign(Static::MaxY(), position.y);
    }
    if (--bCount < 0) return HitEnemy(nullptr);
    PlayEffect(bullletExplodeName, impact);
    InGameSound::Instance()->BossAsteroidThrough();
}

void BouncingSaw::HitEnemy(BaseEnemy*) {
    ShowExplosion(1);
    GameController::Instance()->RemoveEnemyBullet(this);
}

COMPONENT(BouncingSaw)
