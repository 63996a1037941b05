#pragma once

#include "game/battle/player/flare.h"
#include "game/battle/projectiles/bullet.h"

// The Cryo's turret shot. It bursts into a ring of fragments on an enemy or at the end of its range.
class CryoIce : public Bullet {
public:
    int scatterCount = 8;   // fragments

    void Setup(Vec2 direction, float speed, float damage) override;
    void HitEnemy(BaseEnemy* enemy) override;

private:
    void FixedUpdate() override;
    void Scatter();

    float moveDistance = 0;   // units of climb left
    FlareName fragment;
    PROPERTIES(Bullet, fragment)
};

// Drifts away from a burst and melts, unless an enemy or a shot touches it first.
class CryoIceFragment : public Flare {
public:
    void Launch(float damage, Vec2 direction);

private:
    void FixedUpdate() override;
    void OnContactBegin(const Contact& contact) override;
    Coroutine Disappear();

    float speed = 0;   // units/s
    PROPERTIES(Flare)
};

// A shard that flies out and slows down, turns to the nearest enemy, then accelerates in a straight line.
class CryOHomingIce : public Flare {
public:
    struct Flight {
        float damage = 0;
        Vec2 direction;
        float maxSpeed = 0;       // units/s
        float acceleration = 0;   // units/s²
    };
    void Launch(const Flight& flight);

private:
    void FixedUpdate() override { Advance(direction * speed); }
    void OnContactBegin(const Contact& contact) override;
    Coroutine Fly(Flight flight);
    Coroutine Aim();

    float speed = 0;   // units/s
    PROPERTIES(Flare)
};
