#pragma once

#include "game/battle/waves/game_wave.h"

struct Formation;

// The steps that turn a formation into a wave's enemies, shared by the campaign and the generated modes.

// Adds a slot and an enemy for each placeholder that is bound to a name. "Empty" leaves its slots free.
void FillSlots(GameWave& wave, const Formation& formation, const std::map<int, std::string>& enemyBinds,
               float speedFactor = 1);

// Evolves random enemies, each together with its mirror, until the wave reaches its target difficulty points.
void SetEnemyByWaveDiffcult(GameWave& wave, const Formation& formation);

// Turns one random creep into a Hoarder. Returns false if the wave has no creep.
bool ReplaceCreepWithHoarder(GameWave& wave, float hoarderGold);

// Multiplies every enemy's health by the wave's mobHP, but never lowers it.
void ScaleHealth(GameWave& wave);
