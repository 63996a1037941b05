#pragma once

#include "game/battle/waves/game_wave.h"
#include "game/core/references.h"
#include "game/core/singleton.h"
#include "game/data/levels/level.h"
#include "platform/base/random.h"
#include "platform/graphics/text.h"
#include "platform/scene/node.h"

class BaseEnemy;
class Bullet;
class Item;
class ShipController;
struct Formation;
struct ShipInfo;

// The phase of a battle. Pausing, popups and waves all depend on it.
enum class BattleState {
    Fighting,
    ReviveOffer,   // the ship is down, and the player decides
    FlyingOut,     // the last wave is cleared; a later death doesn't change that
    Won,
    Lost,
    Left,   // by the pause menu
};

// What a wave's clock does.
struct WaveTiming {
    bool showsSeconds = false;       // otherwise the timer shows "∞"
    bool isRated = false;            // otherwise the wave always counts as great
    bool raisesDifficulty = false;   // after maxTimePerWave
    bool canLoseStar = false;
};

// Runs one battle, from the ship's fly-in to victory or defeat: waves, live enemies, bullets, drops and rewards. This
// class implements the campaign; other modes override its virtual methods.
class GameController : public SceneSingleton<GameController> {
public:
    virtual bool isEndless() const { return false; }
    virtual bool isTestShip() const { return false; }
    virtual bool isHardMode() const { return false; }

    BattleState State() const { return state; }
    bool IsOver() const {
        return state == BattleState::Won || state == BattleState::Lost || state == BattleState::Left;
    }
    bool CanPause() const { return state == BattleState::Fighting || state == BattleState::FlyingOut; }
    bool isWon() const { return state == BattleState::FlyingOut || state == BattleState::Won; }
    bool isWinLevel() const { return state == BattleState::Won; }
    bool gameOver() const { return isWon() || IsOver(); }

    // The level and its waves.
    virtual void LoadLevel(int levelNumber);
    const std::vector<GameWave>& Waves() const { return waveLists; }
    virtual bool IsLastWave() const;
    virtual const GameWave& CurrentGameWave() const;   // the last wave once all are over
    // True in the last wave when no enemy is left or its boss is dying.
    bool isGameEnd() const;
    virtual void ResetScene();
    virtual void RestartGame();

    // Wave flow. The ship starts the level once it has flown in.
    virtual void StartLevel();
    virtual void StartWaveLevel() {}   // online play begins here
    void StartWave();                  // called by WaveController when a wave begins
    void StartWaveTimer();
    Coroutine WaveTimer();
    virtual Coroutine WaveEnd();
    int StopWaveTiming();   // returns the wave's rating: 1 great, 2 cool, 3 neither
    int CoolRatingCount() const { return coolRatingCount; }
    float GetWaveTimer() const { return waveTimer; }
    static constexpr float greatTime = 15, coolTime = 22;   // s; time limits for those ratings
    virtual WaveTiming TimingOf(const GameWave& wave) const;
    virtual int WaveCount() const;   // as shown to the player; 0 if endless
    virtual int WaveNumber() const { return std::min(currentWaveIndex + 1, WaveCount()); }

    // The ship calls GameLose when it dies, and LevelWin once it has flown out.
    void GameWin();
    virtual void LevelWin();
    void GameLose();
    // The two answers to the revive offer. The battle is also lost when no revive is left.
    void ReviveShip();
    void LoseBattle(bool surrendered);
    // Abandons a battle that isn't over.
    void LeaveBattle();

    // For modes with a score and several lives, such as duels.
    virtual bool HasMatchStarted() const { return true; }   // on both sides; StartWaveLevel waits for it
    virtual void AddMatchScore(int /*points*/) {}           // for a kill or a pickup
    // Called on a fatal hit. Returns true if a life is left, in which case the ship revives at once.
    virtual bool LoseLife() { return false; }

    // Dynamic difficulty: repeated failures at a level raise its power-up drop rate.
    void InitDynamicDifficulty(int level);
    void FailScorePlayerSurrender();
    void FailScoreRevive(bool useCrystal, int crystalCount);
    void FailScorePassLevel(int starCount);

    // Analytics checkpoints for the first level.
    void Lvl1Finished();
    void PassLvl1();

    // Live enemies and their bullets. Always remove an enemy with RemoveEnemy: a killed one drops its gold and perhaps
    // a pickup, and removing the last one ends the wave.
    const std::vector<BaseEnemy*>& Enemies() const { return enemies; }
    const std::vector<Bullet*>& EnemyBullets() const { return enemyBullets; }
    void AddEnemy(BaseEnemy* enemy);
    void RemoveEnemy(BaseEnemy* enemy, bool killed, bool checkMove);
    void ClearAllEnemy();   // doesn't end the wave
    void ClearAllEnemyCheckWaveEnd();
    void AddEnemyBullet(Bullet* bullet);
    void RemoveEnemyBullet(Bullet* bullet);
    void UnlistEnemyBullet(Bullet* bullet) { std::erase(enemyBullets, bullet); }   // without returning it to the pool
    void RemoveBullet(Bullet* bullet);

    // Drops.
    const std::vector<Item*>& Items() const { return items; }
    void AddDropItem(Item* item);
    void RemoveDropItem(Item* item);
    void DropItem(BaseEnemy* enemy, Vec2 position);
    void HoarderDropItem(Vec2 position);
    void DropGold(BaseEnemy* enemy, Vec2 position);
    void CheckDropItemWhenEnemyDie(Vec2 position);
    void DropCertainItem(const std::string& name);
    void SetDropRate(float defaultRate, float increasePerSec);   // percent

    // Searches among on-screen enemies. Null if there is none; the list is sorted nearest first.
    Node* EnemyNearestToObject(const Node* source) const;
    Node* EnemyNearestToObject(const Node* source, float distance) const;
    Node* EnemyNearestToObjectExcept(const Node* source, const Node* currentTarget) const;
    std::vector<Node*> EnemysNearestToObject(const Node* source) const;

    ShipController* playerShip = nullptr;
    Node* ShipTransform() const { return shipTransform; }
    static Vec2 ShipPosition() { return Instance()->shipTransform->WorldPosition(); }

    Level currentLevel;   // a copy, with the computed gold filled in
    int currentLevelNumber = 0, currentWaveIndex = 0;

    bool pausing = false;
    bool showTutorial = false;
    int collectedGold = 0;

    int totalHoarder = 2, killedHoarder = 0;   // in the whole level
    bool hoarderVanished = false;
    float bossDifficult = 0;

    float maxTimePerWave = 30;   // s until the difficulty starts to rise
    float waveTimer = 0;         // s
    bool waveTiming = false;
    bool failConditionTwo = false;   // a timed wave has taken too long for a good rating

    float dropItemDisappearRate = 1;   // how soon pickups come to rest
    bool dropItemPauseCountDownWhileWaveEnd = false;
    float powerupCountDownRate = 1;   // timer rate of power-ups and pickups; 0 between waves

    void OnCreate() override;
    void Start() override;
    int StartOrder() const override { return 100; }   // after the ship, whose training sets the drop rates
    void OnDisable() override;
    void FixedUpdate() override;

protected:
    // Mode-specific steps at the start, and at a restart.
    virtual void ReportStart();
    virtual void StartChosenLevel();

    // Mode-specific steps between waves.
    virtual void ReportWaveEnd(WaveType type, float seconds);
    virtual Coroutine GoToNextWave();                  // advances to the next wave, after the pause
    virtual Coroutine FinishLastWave(WaveType type);   // no wave follows
    virtual bool IsPraised(WaveType type) const { return type != WaveType::Boss; }
    virtual int MeteorSeed() const { return currentWaveIndex + 1000 * currentLevelNumber; }

    // Mode-specific steps at the end. The last two run after waves and enemies have stopped.
    virtual void OnShipDown();   // revives the ship, or calls OfferRevive
    void OfferRevive(float progress);
    virtual void OnBattleLost(bool surrendered);
    virtual void OnBattleLeft();

    void InitNormalMode();
    void InitBattle();   // loads the data, fills the pool and starts the chosen level
    void RegisterEvent();
    void LoadObjectToPool();
    void InWave();

    // Level start steps shared by all modes.
    bool PrepareLevel(int levelNumber);   // its drops and waves; false if the normal table has no such level
    void SetUpLevel(const Level& level, int difficultyLevel);   // as strong as that campaign level
    void SetDropTable(const std::vector<LevelDropItem>& dropItems);
    ShipInfo ChosenShip() const;
    void FlyShipIn(const ShipInfo& ship);
    void ShowLevelTitle();
    void PlayBattleSounds();
    void BeginWave();   // announces the wave and passes it to WaveController

    // Builds a level's waves: enemies, strength, drops and gold.
    void LoadEnemyByDifficult(int levelNumber);
    void LoadEnemyToPool(const std::map<std::string, int>& counts);
    void LoadObstacleAndEntryToPool(const Level& level);

    void DespawnEnemy(BaseEnemy* enemy, bool killed);
    Item* Drop(const std::string& name, Vec2 position);
    void DropRandomItem(Vec2 position);

    float Progress() const;   // fraction of the level completed

    std::vector<GameWave> waveLists;
    std::vector<BaseEnemy*> enemies;     // alive, in spawn order
    Vec2 lastRemoval;                    // where the last enemy was removed
    std::vector<Bullet*> enemyBullets;   // in flight
    std::vector<Item*> items;            // pickups and coins on screen

    static constexpr float praiseDelay = 0.05f;   // s
    float nextWaveDelay = 1;                      // s, between two waves
    bool difficultIncreaseTriggered = false;
    float totalPlayTime = 0;                         // s, summed over waves
    int greatRatingCount = 0, coolRatingCount = 0;   // the cool count includes great ratings
    int killedEnemyCount = 0;                        // in this wave

    std::vector<LevelDropItem> levelDropItems;
    float basePowerUpDropRate = 5, defaultPowerUpDropRate = 5, currentPowerUpDropRate = 5;   // percent
    float powerupDropRateIncreasePerSec = 4;   // per physics step, despite the name

    bool useDynamicDifficulty = false;
    int levelFailScore = 0, levelStar = 0;
    float dynamicDifBonusMod = 1;   // multiplies the drop rate
    float dynamicBonusPerScore = 0.02f;
    int dynamicDifBonusModMax = 2;

    Random random = Random::gameplay.Fork();

private:
    void ShowWaveTime(const std::string& text);
    void Lvl1(int wave, int checkPoint);
    GameWave PrepareWave(const LevelWave& from, const Difficult& difficult, float modifier);
    const BaseEnemy* FindBoss() const;
    void SetBonusMod();
    void AddFailScore(int score);
    void StopFighting(BattleState end);

    BattleState state = BattleState::Fighting;
    bool playsBossMusic = false;

    Optional<Node*> shipTransform;
    Optional<Node*> floatingBG;   // scrolls past at the start of a level
    Optional<Node*> tutorialCanvas;
    Optional<Text*> waveTimerText;
    // Prefabs to prewarm the pool with.
    std::vector<EffectName> effectNames;
    std::vector<BulletName> bulletNames;
    std::vector<PickupName> itemNames;
    METHODS(InWave)
    PROPERTIES(SceneSingleton, shipTransform, floatingBG, tutorialCanvas, waveTimerText, effectNames, bulletNames,
               itemNames, nextWaveDelay, maxTimePerWave)
};
