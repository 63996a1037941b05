#include "game/bosses/framework/fight_behavior.h"

#include "game/battle/effects/burst.h"
#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/pooling.h"
#include "game/bosses/framework/barrage.h"
#include "game/bosses/framework/boss_movement.h"
#include "game/bosses/framework/gun.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "platform/animation/animator.h"
#include "platform/graphics/particles.h"

void FightBehavior::OnCreate() {
    animator = GetNode()->GetInChildren<Animator>();
    baseEnemy = GetNode()->Get<BaseEnemy>();
    bossMovement = GetNode()->Get<BossMovement>();
    guns = GetNode()->GetAllInChildren<Gun>();
}

Tween FightBehavior::MoveObject(Node* object, std::vector<Vec2> path, float duration, PathOptions pathOptions,
                                TweenOptions options) {
    if (pathOptions.local) object->SetLocalPosition(path.front());
    else object->SetWorldPosition(path.front());
    return movingObjects[object] = TweenPath(object, std::move(path), duration, pathOptions, std::move(options));
}

Tween FightBehavior::MoveObjectLocal(Node* object, std::vector<Vec2> path, float duration, PathOptions pathOptions,
                                     TweenOptions options) {
    pathOptions.local = true;
    return MoveObject(object, std::move(path), duration, pathOptions, std::move(options));
}

bool FightBehavior::IsObjectMoving(const Node* object) const {
    auto found = movingObjects.find(object);
    return found != movingObjects.end() && found->second.IsRunning();
}

Tween FightBehavior::RotateToHour(Node* object, int hour, float duration, TweenOptions options) {
    return rotatingObjects[object] =
               TweenLocalRotation(object, 180 - 30.0f * static_cast<float>(hour), duration, std::move(options));
}

Tween FightBehavior::Rotate(Node* object, float clockwise, float duration, TweenOptions options) {
    return rotatingObjects[object] =
               TweenLocalRotation(object, object->LocalRotation() - clockwise, duration, std::move(options));
}

Tween FightBehavior::RotateToCoordinate(Node* object, Vec2 direction, float offset, float duration,
                                        TweenOptions options) {
    float angle = direction == Vec2{} ? 0 : WrapAngle((-object->Up()).Angle() - direction.Angle());
    return Rotate(object, angle + offset, duration, std::move(options));
}

bool FightBehavior::IsObjectRotating(const Node* object) const {
    auto found = rotatingObjects.find(object);
    return found != rotatingObjects.end() && found->second.IsRunning();
}

std::vector<Vec2> FightBehavior::PathFromOriginalPath(const std::string& pathName, const Node* object) {
    const PathData* path = GameData::Instance()->paths.Find(pathName);
    return path ? path->StartingAt(object->WorldPosition()) : std::vector{object->WorldPosition()};
}

Vec2 FightBehavior::GetObjCoordinate(const Node* object) {
    return object->WorldPosition() * Vec2{100 / Static::MaxX(), 100 / Static::MaxY()};
}

Coroutine FightBehavior::Shoot(Gun* gun) {
    gun->Fire();
    co_await Until{[gun] { return !gun->isShooting; }};
}

bool FightBehavior::GunIsShooting(const Gun* gun) { return gun->isShooting; }

void FightBehavior::EndFight() {
    for (Gun* gun : guns) gun->Stop();
    dead = true;
    GameController& battle = *GameController::Instance();
    battle.waveTiming = false;
    if (!battle.IsLastWave() || !battle.playerShip) return;
    battle.playerShip->ShipStopShooting();
    battle.playerShip->invulnerable = true;
    battle.playerShip->DisableAllHitBox();
}

float FightBehavior::ShowEffect(const std::string& name, Vec2 position) {
    Pooling& pool = Pooling::Instance();
    Node* effect = pool.SpawnObject(name, position, true, "Effects/");
    if (!effect) return 0;
    float seconds = 0;
    for (Burst* burst : effect->GetAllInChildren<Burst>()) seconds = std::max(seconds, burst->Length());
    for (Particles* particles : effect->GetAllInChildren<Particles>())
        seconds = std::max(seconds, particles->duration + particles->life.y);
    for (Barrage* barrage : effect->GetAllInChildren<Barrage>()) seconds = std::max(seconds, barrage->duration);
    pool.ReturnObject(effect, seconds);
    return seconds;
}
