#include "game/battle/enemies/dummy_target.h"

#include "game/battle/projectiles/bullet.h"
#include "platform/collision/contacts.h"

void DummyTarget::OnContactBegin(const Contact& contact) {
    if (auto* bullet = contact.other->Get<Bullet>()) bullet->HitEnemy(nullptr);
}

COMPONENT(DummyTarget)
