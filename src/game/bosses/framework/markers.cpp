#include "game/bosses/framework/gun.h"
#include "platform/base/log.h"

// Mark a node in a boss's prefab.
class BossShootPoint : public Component {
    PROPERTIES(Component)
};
class BossMinion : public Component {
    PROPERTIES(Component)
};
COMPONENT(BossShootPoint)   // dormant
COMPONENT(BossMinion)       // dormant

// A placeholder for a gun whose pattern hasn't been written yet.
class TestShotPattern : public Gun {
public:
    void Fire() override { LogError(GetNode()->name + ": TestShotPattern::Fire is not implemented"); }
    PROPERTIES(Gun)
};
COMPONENT(TestShotPattern)   // dormant
