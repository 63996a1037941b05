#pragma once

#include "game/battle/modes/game_controller.h"

// A battle that plays no level. Arena, Battlefield and BattleTest put their own actors into it.
class EmptyBattle : public GameController {
public:
    void Start() override {}
    bool isHardMode() const override { return isHard; }

    bool isHard = false;
    PROPERTIES(GameController)
};

// One that also counts the ship's callbacks instead of acting on them.
class QuietBattle : public EmptyBattle {
public:
    bool IsLastWave() const override { return isLastWave; }
    void StartLevel() override { ++levelsStarted; }
    void LevelWin() override { ++levelsWon; }
    void OnShipDown() override { ++shipsLost; }

    bool isLastWave = false;
    int levelsStarted = 0, levelsWon = 0, shipsLost = 0;
    PROPERTIES(EmptyBattle)
};
