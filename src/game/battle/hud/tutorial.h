#pragma once

#include "platform/ui/fading_group.h"

// A new player's first battle: once the ship has flown in, a panel shows how to steer, and the level waits for the
// first touch. Another panel, which asks to destroy all enemies, waits for an event that nobody posts.
class Tutorial : public Component {
public:
    void OnShipInPosition() { StartCoroutine(ShowPointer()); }
    void OnEnemyInFormation() { StartCoroutine(ShowKillEnemyPanel()); }

    void Start() override;
    void Update() override;

private:
    Coroutine ShowPointer();
    Coroutine HidePointer();
    Coroutine ShowKillEnemyPanel();
    Coroutine HideKillEnemyPanel();
    void GiveControl();   // gives the player control

    FadingGroup* pointerCanvas = nullptr;
    FadingGroup* killAllEnemy = nullptr;
    bool showPointer = false, showKillEnemy = false;   // faded in, waiting for a touch
    PROPERTIES(Component, pointerCanvas, killAllEnemy)
};
