/*
 * Builds endless waves from the game data. The constructor sorts the usable formations, bosses and
 * elites by kind. LoadWave then asks the policy for a script and type, deals a formation, binds
 * enemy names to its placeholders, fills the slots, and finally sets gold and health. The decks,
 * the last script, the aggression multiplier and the hoarder flag carry over between calls, so the
 * result depends on the waves before it as well as on the number.
 */
#include "game/battle/waves/wave_generator.h"

#include "game/battle/waves/wave_builder.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"

namespace {

constexpr int cycleLength = 5;       // waves, from the calmest enemies to the most aggressive
constexpr int hoarderPercent = 25;   // of the waves that may hold one
constexpr int firstElitePlaceHolder = 4, lastElitePlaceHolder = 6;

std::vector<BehaviorType> DefaultBehaviors(BehaviorScript script) {
    using enum BehaviorScript;
    using enum BehaviorType;
    switch (script) {
        case MixedBalance:
        case MixedBalanceWeak: return {Shoot, AimShooting, Dive, ODive, SDive};
        case MixedDiveFocus:
        case MixedShootFocus: return {MassDive, Shoot, AimShooting};
        case ShootOnlyStraight: return {Shoot};
        case ShootOnlyAim:
        case AimedShotOnlyWeak: return {Shoot, AimShooting};
        case DiveOnlyStraight: return {MassDive};
        case DiveOnlyHoming: return {Dive, ODive, SDive};
        case StalkWave: return {Stalk, Shoot};
        case FreeWave: return {FreeShooting};
        default: return {};
    }
}

// Empties the slots whose placeholder has no enemy.
void SkipUnknownEnemies(std::map<int, std::string>& binds, const Formation& formation) {
    for (const EnemySlot& slot : formation.enemyList) {
        // The reference writes back into the map, and operator[] adds an entry for a placeholder
        // that had none. Afterwards every slot's placeholder has an entry, and an unknown one is
        // logged only once, because later slots find "Empty".
        std::string& name = binds[slot.placeHolder];
        if (name == "Empty" || GameData::Instance()->enemies.Has(name)) continue;
        LogError("EndlessError: F:" + formation.formationName + " PH:" + std::to_string(slot.placeHolder));
        name = "Empty";
    }
}

}   // namespace

WaveGenerator::WaveGenerator(Policy policy, Random random) : policy(std::move(policy)), random(random) {
    // The names have to be collected before the formations, since the loop below leaves out fights
    // that have no boss to fill them.
    for (const Enemy* enemy : AvailableEnemies()) {
        if (enemy->enemyType == EnemyType::Boss) bossNames[WaveType::Boss].Add(enemy->enemyName);
        if (enemy->enemyType == EnemyType::MiniBoss) bossNames[WaveType::MiniBoss].Add(enemy->enemyName);
        if (enemy->enemyType == EnemyType::Elite) eliteEnemyNames.push_back(enemy->enemyName);
    }
    for (const auto& [_, formation] : GameData::Instance()->formations) {
        if (formation.inTesting) continue;
        WaveType type = formation.waveType;
        // Choosing such a type later makes NextFormation fall back to a standing formation.
        if (IsFight(type) && bossNames[type].IsEmpty()) continue;
        // All bosses enter along the first boss formation.
        if (type != WaveType::Boss || formations[type].IsEmpty()) formations[type].Add(&formation);
    }
}

std::vector<const Enemy*> WaveGenerator::AvailableEnemies() {
    std::vector<const Enemy*> available;
    for (const auto& [_, enemy] : GameData::Instance()->enemies) {
        if (!enemy.developing) available.push_back(&enemy);
    }
    return available;
}

float WaveGenerator::DifficultyOf(int waveNumber) {
    const DifficultScaling& scaling = GameData::Instance()->difficultScaling;
    // Wave 1 has exponent 0 and gets exactly the first-wave value. With a first value of 1 and a
    // factor of 1.1, wave 3 gets 1.21.
    return scaling.endlessFirstWaveDif * std::pow(scaling.endlessScaleFactor, static_cast<float>(waveNumber - 1));
}

GameWave WaveGenerator::LoadWave(int waveNumber) {
    const DifficultScaling& scaling = GameData::Instance()->difficultScaling;
    AdvanceBehaviorMod(waveNumber);
    Choice choice = policy(lastBehaviorScript, random);
    // Fights are remembered as BossWave whatever script came with them, because the policy relies
    // on that value to recognize them.
    lastBehaviorScript = IsFight(choice.type) ? BehaviorScript::BossWave : choice.script;
    const Formation& formation = NextFormation(choice.type);

    GameWave wave;
    wave.formationName = formation.formationName;
    // Taken from the formation, not from the choice. After a fallback the enemies, hoarder roll
    // and gold below then match the formation really used.
    wave.waveType = formation.waveType;
    // A stand-in formation can't follow a script for meteors or free-flying enemies.
    wave.behaviorScript = formation.waveType == choice.type ? choice.script : BehaviorScript::MixedBalance;
    wave.behaviorTypes = DefaultBehaviors(wave.behaviorScript);
    wave.waveDifficult = scaling.LevelRow(DifficultyOf(waveNumber));
    // Replaces the health from the difficulty row with one computed from the wave number.
    wave.waveDifficult.mobHP = Formula::GetEndLessMobHp(waveNumber);
    // The row is looked up with the cycle's multiplier applied, so aggression rises and falls
    // within a cycle while the wave difficulty follows only the number.
    wave.mobDifficult = scaling.MobBehaviorRow(wave.waveDifficult.mobBehavior * waveBehaviorMod);

    std::map<int, std::string> binds = EnemyNameByPlaceHolder(wave.waveType);
    SkipUnknownEnemies(binds, formation);
    FillSlots(wave, formation, binds);
    SetEnemyByWaveDiffcult(wave, formation);
    if (RollHoarder(wave.waveType)) {
        // The hoarder's gold is worked out separately and handed over with the replacement;
        // waveGold is not assigned here in that case.
        ReplaceCreepWithHoarder(wave, Formula::GetEndlessWaveGold(wave.waveType, true, hoarderWaveCount));
    } else {
        wave.waveGold = NextWaveGold(wave.waveType);
    }
    ScaleHealth(wave);
    return wave;
}

// Starts each cycle at the minimum, ends it at the maximum, and bounces between the two on the way.
void WaveGenerator::AdvanceBehaviorMod(int waveNumber) {
    const DifficultScaling& scaling = GameData::Instance()->difficultScaling;
    switch (waveNumber % cycleLength) {
        case 0: waveBehaviorMod = scaling.maxMod; break;
        case 1:
            waveBehaviorMod = scaling.baseMod;
            modChange = scaling.modChange;
            break;
        default:
            float next = waveBehaviorMod + modChange;
            // The step turns round before it would leave the range. With a range of 0.5 to 1.5 and
            // a step of 0.4, waves 1 to 5 get 0.5, 0.9, 1.3, 0.9 and 1.5: in wave 4, 1.7 would be
            // too high.
            if (next > scaling.maxMod || next < scaling.baseMod) modChange = -modChange;
            waveBehaviorMod += modChange;
    }
}

const Formation& WaveGenerator::NextFormation(WaveType type) {
    if (!formations[type].IsEmpty()) return *formations[type].Deal(random);
    LogError("no formation for a generated wave of type " + std::string(EnumName(type)));
    // Static, because the function returns a reference. It also ends the recursion: a missing type
    // tries Formation once, and a missing Formation gives this empty one.
    static const Formation emptyFormation;
    return type == WaveType::Formation ? emptyFormation : NextFormation(WaveType::Formation);
}

std::map<int, std::string> WaveGenerator::EnemyNameByPlaceHolder(WaveType type) {
    if (IsFight(type)) {
        const std::string& boss = bossNames[type].Deal(random);
        // The same boss fills all four placeholders, so it appears whichever of them the formation
        // uses.
        return {{0, boss}, {1, boss}, {2, boss}, {3, boss}};
    }
    auto either = [this](const char* first, const char* second) { return random.Chance(0.5f) ? first : second; };
    if (type == WaveType::Free) {
        return {{0, either("Dragonling", "Abandon")},
                {1, "Dragonling"},
                {2, "Abandon"},
                {3, either("Dragonling", "Abandon")}};
    }
    // These bindings also stay in the map for the standing formations below, which can therefore
    // contain meteors.
    std::map<int, std::string> binds{
        {11, "MeteorL"}, {12, either("MeteorM1", "MeteorM2")}, {13, either("MeteorS1", "MeteorS2")}};
    if (type == WaveType::Meteor) return binds;

    std::array creeps{"Worker1", "Worker2", "Worker3", "Crab"};
    random.Shuffle(creeps);
    // Shuffling and then numbering gives placeholders 0 to 3 four different creeps.
    for (int placeHolder = 0; const char* creep : creeps) binds[placeHolder++] = creep;
    for (int placeHolder = firstElitePlaceHolder; placeHolder <= lastElitePlaceHolder; ++placeHolder) {
        // Each placeholder draws on its own, so the same elite may appear under several. Without
        // any elites they stay unbound.
        if (!eliteEnemyNames.empty()) binds[placeHolder] = random.Pick(eliteEnemyNames);
    }
    for (int placeHolder : {35, 36, 37}) binds[placeHolder] = "Stalker";
    return binds;
}

// Only standing formations hold a hoarder, and never two of them in a row.
bool WaveGenerator::RollHoarder(WaveType type) {
    if (type != WaveType::Formation && type != WaveType::Elite) return false;
    // After a hoarder the roll is skipped and the flag cleared, which allows one again the next
    // time. Other wave types return earlier and leave the flag alone, so a boss wave between two
    // formations doesn't lift the ban.
    hoarderSpawnLastWave = !hoarderSpawnLastWave && random.Int(0, 100) < hoarderPercent;
    return hoarderSpawnLastWave;
}

float WaveGenerator::NextWaveGold(WaveType type) {
    // Boss, miniboss and elite waves each have their own count; the remaining types share the one
    // stored under Formation.
    bool hasOwnCount = IsFight(type) || type == WaveType::Elite;
    return Formula::GetEndlessWaveGold(type, false, paidWaveCounts[hasOwnCount ? type : WaveType::Formation]);
}
