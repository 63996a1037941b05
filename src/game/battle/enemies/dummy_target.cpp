#include "game/battle/enemies/dummy_target.h"

#include "game/battle/projectiles/bullet.h"
#include "platform/collision/contacts.h"

void DummyTarget::Created() {
    BaseEnemy::Created();
    instance = this;
}

void DummyTarget::ContactBegan(const Contact& contact) {
    if (contact.With("Bullet")) contact.other->Get<Bullet>()->HitEnemy(nullptr);
}

COMPONENT(DummyTarget)
