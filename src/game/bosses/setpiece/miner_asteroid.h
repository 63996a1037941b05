#pragma once

#include "game/battle/enemies/hazards/meteor_turret.h"

// A rock that the Miner sends past itself. At the rebuild line it stops, is welded, and flies on as a turret.
class MinerAsteroid : public MeteorTurret {
public:
    struct Course {
        Vec2 dirMove;        // units/s, straight up or down
        float rebuildLine;   // world y
        bool isHard = false;
        bool lockShot = false;   // the turret aims instead of spinning
    };
    // Puts it in motion as a plain rock.
    void SetUpData(Course course);
    void SetProp(float meteorHealth, float bulletSpeed);
    // Removes it with an explosion, but not as a kill.
    void DestroyEnemy();
    void TakeDamage(float damage) override;

    void Update() override;
    void OnBecameVisible() override { BaseEnemy::OnBecameVisible(); }

    bool isImmortal = false;   // ignores damage and the rail shot

private:
    Coroutine ReBuild();
    void CustomAsteroid(bool isTurret);

    Course course{};
    float rockSpin = 0;   // degrees/s

    Vec2 rotateRange;   // minimum and maximum spin of the rock, degrees/s
    Node* stone = nullptr;
    Node* objAsteroid = nullptr;                                   // the plain rock
    std::vector<Node*> objAsteroidTurret, objAsteroidTurretHard;   // hard mode shows the first list
    Node* weldSpark = nullptr;
    EffectName nameExplodeEffectTurret = "MeteorTurretExplode";
    PROPERTIES(MeteorTurret, rotateRange, stone, objAsteroid, objAsteroidTurret, objAsteroidTurretHard, weldSpark,
               nameExplodeEffectTurret)
};
