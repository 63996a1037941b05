#pragma once

#include <string>

// Summary of a save, shown when the player has to choose between two.
struct SaveCompare {
    int maxCampainLevel = 0, maxCampainHardLevel = 0;
    int gold = 0, crystal = 0;
    int shipUnlockedCount = 0, totalShipUpgradeLevel = 0;
    int syncTime = 0;   // s since 1970
    std::string deviceId;
};
