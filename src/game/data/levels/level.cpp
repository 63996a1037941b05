/*
 * Maps levels, waves and drop items to the short keys of the level-design files, through one
 * visitor that both reads and writes. The two directions differ only for a wave's minions and
 * power-up drops: reading fills the members directly, while writing leaves out what carries no
 * information.
 */
#include "game/data/levels/level.h"

#include "game/data/levels/design_keys.h"

namespace {

// Skips the minions of empty slots, and blank names.
std::map<int, std::vector<std::string>> MinionsToWrite(const LevelWave& wave) {
    std::map<int, std::vector<std::string>> minions = wave.enemyMinions;
    for (auto& [placeholder, names] : minions) {
        // Clearing the list instead of erasing the entry keeps the loop's iterator valid; emptied
        // entries go afterwards. With 0 bound to "Empty", the minions {0: [Worker1], 4: ["",
        // Worker2]} become {4: [Worker2]}.
        auto bound = wave.enemyBinds.find(placeholder);
        if (bound != wave.enemyBinds.end() && bound->second == "Empty") names.clear();
        std::erase(names, "");
    }
    std::erase_if(minions, [](const auto& entry) { return entry.second.empty(); });
    return minions;
}

}   // namespace

void LevelWave::VisitKeys(DesignKeys& key) {
    key("fn", formationName);
    key("wn", waveName);
    key("wb", waveBehaviors);
    key("bs", behaviorScript);
    key("sw", swap);
    key("ee", evolveEnemy);
    key("dp", dropPowerUp);
    key("pun", powerUpName);
    key("esi", enemySetIndex);
    key.Flag("tl", timeLimiting);
    key("add", additional, "{}");
    key("b", enemyBinds);
    if (key.IsReading()) {
        key("m", enemyMinions);
        key("pa", powerupDropAts);
    } else {
        // The filtered copy leaves the wave in memory unchanged, including the minions of its
        // empty slots.
        auto minions = MinionsToWrite(*this);
        if (!minions.empty()) key("m", minions);
        if (!powerupDropAts.empty()) key("pa", powerupDropAts);
    }
    key("wt", waveType);
}

void LevelDropItem::VisitKeys(DesignKeys& key) {
    key("id", itemId);
    key("n", itemName);
    key("dr", dropRate);
    key("m", maxItemPerLevel);
    key.Flag("uc", useCustom);
}

void Level::VisitKeys(DesignKeys& key) {
    key("ln", levelNumber);
    key("lw", levelWaves);
    key("di", levelDropItems);
    key("hc", hoarderCount);
    key("har", hoarderAppearRatePerWave);
    key("lg", levelGold);
    key("lr", levelReward);
    key("drm", dropRateMod);
}
