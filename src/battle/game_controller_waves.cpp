#include "battle/game_controller.h"

void GameController::StartLevel() {}
void GameController::StartWave() {}
void GameController::StartWaveTimer() {}
void GameController::InWave() {}
Routine GameController::WaveTimer() { co_return; }
Routine GameController::WaveEnd() { co_return; }
int GameController::StopWaveTiming() { return 1; }
