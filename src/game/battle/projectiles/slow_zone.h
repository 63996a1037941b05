#pragma once

#include "game/battle/projectiles/bullet.h"

// An area that tells its owner when the ship enters and leaves it.
class SlowZone : public Bullet {
public:
    // Called with true when the ship enters, and with false when it leaves or the zone disappears.
    std::function<void(bool)> ActShipCollision;

    void OnSpawn() override { ActShipCollision = nullptr; }
    void OnContactBegin(const Contact& contact) override;
    void OnContactEnd(const Contact& contact) override;
    void OnBecameInvisible() override { GetNode()->SetActive(false); }
    void OnDisable() override;

private:
    void Report(bool isShipInside) const;
    PROPERTIES(Bullet)
};
