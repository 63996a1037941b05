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

int HighestPlayableLevel(bool isHard) {
    if (isHard && FindResource("Scenes/SceneHardMode.json").empty()) return 0;
    const GameData& data = *GameData::Instance();
    int reached = isHard ? data.dataKeeper()->GetMaxHardLevel() : data.dataKeeper()->GetMaxLevel();
    for (int number = 1; number <= reached; ++number) {
        const Level* level = (isHard ? data.hardLevels : data.levels).Find(number);
        if (!level || !HasAllPrefabs(*level)) return number - 1;
    }
    return reached;
}
