#include "battle/game_controller.h"

void GameController::GameWin() { gameOver = isWon = true; }
void GameController::LevelWin() { isWinLevel = true; }
void GameController::GameLose() {}
void GameController::InitDynamicDifficulty(int) {}
void GameController::FailScorePlayerSurrender() {}
void GameController::FailScoreRevive(bool, int) {}
void GameController::FailScorePassLevel(int) {}
