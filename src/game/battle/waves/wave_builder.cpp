/*
 * Fills a wave from a formation and then adjusts its enemies. FillSlots comes first, as the other
 * steps work on the enemies it adds. Evolution and the Hoarder replace whole enemy records, so
 * ScaleHealth has to follow them, or the replacements would keep their unscaled health. The enemy
 * and slot lists stay parallel throughout.
 */
#include "game/battle/waves/wave_builder.h"

#include "game/data/game_data.h"
#include "platform/base/random.h"

namespace {

constexpr int maxEvolutions = 8;   // per enemy in the wave; bounds the loop if the evolution table has a cycle

// Fallbacks for an enemy that is missing from the table.
constexpr const char* substitutes[] = {"ToxicZoneGravoxElite", "Voodoo", "Umpire", "Tanker", "ShieldBearer", "Shell"};

// An unknown name gives a random substitute, or the table's first entry if that is missing as
// well. The table must therefore not be empty.
const Enemy& FindEnemy(const std::string& name) {
    const auto& all = GameData::Instance()->enemies;
    if (const Enemy* found = all.Find(name)) return *found;
    LogError("unknown enemy " + name);
    const Enemy* substitute = all.Find(Random::gameplay.Pick(substitutes));
    return substitute ? *substitute : all.begin()->second;
}

// The slot mirrored across its row, to keep the formation symmetric.
std::string MirrorOf(const std::string& slotId, int columnCount) {
    // With 5 columns "2.0" becomes "2.4", while the middle slot "2.2" is its own mirror. An id
    // without a dot gives an empty string.
    size_t dot = slotId.find('.');
    if (dot == std::string::npos) return {};
    int column = std::atoi(slotId.c_str() + dot + 1);
    return slotId.substr(0, dot + 1) + std::to_string(columnCount - 1 - column);
}

int GetEnemyPoint(const std::vector<Enemy>& enemies) {
    int points = 0;
    for (const Enemy& enemy : enemies) points += enemy.difficultPoint;
    return points;
}

}   // namespace

void FillSlots(GameWave& wave, const Formation& formation, const std::map<int, std::string>& enemyBinds,
               float speedFactor) {
    for (const EnemySlot& slot : formation.enemyList) {
        auto bound = enemyBinds.find(slot.placeHolder);
        if (bound == enemyBinds.end()) {
            LogError("enemyBinds=" + std::to_string(slot.placeHolder));
            continue;
        }
        if (bound->second == "Empty") continue;
        wave.enemySlots.push_back(slot);
        // Scales the wave's copy; the formation keeps its own speed for other waves.
        wave.enemySlots.back().moveSpeed *= speedFactor;
        wave.enemies.push_back(FindEnemy(bound->second));
    }
}

void SetEnemyByWaveDiffcult(GameWave& wave, const Formation& formation) {
    const std::vector<EnemySlot>& slots = wave.enemySlots;
    std::vector<Enemy>& enemies = wave.enemies;
    // Ten enemies of 10 points and a mobType of 1.3 give a target of 130. With a mobType of 1 or
    // less the target is already met and nothing evolves.
    float target = wave.waveDifficult.mobType * static_cast<float>(GetEnemyPoint(enemies));
    const auto& all = GameData::Instance()->enemies;
    size_t failures = 0, left = enemies.size() * maxEvolutions;
    while (left-- > 0 && static_cast<float>(GetEnemyPoint(enemies)) < target) {
        size_t index = static_cast<size_t>(Random::gameplay.Int(0, static_cast<int>(enemies.size())));
        const Enemy* stronger = enemies[index].EvolveAble() ? all.Find(enemies[index].evolveTo) : nullptr;
        if (!stronger) {
            // Counts every pick that can't evolve, not just consecutive ones, and gives up after
            // as many as there are enemies.
            if (++failures == enemies.size()) return;
            continue;
        }
        enemies[index] = *stronger;
        std::string mirror = MirrorOf(slots[index].slotId, formation.columnCount);
        auto found = std::ranges::find(slots, mirror, &EnemySlot::slotId);
        // The mirror gets the same record whatever it was before, so one step can overshoot the
        // target.
        if (found != slots.end()) enemies[static_cast<size_t>(found - slots.begin())] = *stronger;
    }
}

bool ReplaceCreepWithHoarder(GameWave& wave, float hoarderGold) {
    std::vector<Enemy>& enemies = wave.enemies;
    std::vector<size_t> creeps;
    for (size_t index = 0; index < enemies.size(); ++index) {
        if (enemies[index].enemyType == EnemyType::Creep) creeps.push_back(index);
    }
    const Enemy* hoarder = GameData::Instance()->enemies.Find("Hoarder");
    // Also fails if the table has no Hoarder; the wave is then left unchanged.
    if (creeps.empty() || !hoarder) return false;
    enemies[Random::gameplay.Pick(creeps)] = *hoarder;
    wave.hoarderGold = hoarderGold;
    return true;
}

void ScaleHealth(GameWave& wave) {
    // Multiplies in place, so run it once per wave: at a mobHP of 1.5, 100 becomes 150, and a
    // second run would make it 225.
    for (Enemy& enemy : wave.enemies) enemy.baseHP *= std::max(wave.waveDifficult.mobHP, 1.0f);
}
