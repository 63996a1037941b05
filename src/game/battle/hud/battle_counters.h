#pragma once

#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"

// The row at the top of a battle: the gold collected, which wave it is, and how much of its time is left. The seconds
// themselves are written by the controller.
class BattleCounters : public Component {
public:
    void Started() override;
    void Frame() override;

private:
    void ShowGold(int collected);
    void ShowWave();

    int shownGold = 0;
    Text *gold = nullptr, *wave = nullptr;
    Sprite *timeLeft = nullptr, *lateTimeLeft = nullptr;   // the second one when the wave's star is lost
    Node* mark = nullptr;                                  // where that happens
    AUTHORED(Component, gold, wave, timeLeft, lateTimeLeft, mark)
};
