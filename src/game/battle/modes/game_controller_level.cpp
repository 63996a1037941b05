// Builds a level's waves when it loads: enemies, strength, drops and gold.

#include <set>

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/waves/wave_builder.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/data/static.h"

namespace {

constexpr float hoarderFraction = 0.15f;   // of a level's coins, per hoarder
// With a boss, a level of 10 waves is split into 12 shares: one for each of the first nine waves
// and three for the last.
constexpr int bossShares = 3;              // weight of the last wave's gold in a level with a boss

// Growth per wave
constexpr float difficultyGrowth = 1.15f, healthGrowth = 1.184f;
constexpr float breatherModifier = 0.65f;   // difficulty modifier of waves 8, 18, 28 ...

// Each wave's difficulty relative to its level; oscillates between two bounds.
class DifficultyOscillator {
public:
    // The bounds lie slightly outside the range, because repeated float additions may overshoot
    // maxMod a little and would then turn one step too early.
    explicit DifficultyOscillator(const DifficultScaling& scaling)
        : value(scaling.baseMod),
          change(scaling.modChange),
          minValue(scaling.baseMod - epsilon),
          maxValue(scaling.maxMod + epsilon) {}
    float Value() const { return value; }
    // Takes the index of the wave just built and sets the value for the next one. The first wave
    // therefore has baseMod, even if it is the only one.
    void Advance(int wave, int waves) {
        value += change;
        // Steps back and turns round at a bound. From 0.8 to 1 in steps of 0.1, the values run
        // 0.8, 0.9, 1, 0.9, 0.8, 0.9.
        if (value > maxValue || value < minValue) {
            value -= 2 * change;
            change = -change;
        }
        // Index 6 sets the value for index 7, which the player knows as wave 8.
        if ((wave + 2) % 10 == 8) value = breatherModifier;
        // The last wave has the level's plain difficulty. This test comes second so that it wins
        // in a level of 8 waves, where the last is also a breather.
        if (wave + 2 == waves) value = 1;
    }

private:
    static constexpr float epsilon = 0.001f;   // allows for rounding errors
    float value, change, minValue, maxValue;
};

// Picks random wave indices for hoarders, anew at each load. There may be fewer than hoarderCount
// if too few waves are eligible.
std::set<int> ChooseHoarderWaves(const Level& level) {
    std::vector<int> eligible;
    for (int index = 0; const LevelWave& wave : level.levelWaves) {
        bool isFormation = wave.waveType == WaveType::Formation || wave.waveType == WaveType::Elite;
        if (isFormation && wave.behaviorScript != BehaviorScript::FastAsteroidWave) eligible.push_back(index);
        // Counts ineligible waves too, so that the results match the wave indices in
        // LoadEnemyByDifficult.
        ++index;
    }
    Random::gameplay.Shuffle(eligible);
    // Without the minimum, resize would append zeros and so choose wave 0. Without the maximum, a
    // negative count would turn into a huge size.
    eligible.resize(std::min(eligible.size(), static_cast<size_t>(std::max(level.hoarderCount, 0))));
    return {eligible.begin(), eligible.end()};
}

// An unknown name is logged and replaced by the first formation in the table, so the level still
// loads. The table must not be empty.
const Formation& FormationOf(const LevelWave& wave) {
    const auto& all = GameData::Instance()->formations;
    if (const Formation* found = all.Find(wave.formationName)) return *found;
    LogError("Formation=" + wave.formationName);
    return all.begin()->second;
}

// Speed multiplier for the wave's meteors.
float MeteorSpeed(const LevelWave& wave) {
    if (wave.waveType != WaveType::Meteor) return 1;
    try {
        return static_cast<float>(Json::Parse(wave.additional)["asm"].AsNumber(1));
    } catch (const DataError& error) {
        LogError("Wave " + wave.waveName + ": " + error.what());
        return 1;
    }
}

// Translates the level's placeholders into the names of the enemies bound to them. Unbound and
// "Empty" placeholders are skipped. If two are bound to the same enemy, the later one replaces the
// minions of the earlier.
void ReadMinions(const LevelWave& from, GameWave& wave) {
    for (const auto& [placeHolder, minions] : from.enemyMinions) {
        auto bound = from.enemyBinds.find(placeHolder);
        if (bound != from.enemyBinds.end() && bound->second != "Empty") wave.meAndTheBoys[bound->second] = minions;
    }
}

// "5,ItemShield" means that the fifth kill drops a shield.
void ReadDrops(const LevelWave& from, GameWave& wave) {
    for (const std::string& drop : from.powerupDropAts) {
        size_t comma = drop.find(',');
        // Reads the digits up to the comma. Text without a leading number gives 0, which the next
        // test rejects.
        int kill = std::atoi(drop.c_str());
        if (comma == std::string::npos || kill < 1)
            LogError("Wave " + from.waveName + ": invalid drop \"" + drop + "\"");
        else wave.dropPowerUpWhen[kill].push_back(drop.substr(comma + 1));
    }
}

}   // namespace

// Needs currentLevel to be set: its waves and hoarder count are used here, and its gold is filled
// in. The level number decides only strength and payment, so a mode can give its own level the
// strength of a campaign level.
void GameController::LoadEnemyByDifficult(int levelNumber) {
    const DifficultScaling& scaling = GameData::Instance()->difficultScaling;
    // Kept without the cap that the next lines apply to the waves' difficulty.
    bossDifficult = static_cast<float>(Formula::GetLevelDifficulty(levelNumber));
    float difficulty = bossDifficult;
    // Relies on the table being sorted by rising difficulty, with the highest row last.
    if (!scaling.difficults.empty()) difficulty = std::min(difficulty, scaling.difficults.back().difficulty);
    Difficult row = scaling.LevelRow(difficulty);
    if (scaling.difficults.empty() || difficulty < scaling.difficults.front().difficulty) row.mobBehavior = 1;
    row.level = levelNumber;
    row.mobNumber = 1;

    totalHoarder = killedHoarder = 0;
    const int paidLevel = Formula::GetBalancedLevel(levelNumber);
    const float allCoins = Formula::LevelCoins(paidLevel);
    // Holds back the hoarders' part. With 1000 coins and 2 hoarders, the waves share 700 and each
    // hoarder gets 150.
    const float coins = allCoins * (1 - hoarderFraction * static_cast<float>(std::max(currentLevel.hoarderCount, 0)));
    currentLevel.levelReward = Formula::LevelReward(paidLevel, false);
    currentLevel.levelGold = static_cast<int>(coins);

    waveLists.clear();
    std::set<int> hoarderWaves = ChooseHoarderWaves(currentLevel);
    std::map<std::string, int> counts;
    DifficultyOscillator oscillator(scaling);
    int waves = static_cast<int>(currentLevel.levelWaves.size()), shares = waves;
    for (int index = 0; index < waves; ++index) {
        const LevelWave& from = currentLevel.levelWaves[static_cast<size_t>(index)];
        // Difficulty compounds from wave to wave: at index 2 the level's value is multiplied by
        // 1.15 squared, about 1.32, and by the oscillator's value.
        row.difficulty = oscillator.Value() * difficulty * std::pow(difficultyGrowth, static_cast<float>(index));
        GameWave wave = PrepareWave(from, row, oscillator.Value());
        // A wave without creeps can't hold a hoarder, so count only the ones actually placed.
        if (hoarderWaves.contains(index) && ReplaceCreepWithHoarder(wave, allCoins * hoarderFraction)) ++totalHoarder;
        // Comes after the replacement above, so that it works on the hoarder as well.
        ScaleHealth(wave);
        std::map<std::string, int> waveCounts;
        for (const Enemy& enemy : wave.enemies) {
            // Keeps the largest number needed in a single wave, since enemies return to the pool.
            // Five in one wave and eight in another need 8 objects, not 13.
            counts[enemy.enemyName] = std::max(counts[enemy.enemyName], ++waveCounts[enemy.enemyName]);
        }
        if (from.waveType == WaveType::Boss) shares = waves + bossShares - 1;
        waveLists.push_back(std::move(wave));
        // The wave already holds its own copy of the row, so the growth affects only later waves.
        // The third wave has 1.184 squared, about 1.4 times the first one's health.
        row.mobHP *= healthGrowth;
        oscillator.Advance(index, waves);
    }
    // Has to wait until the loop has looked for a boss. 700 coins in 10 waves with a boss give
    // about 58 per wave and 175 for the last.
    for (GameWave& wave : waveLists) wave.waveGold = coins / static_cast<float>(shares);
    if (shares > waves) waveLists.back().waveGold *= bossShares;
    LoadEnemyToPool(counts);
    LoadObstacleAndEntryToPool(currentLevel);
}

GameWave GameController::PrepareWave(const LevelWave& from, const Difficult& difficult, float modifier) {
    const Formation& formation = FormationOf(from);
    GameWave wave;
    // Taken from the formation in use, which can be the fallback. Progress looks it up again by
    // this name.
    wave.formationName = formation.formationName;
    wave.waveType = from.waveType;
    wave.behaviorTypes = from.waveBehaviors;
    wave.behaviorScript = from.behaviorScript;
    wave.swap = from.swap;
    wave.dropPowerUp = from.dropPowerUp;
    wave.powerUpName = from.powerUpName;
    wave.timeLimiting = from.timeLimiting;
    wave.waveDifficult = difficult;
    // Behavior follows the wave's oscillator value but, unlike waveDifficult, not the growth per
    // wave.
    wave.mobDifficult = GameData::Instance()->difficultScaling.MobBehaviorRow(modifier * difficult.mobBehavior);
    FillSlots(wave, formation, from.enemyBinds, MeteorSpeed(from));
    if (from.evolveEnemy) SetEnemyByWaveDiffcult(wave, formation);
    ReadMinions(from, wave);
    ReadDrops(from, wave);
    return wave;
}

// The pool

void GameController::LoadEnemyToPool(const std::map<std::string, int>& counts) {
    auto prewarm = [](const std::string& name, int count) {
        // The callback refers to name, so it must not be kept beyond this call.
        Pooling::Instance().Prewarm(name, "Enemies/", count, [&](Node& node) {
            auto* enemy = node.Get<BaseEnemy>();
            if (!enemy) return LogError("not found=" + name);
            enemy->SetPreference();
            enemy->enemyName = name;
        });
    };
    for (const auto& [name, count] : counts) prewarm(name, count);
    // Comes after the loop, so a level with hoarders of its own doesn't get an extra one here.
    if (Pooling::Instance().ObjectCount("Hoarder") == 0) prewarm("Hoarder", 1);
}

void GameController::LoadObstacleAndEntryToPool(const Level& level) {
    std::map<std::string, int> maxCounts;
    for (const LevelWave& wave : level.levelWaves) {
        const Formation* formation = GameData::Instance()->formations.Find(wave.formationName);
        if (!formation) continue;
        std::map<std::string, int> counts;
        counts["Obstacles/Obstacle"] = static_cast<int>(formation->obstacleObjects.size());
        for (const ObstacleObject& group : formation->obstacleObjects) {
            // Pairs and arms both use lasers, so they add up: 2 pairs and a node with 4 arms need
            // 6 BarrierLazer, but only 4 ArmEnd.
            counts["Obstacles/BarrierLazer"] += static_cast<int>(group.pairNodes.size());
            for (const ObstacleNode& node : group.obstacleNodes) {
                counts["Obstacles/BarrierLazer"] += node.armCount;
                counts["Obstacles/ArmEnd"] += node.armCount;
                ++counts[node.obstacleName == "BarrierHard" ? "Obstacles/BarrierHard" : "Obstacles/Barrier"];
            }
        }
        counts["EnemyEntry/EnemyCarrier"] = static_cast<int>(formation->carrierEntries.size());
        counts["EnemyEntry/EnemyLeapTrail"] =
            static_cast<int>(std::ranges::count(formation->enemyList, EntryType::LeapEntry, &EnemySlot::entryType));
        // As with enemies, the most demanding wave decides how many objects are needed.
        for (const auto& [path, count] : counts) maxCounts[path] = std::max(maxCounts[path], count);
    }
    for (const auto& [path, count] : maxCounts) {
        // Splits after the slash: "Obstacles/Barrier" becomes the name "Barrier" and the folder
        // "Obstacles/".
        size_t slash = path.find('/') + 1;
        if (count > 0) Pooling::Instance().Prewarm(path.substr(slash), path.substr(0, slash), count);
    }
}
