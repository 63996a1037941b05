#pragma once

#include "platform/scene/component.h"

// The HUD of an online match. Instance() is null in other battles.
class GameScene : public Component {
public:
    static GameScene* Instance() { return instance; }

    void AddScore(int) {}
    void Online_UpdatePlayerLive(int /*lives*/) {}
    void ActiveWinPanel(bool /*win*/, bool /*realEnd*/) {}

    int life = 0;   // the player's lives

private:
    static inline Ref<GameScene> instance;
    PROPERTIES(Component)
};
