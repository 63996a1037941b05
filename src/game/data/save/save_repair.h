#pragma once

#include "game/data/save/save_records.h"

// Stored and downloaded records are outside input. These functions bring every value into the range that the rest of
// the game relies on, and keep as much of the player's progress as they can.

constexpr int maxCount = 1'000'000;   // of anything that is summed over a list or multiplied
// Times are the largest legitimate numbers; this leaves more than a year of headroom below INT32_MAX.
constexpr int64_t maxNumber = 2'100'000'000;

// Drops nulls, so that those fields keep their defaults, and limits numbers so that adding to them cannot overflow.
Json SanitizeSavedJson(const Json& value);

void Repair(PlayerData& data);
void Repair(PlayerShip& owned);
void Repair(PlayerProgress& progress);
void Repair(PlayerInapp& inapp);
void Repair(TrackingData& tracking);
void Repair(PilotTraining& training);
void Repair(DynamicDifficulty& difficulty);

// This preference is set when the save, or a record of it, had to be begun anew. The cloud save clears it once the
// player has been offered the backup.
constexpr const char* saveLostKey = "savelost";

// For a save that is larger than any, since somebody has filled it up: drops the lists and texts that a career can do
// without, and unknown rows of the others.
void KeepEssentials(PlayerData& data);
void KeepEssentials(PlayerProgress& progress);
void KeepEssentials(PlayerInapp& inapp);
void KeepEssentials(TrackingData& tracking);
