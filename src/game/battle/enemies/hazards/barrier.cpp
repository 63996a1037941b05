#include "game/battle/enemies/hazards/barrier.h"

#include "game/battle/pooling.h"
#include "game/battle/projectiles/area_damage.h"
#include "game/battle/projectiles/bullet.h"
#include "game/core/in_game_sound.h"
#include "platform/collision/contacts.h"

void Barrier::Setup(float strength, const ObstacleNode& node) {
    layout = node;
    SetMiniProp(strength);
    enemyName = node.obstacleName;
    enemyType = EnemyType::Obstacle;
    atEndPoint = true;   // the formation must not wait for it
    GetNode()->SetLocalPosition(node.localPosition);
    GetNode()->SetLocalRotation(node.isRotate ? -node.startAngle : 0);
    if (node.isRotate) AddArms();
    moveRange = node.offset;
    isMoving = node.isMoving && node.moveDelay <= 0;
    if (node.isMoving && !isMoving) CallLater([this] { isMoving = true; }, node.moveDelay);
}

// The arms return to the pool with the barrier. They are turned by the start angle, and so is the barrier itself.
void Barrier::AddArms() {
    for (int arm = 0; arm < layout.armCount; ++arm) {
        const Vec2 tip = Vec2{0, layout.armLength}.Rotated(-layout.startAngle - 360.0f * arm / layout.armCount);
        BarrierLaser::Spawn(arms)->Stretch({}, tip);
        Node* end = Pooling::Instance().SpawnObject("ArmEnd", "Obstacles/");
        end->SetParent(arms);
        end->SetLocalPosition(tip);
    }
}

void Barrier::Update() {
    const float spin = layout.isRotate ? layout.rotateSpeed * layout.rotateDirection : 0;
    GetNode()->SetLocalRotation(GetNode()->LocalRotation() + spin * Time::Delta());
    if (isMoving) Slide();
}

// Only a slide along an axis has an end.
void Barrier::Slide() {
    const Vec2 step = layout.moveDirection * layout.moveSpeed * Time::Delta();
    GetNode()->SetLocalPosition(GetNode()->LocalPosition() + step);
    if (step.x == 0 || step.y == 0) moveRange -= step.Length();
    if (moveRange > 0) return;
    isMoving = layout.looping;
    moveRange = layout.offset;
    layout.moveDirection = -layout.moveDirection;
}

void Barrier::Die(bool killed) {
    for (Node* laser : std::exchange(pairLasers, {})) Pooling::Instance().ReturnObject(laser);
    BaseEnemy::Die(false);
    if (killed) InGameSound::Instance()->EnemyDie();
}

BarrierLaser* BarrierLaser::Spawn(Node* parent) {
    Node* node = Pooling::Instance().SpawnObject("BarrierLazer", "Obstacles/");
    node->SetParent(parent);
    auto* laser = node->Get<BarrierLaser>();
    laser->barrier1 = laser->barrier2 = nullptr;
    return laser;
}

void BarrierLaser::Join(Barrier* first, Barrier* second) {
    barrier1 = first;
    barrier2 = second;
    first->Hold(GetNode());
    second->Hold(GetNode());
    LateUpdate();
}

void BarrierLaser::LateUpdate() {
    if (barrier1 && barrier2) Stretch(barrier1->GetNode()->LocalPosition(), barrier2->GetNode()->LocalPosition());
}

void BarrierLaser::Stretch(Vec2 from, Vec2 to) {
    const float length = Distance(from, to);
    GetNode()->SetLocalPosition(Lerp(from, to, 0.5f));
    GetNode()->SetLocalRotation((from - to).Angle());
    lineRenderer->SetEnds({-length / 2, 0}, {length / 2, 0});
    boxCollider2D->size.x = length;
}

void BarrierLaser::OnContactBegin(const Contact& contact) {
    if (HitShip(*contact.other) || !contact.OtherHasTag("Bullet")) return;
    if (auto* bullet = contact.other->Get<Bullet>()) bullet->HitEnemy(this);
}

COMPONENT(Barrier)
COMPONENT(BarrierLaser)
