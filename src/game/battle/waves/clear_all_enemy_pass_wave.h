#pragma once

#include "platform/scene/component.h"

// For developers: placed in a battle's scene, it kills every enemy once a second, so that waves pass by themselves.
class ClearAllEnemyPassWave : public Component {
public:
    void ClearAllEnemyBoss();

    void Started() override { CallRepeatedly("ClearAllEnemyBoss", 1, 1); }

private:
    bool clearAllEnemy = true;
    CALLED(ClearAllEnemyBoss)
    AUTHORED(Component, clearAllEnemy)
};
