#pragma once

#include "game/battle/modes/generated_waves_controller.h"

// Endless mode: generated waves of rising difficulty, with a boss or miniboss in every fifth, until the ship is lost or
// the player leaves.
class EndlessController : public GeneratedWavesController {
private:
    void ReportStart() override;
    void StartChosenLevel() override;
    WaveGenerator::Choice ChooseWave(BehaviorScript lastScript, Random& generatorRandom) const override;
    bool HasFights() const override { return true; }
    Coroutine GoToNextWave() override;
    void OnShipDown() override;
    void OnBattleLost(bool) override { ShowGameOver(); }
    void OnBattleLeft() override;
    void ShowGameOver();

    Node* switchBG = nullptr;   // the effect that covers a change of background
    PROPERTIES(GeneratedWavesController, switchBG)
};
