#pragma once

#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"

// The top row of the HUD: collected gold, wave number and the wave's time bar. GameController writes the seconds.
class BattleCounters : public Component {
public:
    void Start() override;
    void Update() override;

private:
    void ShowGold(int collected);
    void ShowWave();

    int shownGold = 0;
    Text *gold = nullptr, *wave = nullptr;
    Sprite *timeLeft = nullptr, *lateTimeLeft = nullptr;   // the second is shown once the wave's star is lost
    Node* mark = nullptr;                                  // marks that point on the bar
    PROPERTIES(Component, gold, wave, timeLeft, lateTimeLeft, mark)
};
