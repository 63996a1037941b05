#include "game/battle/enemies/dummy_target.h"

#include "game/battle/projectiles/bullet.h"
#include "platform/collision/contacts.h"

void DummyTarget::OnContactBegin(const Contact& contact) {
    if (contact.OtherHasTag("Bullet")) contact.other->Get<Bullet>()->HitEnemy(nullptr);
}

COMPONENT(DummyTarget)
