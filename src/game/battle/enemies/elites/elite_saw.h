#pragma once

#include "game/battle/enemies/elites/gunner_elite.h"
#include "game/battle/projectiles/bullet.h"

class EliteSawBullet;

// Starts no attack of its own. Any blades that it is given die with it.
class EliteSaw : public GunnerElite {
public:
    void AddSawBullet(EliteSawBullet* blade);
    void Die(bool killed) override;

private:
    std::vector<Ref<EliteSawBullet>> listBullet;
    PROPERTIES(GunnerElite)
};

// A spinning blade that flies straight.
class EliteSawBullet : public Bullet {
public:
    void InitSaw(EliteSaw& owner) { owner.AddSawBullet(this); }

    void FixedUpdate() override;
    void OnBecameInvisible() override { GetNode()->SetActive(false); }   // the pool reclaims it

private:
    float rotateSpeed = 720;   // degrees/s
    PROPERTIES(Bullet, rotateSpeed)
};
