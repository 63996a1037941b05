#pragma once

#include "platform/scene/component.h"

// The display of an online match; none in other battles.
class GameScene : public Component {
public:
    static GameScene* Instance() { return instance; }

    void AddScore(int) {}

private:
    static inline Ref<GameScene> instance;
    AUTHORED(Component)
};
