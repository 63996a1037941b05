#pragma once

#include "platform/scene/node.h"

#include "game/core/singleton.h"
#include "platform/graphics/sprite.h"

// HUD timers for magnet, overload and shield. Each ring empties as time runs out; the newest timer comes last. For
// display only: the ship keeps its own timers.
class ItemUI : public SceneSingleton<ItemUI> {
public:
    // Starts a timer. With `reset`, only sets the remaining time of the running one.
    void MagnetCoolDown(float time, bool reset) { Show(magnet, time, reset); }
    void OverLoadCoolDown(float time, bool reset) { Show(overLoad, time, reset); }
    void ShieldCoolDown(float time, bool reset) { Show(shield, time, reset); }
    void CancelMagnetCoolDown() { Cancel(magnet); }
    void CancelOverloadCoolDown() { Cancel(overLoad); }

    void OnCreate() override;

private:
    struct Timer {
        Node* icon = nullptr;
        Sprite* ring = nullptr;
        float remaining = 0, duration = 0;   // s
        RECORD(icon, ring)
    };
    void Show(Timer& timer, float time, bool reset);
    static void Cancel(Timer& timer);
    void Update() override;

    Timer magnet, overLoad, shield;
    PROPERTIES(SceneSingleton, magnet, overLoad, shield)
};
