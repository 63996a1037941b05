#include "game/data/levels/playable.h"

#include "game/data/game_data.h"
#include "platform/io/resources.h"

namespace {

bool HasPrefab(const std::string& name) { return !FindResource("Prefabs/" + name + ".json").empty(); }

bool HasEnemy(const std::string& name) {
    if (name == "Empty") return true;
    const Enemy* enemy = GameData::Instance()->enemies.Find(name);
    return enemy && HasPrefab("Enemies/" + enemy->enemyName);
}

}   // namespace

bool HasAllPrefabs(const Level& level) {
    return std::all_of(level.levelWaves.begin(), level.levelWaves.end(), [](const LevelWave& wave) {
        const Formation* formation = GameData::Instance()->formations.Find(wave.formationName);
        if (!formation || (!formation->obstacleObjects.empty() && !HasPrefab("Obstacles/Obstacle"))) return false;
        return std::all_of(wave.enemyBinds.begin(), wave.enemyBinds.end(),
                           [](const auto& bind) { return HasEnemy(bind.second); });
    });
}

int HighestPlayable(int level) {
    int highest = 1;
    for (int next = 2; next <= level; ++next) {
        const Level* found = GameData::Instance()->levels.Find(next);
        if (!found || !HasAllPrefabs(*found)) break;
        highest = next;
    }
    return highest;
}
