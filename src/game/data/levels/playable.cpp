/*
 * Decides how far the player can go, by checking that the content of each level reached exists. A
 * level depends on its formation and on the enemies bound in its waves, looked up in the loaded
 * game data and among the prefab files.
 */
#include "game/data/levels/playable.h"

#include "game/data/game_data.h"
#include "platform/io/resources.h"

namespace {

bool HasPrefab(const std::string& name) { return !FindResource("Prefabs/" + name + ".json").empty(); }

}   // namespace

bool HasEnemyPrefab(const std::string& name) {
    return GameData::Instance()->enemies.Has(name) && HasPrefab("Enemies/" + name);
}

bool HasAllPrefabs(const Formation& formation) {
    // The barriers share one prefab, so a single lookup covers any number of them.
    return formation.obstacleObjects.empty() || HasPrefab("Obstacles/Obstacle");
}

bool HasAllPrefabs(const Level& level) {
    return std::all_of(level.levelWaves.begin(), level.levelWaves.end(), [](const LevelWave& wave) {
        const Formation* formation = GameData::Instance()->formations.Find(wave.formationName);
        // A wave that names an unknown formation makes the whole level unplayable.
        if (!formation || !HasAllPrefabs(*formation)) return false;
        return std::all_of(wave.enemyBinds.begin(), wave.enemyBinds.end(),
                           [](const auto& bind) { return bind.second == "Empty" || HasEnemyPrefab(bind.second); });
    });
}

int HighestPlayableLevel(bool isHard) {
    const GameData& data = *GameData::Instance();
    int reached = isHard ? data.dataKeeper()->GetMaxHardLevel() : data.dataKeeper()->GetMaxLevel();
    for (int number = 1; number <= reached; ++number) {
        const Level* level = (isHard ? data.hardLevels : data.levels).Find(number);
        // The first gap ends the search: with level 12 reached and level 8 incomplete, the result
        // is 7. If level 1 fails, it is 0 and no level can be played.
        if (!level || !HasAllPrefabs(*level)) return number - 1;
    }
    return reached;
}
