#pragma once

#include "game/battle/waves/game_wave.h"
#include "game/data/levels/level.h"
#include "platform/base/random.h"
#include "platform/graphics/text.h"
#include "platform/scene/node.h"

class BaseEnemy;
class Bullet;
class Item;
class ShipController;
struct Formation;

// One battle, from the ship's fly-in to victory or defeat: its waves, who lives, what flies, what has been won.
// This one plays the campaign; the other modes change what is virtual here.
class GameController : public Component {
public:
    // That of the current scene; none in the menus.
    static GameController* Instance() { return instance; }

    virtual bool isEndless() const { return false; }
    virtual bool isTestShip() const { return false; }
    virtual bool isHardMode() const { return false; }

    // The level and its waves.
    virtual void LoadLevel(int levelNumber);
    virtual bool IsLastWave() const;
    virtual const GameWave& CurrentGameWave() const;   // the last one when all are over
    // No wave is left, or nothing of the last one but a boss that is dying.
    bool isGameEnd() const;
    virtual void ResetScene();
    virtual void RestartGame();

    // Waves, one after the other. The ship starts the level as soon as it has flown in.
    virtual void StartLevel();
    virtual void StartWaveLevel() {}   // online play begins here
    void StartWave();                  // the wave runner has begun one
    void StartWaveTimer();
    virtual Routine WaveTimer();
    virtual Routine WaveEnd();
    virtual int StopWaveTiming();   // gives the wave's rating: 1 is great, 2 cool, 3 neither
    float GetWaveTimer() const { return waveTimer; }
    static constexpr float greatTime = 15, coolTime = 22;   // s, within which a wave is over
    virtual bool IsTimed(const GameWave& wave) const;       // it shows its seconds, and takes its time at a price
    virtual int WaveCount() const;                          // as players read it; 0 where there is no end
    virtual int WaveNumber() const { return std::min(currentWaveIndex + 1, WaveCount()); }

    // The end. The ship calls GameLose when it is lost, and LevelWin when it has flown out.
    void GameWin();
    virtual void LevelWin();
    virtual void GameLose();

    // Players who fail again and again at a level find more power-ups there.
    void InitDynamicDifficulty(int level);
    void FailScorePlayerSurrender();
    void FailScoreRevive(bool useCrystal, int crystalCount);
    void FailScorePassLevel(int starCount);

    // How far newcomers get in the first level.
    void Lvl1Finished();
    void PassLvl1();

    // Who lives. RemoveEnemy is the only way out of the battle: a killed one leaves its gold and perhaps a pickup
    // behind, and the wave ends with the last one.
    void AddEnemy(BaseEnemy* enemy);
    void RemoveEnemy(BaseEnemy* enemy, bool killed, bool checkMove);
    void ClearAllEnemy();   // silently, without an end of the wave
    void ClearAllEnemyCheckWaveEnd();
    void AddEnemyBullet(Bullet* bullet);
    void RemoveEnemyBullet(Bullet* bullet);
    void RemoveBullet(Bullet* bullet);

    // What is left behind.
    void AddDropItem(Item* item);
    void RemoveDropItem(Item* item);
    void DropItem(BaseEnemy* enemy, Vec2 position);
    void HoarderDropItem(Vec2 position);
    void DropGold(BaseEnemy* enemy, Vec2 position);
    void CheckDropItemWhenEnemyDie(Vec2 position);
    void DropCertainItem(const std::string& name);
    void SetDropRate(float defaultRate, float increasePerSec);   // percent

    // Enemies on screen, the nearest first; none if there is none.
    Node* EnemyNearestToObject(const Node* source) const;
    Node* EnemyNearestToObject(const Node* source, float distance) const;
    Node* EnemyNearestToObjectExcept(const Node* source, const Node* currentTarget) const;
    std::vector<Node*> EnemysNearestToObject(const Node* source) const;

    ShipController* playerShip = nullptr;
    Node* ShipTransform() const { return shipTransform; }

    Level currentLevel;   // a copy, which also gets its gold
    int currentLevelNumber = 0, currentWaveIndex = 0;
    std::vector<GameWave> waveLists;
    std::vector<BaseEnemy*> enemies;     // that live, in the order in which they came
    std::vector<Bullet*> enemyBullets;   // in flight
    std::vector<Item*> items;            // pickups and coins on screen

    bool gameOver = false;
    bool pausing = false;
    bool showTutorial = false;
    bool isWon = true;         // false after a loss
    bool isWinLevel = false;   // the victory popup has been asked for
    int collectedGold = 0;

    int hoarderCount = 2;                      // still to be placed while the waves are built
    int totalHoarder = 2, killedHoarder = 0;   // in the whole level
    bool hoarderVanished = false;
    float bossDifficult = 0;

    float nextWaveDelay = 1;     // s, between two waves
    float maxTimePerWave = 30;   // s, until its enemies grow bolder
    float waveTimer = 0;         // s
    bool waveTiming = false;
    bool difficultIncreaseTriggered = false;
    bool failConditionTwo = false;                   // a timed wave has taken too long for a good rating
    float totalPlayTime = 0;                         // s, of all waves
    int greatRatingCount = 0, coolRatingCount = 0;   // cool ones include the great
    int killedEnemyCount = 0;                        // in this wave

    std::vector<LevelDropItem> levelDropItems;
    float basePowerUpDropRate = 5, defaultPowerUpDropRate = 5, currentPowerUpDropRate = 5;   // percent
    float powerupDropRateIncreasePerSec = 4;                                                 // in fact per physics step
    float dropItemDisappearRate = 1;   // how soon pickups come to rest
    bool dropItemPauseCountDownWhileWaveEnd = false;
    float powerupCountDownRate = 1;   // of power-ups and pickups; 0 between waves

    bool useDynamicDifficulty = false;
    int levelFailScore = 0, levelStar = 0;
    float dynamicDifBonusMod = 1;   // times the drop rate
    float dynamicBonusPerScore = 0.02f;
    int dynamicDifBonusModMax = 2;

    void Created() override;
    void Started() override;
    int StartOrder() const override { return 100; }   // after the ship, whose training sets the drop rates
    void Disabled() override;
    void PhysicsStep() override;

protected:
    // What differs between the modes on the way from wave to wave.
    virtual void ReportWaveEnd(WaveType type, float seconds);
    virtual Routine GoToNextWave();   // after the pause between two: makes the next one current

    void InitNormalMode();
    void RegisterEvent();
    void LoadObjectToPool();
    void InWave();

    // The parts of a level's start that modes share.
    void SetDropTable(const std::vector<LevelDropItem>& ofLevel);
    void BringShipIn();
    void ShowLevelTitle();
    void PlayBattleSounds();
    void BeginWave();   // tells the player of it and hands it to the wave runner

    // A level's waves: who comes, how strong, with which drops and gold.
    void LoadEnemyByDifficult(int levelNumber);
    static void SetEnemyByWaveDiffcult(const std::vector<EnemySlot>& slots, std::vector<Enemy>& enemies,
                                       const Formation& formation, const Difficult& waveDifficult);
    void ReplaceCreepWithHoarder(std::vector<Enemy>& enemies, GameWave& wave, float hoarderGold);
    static int GetEnemyPoint(const std::vector<Enemy>& enemies);
    void LoadEnemyToPool(const std::map<std::string, int>& counts);
    void LoadObstacleAndEntryToPool(const Level& level);

    void TakeAway(BaseEnemy* enemy, bool killed);
    Item* Drop(const std::string& name, Vec2 position);
    void DropOneOfLevel(Vec2 position);

    float Progress() const;   // share of the level that is done

    Random random = Random::Fresh();

private:
    void ReportStart();
    void StartChosenLevel();
    void ShowWaveTime(const std::string& text);
    void Lvl1(int wave, int checkPoint);
    GameWave PrepareWave(const LevelWave& from, const Difficult& difficult, float modifier);
    const BaseEnemy* FindBoss() const;
    void SetBonusMod();
    void AddFailScore(int score);

    static inline Ref<GameController> instance;

    bool isDecided = false;   // won; nothing that comes later changes that
    bool playsBossMusic = false;

    Node* shipTransform = nullptr;
    Node* floatingBG = nullptr;   // flies by while a level begins
    Node* tutorialCanvas = nullptr;
    Text* waveTimerText = nullptr;
    // What the pool is warmed with.
    std::vector<std::string> effectNames, bulletNames, itemNames;
    CALLED(InWave)
    AUTHORED(Component, shipTransform, floatingBG, tutorialCanvas, waveTimerText, effectNames, bulletNames, itemNames,
             nextWaveDelay, maxTimePerWave)
};
