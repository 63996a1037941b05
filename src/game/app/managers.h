#pragma once

#include <cstdint>

// Creates the managers that outlive scenes: GameData (tables, level design and save), UIPlayerInfor and CheckLiveTime.
// Does nothing if they already exist.
void CreateManagers();

// Seeds every global random number generator, which makes a run repeatable.
void SeedRandomGenerators(uint64_t seed);
