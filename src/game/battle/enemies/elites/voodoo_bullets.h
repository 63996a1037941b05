#pragma once

#include "game/battle/effects/warning_line.h"
#include "game/battle/projectiles/bullet.h"

// An orb that spins outwards, stops, and then darts at the ship along a warning line.
class VoodooBullet2 : public Bullet {
public:
    // `heading` also scales the outward speed. `delay` lengthens the stop, in seconds.
    void Attack1(Vec2 heading, float delay) { StartCoroutine(Fly(heading, delay)); }

    void HitEnemy(BaseEnemy*) override {}   // flies on
    void OnBecameInvisible() override;

private:
    Coroutine Fly(Vec2 heading, float delay);

    WarningLine* pathWarning = nullptr;
    bool isLockedOn = false;   // before that it may rest off screen
    PROPERTIES(Bullet, pathWarning)
};

// Flies to a point and leaves a slowing zone there.
class VoodooBullet : public Component {
public:
    std::function<void(bool)> ActShipCollision;   // passed on to the zone

    void Shoot(Vec2 from, Vec2 target, float speed, float timeSlowZone);

private:
    PROPERTIES(Component)
};

// Places a slowing zone for `seconds` of real time.
Node* CreateSlowZone(Vec2 position, float seconds, std::function<void(bool)> onShipContact);
