#pragma once

#include "game/battle/projectiles/bullet.h"

class Seeking;

// The Cyclops's missile: curls inwards from its launcher until it points straight down, then homes on its target.
class VolleyMissile : public Bullet {
public:
    void Shoot(const Node& launcher, Node* target);
    void HitEnemy(BaseEnemy* enemy) override;

    // Degrees to turn from `heading` to straight down: clockwise (negative) on the left half of the screen.
    static float CurlAngle(Vec2 position, Vec2 heading);

    float seekingRotateSpeed = 30;   // degrees/s

    void OnCreate() override;
    void FixedUpdate() override {}
    void OnBecameInvisible() override;

private:
    Coroutine Launch(Vec2 heading, Ref<Node> target);
    void Remove();

    Seeking* seeking = nullptr;
    float movingSpeed = 4;     // units/s
    float rotateSpeed = 240;   // degrees/s, during the curl
    CoroutineHandle curl;
    PROPERTIES(Bullet, movingSpeed, rotateSpeed)
};
