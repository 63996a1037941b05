#pragma once

#include <cstdint>

// The managers that outlive scenes are created in three steps, so that a cloud restore can come between the first two.
// A step that has already run does nothing.
void LoadGameData();   // tables and level design
void LoadSave();       // the save model and the quests
void StartSession();   // UIPlayerInfor and the periodic checks

// All three steps, for a start without the splash screen.
void CreateManagers();

// Seeds every global random number generator, which makes a run repeatable.
void SeedRandomGenerators(uint64_t seed);
