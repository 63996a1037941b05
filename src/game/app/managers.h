#pragma once

#include <cstdint>

// The managers that outlive scenes are created in three steps, so that a cloud restore can come between the last two.
// A step that has already run does nothing.
void LoadGameData();   // tables and level design
void LoadSave();       // the save model and the quests
void StartSession();   // UIPlayerInfor and the periodic checks

// All three steps, for a start without the splash screen.
void CreateManagers();

// Logs in to the online service and starts the clients that run in the background. Start-up calls it before LoadSave.
// There are no backups until SyncDataManager has run a restore check.
void StartOnline();

// Seeds every global random number generator, which makes a run repeatable.
void SeedRandomGenerators(uint64_t seed);
