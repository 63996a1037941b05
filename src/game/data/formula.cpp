/*
 * Computes power, costs, difficulty and gold from levels, largely with the tuning values in
 * difficultScaling. Ship and drone power multiply a base by a linear level factor, a compounding
 * evolve factor and a rarity factor. Difficulty feeds a level's gold, and ship power sets the
 * first endless wave. GetEndlessWaveGold also reads the save and advances a counter that the
 * caller owns.
 */
#include "game/data/formula.h"

#include <cmath>

#include "game/data/game_data.h"

namespace {

const DifficultScaling& Scaling() { return GameData::Instance()->difficultScaling; }

// Level 1 gives 1, and each further level adds the same amount: with 0.1, level 4 gives 1.3.
float UpgradeModifier(float amount, int level) { return 1 + amount * static_cast<float>(level - 1); }

// Steps compound: with power 0.5, evolve 0, 1 and 2 give 1, 1.5 and 2.25.
float EvolveModifier(float power, int evolve) { return std::pow(power + 1, static_cast<float>(evolve)); }

// A level's gold is split between the reward for the first win and the coins dropped in it.
constexpr float rewardFraction = 0.6f;

float LevelGold(int level) {
    // Level 10 with a difficulty of 100 has 700 + 30 = 730 gold: 438 for the win and about 292 in
    // coins.
    return static_cast<float>(level * 20 + 500) + static_cast<float>(Formula::GetLevelDifficulty(level)) * 0.3f;
}

// Rounds half to even.
float RoundPower(float power) { return std::nearbyint(power); }

int WaveGold(WaveType type) {
    switch (type) {
        case WaveType::Elite: return Scaling().eliteWaveGold;
        case WaveType::Boss: return Scaling().bossWaveGold;
        case WaveType::MiniBoss: return Scaling().miniBossWaveGold;
        default: return Scaling().normalWaveGold;
    }
}

}   // namespace

float Formula::GetShipRarityMod(int shipId) {
    const ShipData* ship = GameData::Instance()->ships.Find(ShipData::KeyOf(shipId));
    // Without ship data the factor is 1, which leaves the power unchanged.
    return ship ? ship->rarityMod : 1;
}

float Formula::GetShipUpgradeModifier(int level) { return UpgradeModifier(Scaling().shipUpgradeAmount, level); }
float Formula::GetShipEvolveModifier(int evolve) { return EvolveModifier(Scaling().shipEvolvePower, evolve); }
float Formula::GetShipPower(int level, int evolve, float rarityMod) {
    return RoundPower(Scaling().baseShipPower * GetShipUpgradeModifier(level) * GetShipEvolveModifier(evolve) *
                      rarityMod);
}

float Formula::GetDroneUpgradeModifier(int level) { return UpgradeModifier(Scaling().droneUpgradeAmount, level); }
float Formula::GetDroneEvolveModifier(int evolve) { return EvolveModifier(Scaling().droneEvolvePower, evolve); }
float Formula::GetDronePower(int level, int evolve, float rarityMod) {
    return RoundPower(Scaling().baseDronePower * GetDroneUpgradeModifier(level) * GetDroneEvolveModifier(evolve) *
                      rarityMod);
}

int Formula::UpgradeShipCost(int level) {
    float cost = std::pow(static_cast<float>(level * 60), 1.31f) + 800;
    // Rounds down to whole hundreds: level 10 comes to about 5159 and costs 5100.
    return static_cast<int>(cost / 100) * 100;
}

// Steps 1, 2 and 3 cost 20, 50 and 80 pieces; any other value costs 10.
int Formula::GetPieceCostToEvolveShip(int evolve) { return evolve >= 1 && evolve <= 3 ? 30 * evolve - 10 : 10; }

int Formula::GetLevelDifficulty(int level) {
    level = GetBalancedLevel(level);
    const std::vector<Difficult>& rows = Scaling().difficults;
    // Below the first row the difficulty is 0, not that row's value.
    if (rows.empty() || level < rows.front().level) return 0;
    // Relies on rows sorted by rising level, so that the first pair whose upper level is high
    // enough encloses the level.
    for (size_t index = 0; index + 1 < rows.size(); ++index) {
        const Difficult &lower = rows[index], &higher = rows[index + 1];
        if (level > higher.level) continue;
        // Between level 10 with difficulty 100 and level 20 with 200, level 15 has t = 0.5 and
        // gives 150.
        float t = static_cast<float>(level - lower.level) / static_cast<float>(higher.level - lower.level);
        return static_cast<int>(Lerp(lower.difficulty, higher.difficulty, t));
    }
    // Past the last row the difficulty stays flat.
    return static_cast<int>(rows.back().difficulty);
}

// Hard level 1 counts as campaign level 42, hard level 2 as 44.
int Formula::GetCampaignLevelOfHardLevel(int hardLevel) { return 2 * hardLevel + 40; }

int Formula::LevelReward(int level, bool isHardMode) {
    return static_cast<int>(LevelGold(isHardMode ? GetCampaignLevelOfHardLevel(level) : level) * rewardFraction);
}

// Unlike LevelReward, this does not convert hard levels; the level is taken as a campaign level.
float Formula::LevelCoins(int level) { return LevelGold(level) * (1 - rewardFraction); }

int Formula::GetEndlessStartWaveNumber(int level, int evolve, float rarityMod) {
    const DifficultScaling& scaling = Scaling();
    float power = std::pow(GetShipPower(level, evolve, rarityMod), scaling.endlessBalanceMod);
    // Solves endlessFirstWaveDif * endlessScaleFactor ^ waves = power for waves.
    float waves = std::log(power / scaling.endlessFirstWaveDif) / std::log(scaling.endlessScaleFactor);
    // Snaps the start to the first wave of a group of five: 13.7 in the brackets gives 2 * 5 + 1 =
    // 11.
    int start = static_cast<int>((waves + 1 - static_cast<float>(scaling.easierWaveAmount)) / 5) * 5 + 1;
    return std::max(start, 1);
}

// Wave 1 gives 1.44, and each further wave multiplies it by 1.118.
float Formula::GetEndLessMobHp(int wave) { return std::pow(1.118f, static_cast<float>(wave - 1)) * 1.44f; }

float Formula::GetEndlessWaveGold(WaveType waveType, bool, int& counter) {
    // Integer division, so the gold rises only once per 8 levels.
    int cleared = Save().GetLevelMaxCurrent(false) / 8;
    // A cleared value of 0 scales the wave's gold by 0.8, 1 by 1 and 6 by 2.
    int first = static_cast<int>((1 + static_cast<float>(cleared - 1) * 0.2f) * static_cast<float>(WaveGold(waveType)));
    // Each call raises the counter after using it, so the caller must keep it between waves: with
    // first at 100, counters 0, 1 and 2 give 100, 120 and 140.
    float gold = static_cast<float>(first) + static_cast<float>(counter++ * first) * 0.2f;
    return GameData::Instance()->formulaType == FormulaType::LowInflation ? gold * 0.4f : gold;
}
