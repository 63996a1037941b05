/*
 * Lets one wave in at a time: StartWave raises a flag and keeps the wave, and a further call is
 * dropped together with its wave until OnWaveEnd or Reset lowers that flag.
 */
#include "level/wave_controller.h"

#include "enemies/base_enemy.h"

COMPONENT(WaveController)

void WaveController::Created() { instance = this; }

void WaveController::StartWave(GameWave wave) {
    if (std::exchange(waveStarted, true)) return;
    this->wave = std::move(wave);
}

void WaveController::OnWaveEnd() { waveStarted = difficultIncreasing = swinging = swapping = false; }
void WaveController::DifficultIncrease() {}
void WaveController::SpawnEnemy(BaseEnemy*, const EnemySlot&) {}
void WaveController::EnemyReachEndPoint(BaseEnemy*) {}
void WaveController::EnemyDie(BaseEnemy*, bool) {}
void WaveController::CheckLoopEnemy() {}
void WaveController::FormationPhaseTwo() {}
void WaveController::StartSwing(bool) {}
void WaveController::StartSwap(bool) {}
void WaveController::CancelSwap() {}
