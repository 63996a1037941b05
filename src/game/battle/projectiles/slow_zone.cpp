/*
 * Passes the ship's contacts on to ActShipCollision, which OnSpawn clears, so the owner has to set
 * it after each spawn.
 */
#include "game/battle/projectiles/slow_zone.h"

#include "platform/collision/contacts.h"

void SlowZone::OnContactBegin(const Contact& contact) {
    if (contact.OtherHasTag("Ship")) Report(true);
}

void SlowZone::OnContactEnd(const Contact& contact) {
    if (contact.OtherHasTag("Ship")) Report(false);
}

// The owner may get false without an earlier true, since this doesn't check whether the ship was
// inside.
void SlowZone::OnDisable() {
    Bullet::OnDisable();
    Report(false);
}

void SlowZone::Report(bool isShipInside) const {
    if (ActShipCollision) ActShipCollision(isShipInside);
}

COMPONENT(SlowZone)
