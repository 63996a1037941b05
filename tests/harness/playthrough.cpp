/*
 * Plays one campaign or hard level with a bot and turns the running battle into figures. PlayLevel
 * prepares the save, loads the scene, and then alternates a step of play with a Sample by the
 * Recorder, which reads the GameController and adds to a Playthrough. Kills, coins and shield hits
 * come from comparing a sample with the one before, so what starts and ends between two samples
 * goes unnoticed. Deaths are reported separately, through AddDeath. Finish adds the results that
 * the battle itself keeps.
 */
#include "harness/playthrough.h"

#include <set>

#include "game/battle/effects/warning_line.h"
#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/pickups/item.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/projectiles/bullet.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/core/player_prefs_c.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/session/ui_player_infor.h"

namespace {

constexpr int evolveLevels[] = {17, 49, 82};   // campaign levels at which a normal player evolves the ship
constexpr int maxShipLevel = 60;
constexpr float timeLimit = 600;         // s; a longer level is stuck
constexpr float playerAreaTop = -1.4f;   // units; formations fly in above it

// Goes by the object's centre, so one that only reaches over the edge doesn't count.
bool IsOnScreen(const Component* object) {
    Vec2 position = object->GetNode()->WorldPosition();
    return object->GetNode()->IsActiveInHierarchy() && std::abs(position.x) < Static::MaxX() &&
           std::abs(position.y) < Static::MaxY();
}

// An enemy that the player has to avoid: a rock, a diver or anything near the ship.
bool IsThreat(const BaseEnemy* enemy) {
    auto dive = enemy->behaviors.find(BehaviorType::Dive);
    return IsOnScreen(enemy) && (enemy->enemyType == EnemyType::Meteor || enemy->enemyType == EnemyType::Obstacle ||
                                 (dive != enemy->behaviors.end() && !dive->second->isFree()) ||
                                 enemy->GetNode()->WorldPosition().y < playerAreaTop);
}

// A warning line counts once it has a width. A beam counts only while it shoots and has an enemy
// among its parents, which leaves out the ship's own.
bool IsAnyBeamShown() {
    return std::ranges::any_of(Scene::FindAll<WarningLine>(),
                               [](const WarningLine* line) { return line->width > 0; }) ||
           std::ranges::any_of(Scene::FindAll<LaserBeam>(), [](const LaserBeam* beam) {
               return beam->shooting && beam->GetNode()->GetInParents<BaseEnemy>();
           });
}

// The background changes every eight levels that a player advances, and twice in the first eight.
void GiveExpectedBackground(int campaignLevel) {
    // Levels 1 to 8 give 2, levels 9 to 16 give 3, and level 17 gives 4.
    PlayerPrefsC::SetInt("bgmapid", (campaignLevel - 1) / 8 + 2);
    PlayerPrefsC::SetInt("lvlmap", campaignLevel);
}

// Adds up a Playthrough from samples of the running battle.
class Recorder {
public:
    // The waves must already exist, since each gets its entry here, in the same order. Sample and
    // AddDeath index the result by the battle's wave numbers.
    explicit Recorder(const GameController& battle) : battle(battle) {
        for (const GameWave& wave : battle.Waves()) {
            result.waves.push_back({.formation = wave.formationName,
                                    .isFight = wave.waveType == WaveType::Boss || wave.waveType == WaveType::MiniBoss,
                                    .isTimed = battle.TimingOf(wave).isRated});
        }
    }

    void Sample(float elapsed) {
        // These two come before the early return, so that kills and coins outside the measured
        // time count too.
        CountKills();
        CountCoins();
        // Measuring starts with the first timed wave, as `seconds` is 0 until then. Later pauses
        // count, except the one after the last wave.
        if (!battle.waveTiming && (result.seconds == 0 || battle.IsLastWave())) return;
        Playthrough::Wave& wave = result.waves[static_cast<size_t>(battle.currentWaveIndex)];
        const auto shots = std::ranges::count_if(battle.EnemyBullets(), IsOnScreen);
        result.seconds += elapsed;
        (battle.waveTiming ? wave.seconds : wave.pause) += elapsed;
        // Five shots on screen for 0.1 s add 0.5. Dividing the sum by the wave's time gives the
        // average number on screen.
        wave.shotSeconds += elapsed * static_cast<float>(shots);
        wave.mostShots = std::max(wave.mostShots, static_cast<int>(shots));
        wave.isLate |= wave.isTimed && battle.waveTimer > GameController::coolTime;
        wave.enemySeconds += elapsed * static_cast<float>(std::ranges::count_if(battle.Enemies(), IsOnScreen));

        const bool isCalm = shots == 0 && std::ranges::none_of(battle.Enemies(), IsThreat) && !IsAnyBeamShown();
        const bool isLesson = battle.currentLevelNumber == 1 && !battle.isHardMode() && battle.currentWaveIndex == 0;
        if (isCalm) result.calmSeconds += elapsed;
        // The stretch isn't reset between waves, so one that began in the previous wave counts in
        // this one with its full length so far.
        calm = isCalm && !isLesson ? calm + elapsed : 0;
        wave.longestCalm = std::max(wave.longestCalm, calm);
        result.longestCalm = std::max(result.longestCalm, calm);

        const ShipController& ship = *battle.playerShip;
        if (ship.shielding) result.shieldedSeconds += elapsed;
        // Counts only the change from false to true. A shield hit that lasts over several samples
        // is one hit.
        result.hits += !std::exchange(wasShieldHit, ship.shieldHit) && ship.shieldHit;
    }

    void AddDeath(const std::string& cause) {
        ++result.hits;
        // WaveNumber counts from 1, the vector from 0.
        ++result.waves[static_cast<size_t>(battle.WaveNumber() - 1)].deaths;
        result.deaths.push_back("wave " + std::to_string(battle.WaveNumber()) + " near " + cause);
    }

    Playthrough Finish() {
        result.isFinished = battle.isWinLevel();
        result.hasTimeStar = battle.CoolRatingCount() == battle.WaveCount();
        // Compares counts, so a level without hoarders has that star from the start: 0 equals 0.
        result.hasHoarderStar = battle.killedHoarder == battle.totalHoarder;
        result.levelGold = battle.currentLevel.levelGold;
        result.goldCollected = battle.collectedGold;
        return result;
    }

private:
    // A removed enemy waits in the pool with the health that it had left.
    void CountKills() {
        // Takes the last sample's list and leaves an empty one, which the loop below refills with
        // the present enemies.
        for (const BaseEnemy* enemy : std::exchange(enemies, {})) {
            if (std::ranges::count(battle.Enemies(), enemy) > 0) continue;
            // An enemy that is gone but has health left wasn't killed. If three rocks go and one
            // of them has no health, that makes three rocks, one broken and one kill.
            const bool isKilled = enemy->health.health <= 0, isRock = enemy->enemyType == EnemyType::Meteor;
            result.kills += isKilled;
            result.rocks += isRock;
            result.rocksBroken += isRock && isKilled;
        }
        for (const BaseEnemy* enemy : battle.Enemies()) {
            if (enemy->enemyType != EnemyType::Boss && enemy->enemyType != EnemyType::MiniBoss)
                enemies.push_back(enemy);
        }
    }

    void CountCoins() {
        // Swaps in the present items and keeps the previous ones, so that a coin counts only in
        // the first sample that shows it.
        const auto known = std::exchange(items, {battle.Items().begin(), battle.Items().end()});
        for (const Item* item : items) {
            result.coins += item->itemName == "Coin" && !known.contains(item);
        }
    }

    const GameController& battle;
    Playthrough result;
    std::vector<const BaseEnemy*> enemies;   // at the last sample, like the items
    std::set<const Item*> items;
    float calm = 0;   // s since the last threat
    bool wasShieldHit = false;
};

}   // namespace

void GiveExpectedShip(int campaignLevel, SHIP_NAME ship) {
    DataKeeper& keeper = Save();
    const int shipId = static_cast<int>(ship);
    keeper.AddUnlockShip(shipId, ship);
    keeper.SetCurrentSelectedShipId(shipId);
    // Level 50 has passed 17 and 49, which makes two evolutions.
    for (int level : evolveLevels) {
        if (campaignLevel >= level) keeper.EvolveShip(shipId);
    }
    // Level 20 gives a limit of 1 + 11 = 12 and so 11 upgrades, and level 1 gives none. The cap of
    // 59 upgrades is reached at level 108.
    for (int level = 1; level < std::min(1 + campaignLevel * 55 / 100, maxShipLevel); ++level)
        keeper.UpgradeShip(shipId);
}

Playthrough PlayLevel(const Attempt& attempt) {
    World world({}, {.seed = attempt.seed, .level = attempt.level});
    // Hard levels have their own numbering, while the ship's strength is reckoned in campaign
    // levels.
    GiveExpectedShip(attempt.isHard ? Formula::GetCampaignLevelOfHardLevel(attempt.level) : attempt.level,
                     attempt.ship);
    if (attempt.isHard) UIPlayerInfor::Instance()->SetCurrentModePlay(MODE_PLAY::HARD_CAMPAIGN);
    else GiveExpectedBackground(attempt.level);
    // Set before the scene loads, so that the battle finds it when it starts.
    Static::flags.firstWave = attempt.firstWave;
    world.LoadScene(attempt.isHard ? "SceneHardMode" : "SceneInGame");
    const GameController& battle = *GameController::Instance();
    // The Recorder's constructor needs the list of waves.
    world.RunUntil([&] { return !battle.Waves().empty(); }, 5);
    if (attempt.firstWave > 0 && world.RunUntil([&] { return battle.waveTiming; }, 30))
        battle.playerShip->ChangeShipPower(battle.playerShip->maxPowerUp);

    // The bot is needed even without a skill: it plays between the waves and names the likely
    // cause of a death. The interval then sets how long the ship stands still per sample.
    const Bot::Skill skill = attempt.skill.value_or(Bot::modest);
    Bot bot(world, skill);
    Recorder recorder(battle);
    bool wasDead = false;
    while (Time::Now() < timeLimit && !battle.IsOver()) {
        const auto start = Time::Now();
        if (attempt.skill || !battle.waveTiming) bot.Play();
        else world.Run(skill.scanInterval);
        // Measures the time that really passed, as a step needn't last exactly one scan interval.
        recorder.Sample(static_cast<float>(Time::Now() - start));
        if (attempt.watch) attempt.watch(world);
        // Goes on only in the first sample that finds the ship dead, so each death is recorded
        // once. `wasDead` already holds the new state in the second test.
        if (std::exchange(wasDead, battle.playerShip->isDead) || !wasDead) continue;
        recorder.AddDeath(bot.NearestThreat());
        if (!attempt.revives) break;
        battle.playerShip->Revive();
    }
    return recorder.Finish();
}
