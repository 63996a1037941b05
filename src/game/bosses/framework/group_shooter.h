#pragma once

#include "game/bosses/framework/gun.h"

class WarningLine;

// Alternates between its guns: each Shoot fires the idle gun with the fewest shots, optionally after a warning line.
class GroupShooter : public Gun {
public:
    void Fire() override {}   // it has no bullets of its own
    void Stop() override;     // also stops its guns and their warnings
    void Shoot(bool hasWarning);
    bool isDoneShooting() const;

    void OnCreate() override;
    void OnSpawn() override;

private:
    struct HellShooter {
        Gun* shot;
        int shotCount = 0;
        WarningLine* line = nullptr;
    };
    Coroutine ShootWithWarning(Gun* shot, WarningLine* line);

    std::vector<Gun*> childsShooter;
    std::vector<HellShooter> hellShooters;
    float warningWidth = 0.35f;
    PROPERTIES(Gun, childsShooter, warningWidth)
};
