#pragma once

#include "platform/ui/fading_group.h"

// A new player's first battle: once the ship has flown in, a panel shows how to steer, and the level waits for the
// first touch. Another panel asks to destroy all enemies once a formation is complete.
class Tutorial : public Component {
public:
    void OnShipInPosition() { Start(ShowPointer()); }
    void OnEnemyInFormation() { Start(ShowKillEnemyPanel()); }

    void Started() override;
    void Frame() override;

private:
    Routine ShowPointer();
    Routine HidePointer();
    Routine ShowKillEnemyPanel();
    Routine HideKillEnemyPanel();
    void HandOver();   // gives the player control

    FadingGroup* pointerCanvas = nullptr;
    FadingGroup* killAllEnemy = nullptr;
    bool showPointer = false, showKillEnemy = false;   // faded in, waiting for a touch
    AUTHORED(Component, pointerCanvas, killAllEnemy)
};
