#pragma once

#include "platform/scene/component.h"

// For developers: add it to a battle scene to kill every enemy once a second.
class ClearAllEnemyPassWave : public Component {
public:
    void ClearAllEnemyBoss();

    void Start() override { CallRepeatedly("ClearAllEnemyBoss", 1, 1); }

private:
    bool clearAllEnemy = true;
    METHODS(ClearAllEnemyBoss)
    PROPERTIES(Component, clearAllEnemy)
};
