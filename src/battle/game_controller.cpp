#include "battle/game_controller.h"

#include "player/ship_controller.h"

void GameController::Created() {
    instance = this;
    playerShip = Stage::Find<ShipController>();
    if (playerShip) shipTransform = playerShip->GetNode();
}

void GameController::Started() { InitNormalMode(); }
void GameController::InitNormalMode() { RegisterEvent(); }
void GameController::RegisterEvent() {}
void GameController::LoadObjectToPool() {}
void GameController::Disabled() {}
void GameController::LoadLevel(int levelNumber) { currentLevelNumber = levelNumber; }
bool GameController::IsLastWave() const { return true; }
bool GameController::isGameEnd() const { return IsLastWave() && enemies.empty(); }
void GameController::ResetScene() {}
void GameController::RestartGame() {}
void GameController::Lvl1Finished() {}
void GameController::PassLvl1() {}

const GameWave& GameController::CurrentGameWave() const {
    static const GameWave none;
    if (waveLists.empty()) return none;
    return waveLists[std::min<size_t>(currentWaveIndex, waveLists.size() - 1)];
}

COMPONENT(GameController)
