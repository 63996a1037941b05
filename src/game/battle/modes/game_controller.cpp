/*
 * Starts a battle, loads its level and clears everything away for another. Start leads through
 * ReportStart and InitNormalMode to InitBattle, which prepares the data, the event listener and
 * the object pool before StartChosenLevel. LoadLevel then sets up the level and its drop table and
 * sends the ship in. RestartGame resets the scene and joins this path again at ReportStart, so the
 * one-time preparation isn't repeated.
 */
#include "game/battle/modes/game_controller.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/hud/ui_in_game.h"
#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/player/ships/base_ship.h"
#include "game/battle/pooling.h"
#include "game/battle/waves/wave_controller.h"
#include "game/core/event_dispatcher.h"
#include "game/core/in_game_sound.h"
#include "game/core/player_prefs_c.h"
#include "game/core/sound_manager.h"
#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/monetization/cross_ads_manager.h"
#include "platform/graphics/page_cache.h"
#include "platform/graphics/window.h"

COMPONENT(GameController)

// Start-up and level loading. The rest of the class is in game_controller_*.cpp.

constexpr size_t textureBudget = 150'000'000;   // bytes

void GameController::OnCreate() {
    SceneSingleton::OnCreate();
    Window::KeepAwake(true);
    PageCache::SetBudget(textureBudget);
    PageCache::Prefetch({"BattlePopups", "Menu"});
    ShowWaveTime("00");
    playerShip = Scene::Find<ShipController>();
    if (playerShip) shipTransform = playerShip->GetNode();
}

void GameController::Start() {
    ReportStart();
    InitNormalMode();
}

void GameController::ReportStart() {
    // UINaviInGame fills in curLevel in its OnCreate, so it is read here, from Start, and not in
    // this class's OnCreate.
    int level = UINaviInGame::Instance()->curLevel;
    AnalyticDataCollector::PlayNewGame(PlayMode::campaign);
    AnalyticDataCollector::LevelStart(level);
    AnalyticsManager::LevelStart(level);
    PlayerPrefsC::SetInt("playedcampaign", 1);
}

void GameController::InitNormalMode() {
    // The setting defaults to 1, so a player with nothing stored gets the tutorial, though only on
    // level 1 and outside test mode.
    bool isFirst = PlayerPrefsC::GetInt("ShowTutorial", 1) == 1 && UINaviInGame::Instance()->curLevel == 1;
    showTutorial = isFirst && !Static::flags.testMode;
    if (showTutorial && tutorialCanvas) tutorialCanvas->SetActive(true);
    InitBattle();
}

void GameController::InitBattle() {
    // Must come before StartChosenLevel, because PrepareLevel looks the level up in this data.
    GameData::Instance()->LoadData();
    RegisterEvent();
    LoadObjectToPool();
    StartChosenLevel();
}

void GameController::StartChosenLevel() {
    int level = UINaviInGame::Instance()->curLevel;
    // In test mode no level is loaded here; the developer picks one with the buttons.
    if (Static::flags.testMode) UIInGame::Instance()->LoadLevelButton();
    else LoadLevel(level);
    Lvl1(0, 2);
    InitDynamicDifficulty(level);
}

void GameController::RegisterEvent() { RegisterListener(*this, EventID::WaveEnd, &GameController::WaveEnd); }

void GameController::LoadObjectToPool() {
    Pooling& pool = Pooling::Instance();
    for (const std::string& name : effectNames) pool.Prewarm(name, "Effects/", 6);
    for (const std::string& name : bulletNames) pool.Prewarm(name, "Bullets/", 5);
    for (const std::string& name : itemNames) pool.Prewarm(name, "Items/", 1);
}

// However the battle was left, its looping sounds must stop.
void GameController::OnDisable() {
    SoundManager::Instance().StopAllSoundAndMusic();
    Window::KeepAwake(false);
}

// The level

void GameController::LoadLevel(int levelNumber) {
    // An unknown level is logged and nothing more happens: no ship flies in and no play is
    // recorded in the save.
    if (!PrepareLevel(levelNumber)) return;
    FlyShipIn(ChosenShip());
    ShowLevelTitle();
    PlayBattleSounds();
    Save().PlayLevel(levelNumber);
    if (PlayerPrefsC::GetInt(Static::usedropratemod) != 1) return;
    basePowerUpDropRate *= currentLevel.dropRateMod;
    defaultPowerUpDropRate *= currentLevel.dropRateMod;
    powerupDropRateIncreasePerSec *= currentLevel.dropRateMod;
    currentPowerUpDropRate = defaultPowerUpDropRate;
}

bool GameController::PrepareLevel(int levelNumber) {
    const Level* level = GameData::Instance()->levels.Find(levelNumber);
    if (!level) {
        LogError("unknown level " + std::to_string(levelNumber));
        return false;
    }
    SetUpLevel(*level, levelNumber);
    return true;
}

// The difficulty is passed apart from the level, so a level's content can be combined with another
// level's difficulty. PrepareLevel uses the same number for both.
void GameController::SetUpLevel(const Level& level, int difficultyLevel) {
    currentLevelNumber = level.levelNumber;
    currentLevel = level;
    // Reads currentLevel, so it has to follow the assignment above.
    SetDropTable(currentLevel.levelDropItems);
    LoadEnemyByDifficult(difficultyLevel);
    hoarderVanished = false;
}

void GameController::SetDropTable(const std::vector<LevelDropItem>& dropItems) {
    levelDropItems.clear();
    for (const LevelDropItem& item : dropItems) {
        const auto* common = GameData::Instance()->dropItems.Find(item.itemId);
        // The common rate wins unless the level asks for its own or the item has no common entry.
        // With 0.1 in the level and 0.3 in common the result is 0.3, or 0.1 if useCustom is set.
        // The maximum per level is taken from the level either way.
        float rate = item.useCustom || !common ? item.dropRate : common->itemDropRate;
        levelDropItems.push_back(
            {.itemName = item.itemName, .dropRate = rate, .maxItemPerLevel = item.maxItemPerLevel});
    }
}

ShipInfo GameController::ChosenShip() const {
    // If the save had no record of the selected ship, mShip is empty and a default ship of level 1
    // is used. Test mode takes the ship now being flown, also at level 1.
    if (!Static::flags.testMode) return UINaviInGame::Instance()->mShip.value_or(ShipInfo{.level = 1});
    return {.shipId = playerShip->currentShipIndex, .evolve = playerShip->currentEvolveLevel, .level = 1};
}

// The end of the fly-in starts the level or the tutorial.
void GameController::FlyShipIn(const ShipInfo& ship) {
    if (floatingBG) floatingBG->SetActive(true);
    // Setup comes first, since the animation is played on the currentShip it leaves in place.
    playerShip->SetupShip(ship.shipId, ship.level, ship.evolve);
    playerShip->currentShip->PlayFlyinAnimation();
}

void GameController::ShowLevelTitle() {
    UIInGame* hud = UIInGame::Instance();
    // A hard level changes only the words; the banner's style is the same for both.
    hud->ShowText(
        UILocalization::GetLocalizedValue(isHardMode() ? "txt_hard_level" : "txt_current_level", currentLevelNumber));
    hud->SetTextStyle("txt_current_level");
}

void GameController::PlayBattleSounds() {
    InGameSound* sound = InGameSound::Instance();
    if (!sound) return;
    sound->PlayShipEngine(1, true);
    sound->PlayAmbienceWind();
    sound->PlaySoundTrack();
}

// A boss counts as beaten as soon as it begins to die.
bool GameController::isGameEnd() const {
    if (!IsLastWave()) return false;
    // The empty list has to be dealt with before front() is read below. In a boss fight the boss
    // is expected at the front, and other enemies still alive don't delay the end.
    if (enemies.empty()) return true;
    WaveType type = CurrentGameWave().waveType;
    return IsFight(type) && enemies.front()->IsBeaten();
}

void GameController::ResetScene() {
    currentLevelNumber = 1;
    currentWaveIndex = killedHoarder = killedEnemyCount = greatRatingCount = coolRatingCount = collectedGold = 0;
    waveTimer = totalPlayTime = 0;
    pausing = hoarderVanished = difficultIncreaseTriggered = waveTiming = failConditionTwo = false;
    state = BattleState::Fighting;
    // Coroutines and delayed calls are stopped before the objects are cleared, so that none of
    // them goes on working on the old battle.
    StopCoroutines();
    CancelCalls();
    ClearAllEnemy();
    // The exchange empties enemyBullets first, so RemoveBullet can't disturb the list being
    // walked. The items below go one at a time from the back, which relies on RemoveDropItem
    // taking each out of `items`.
    for (Bullet* bullet : std::exchange(enemyBullets, {})) RemoveBullet(bullet);
    while (!items.empty()) RemoveDropItem(items.back());
    if (floatingBG) floatingBG->SetActive(false);
    WaveController::Instance()->Reset();
    CrossAdsManager::HideFloatAds();
    // Also restores the revives through Reset and hides the power cells.
    UINaviInGame::Instance()->ResetUI();
    UIInGame::Instance()->ResetUIIngame();
}

void GameController::RestartGame() {
    // The reset comes first, as it sets the level number to 1 and stops this controller's
    // coroutines; done later, it would undo the new start. The listener and pool from InitBattle
    // are kept.
    ResetScene();
    playerShip->ResetShip();
    ReportStart();
    StartChosenLevel();
}

// First-level analytics checkpoints: loaded (2); each of the first four waves started (3, 5, 7, 9) and under way (4, 6,
// 8, 10); won (11); results shown (12) and closed (13).
void GameController::Lvl1(int wave, int checkPoint) {
    // Wave 0 is passed for checkpoints that belong to no wave, so only the level and difficulty
    // decide; a call for wave 5 or later sends nothing.
    if (currentLevelNumber == 1 && !isHardMode() && wave <= 4) AnalyticsManager::SetCheckPoint(checkPoint);
}

void GameController::Lvl1Finished() { Lvl1(0, 12); }

void GameController::PassLvl1() {
    // Only the checkpoint is limited to level 1; the user properties below are updated whatever
    // the level.
    Lvl1(0, 13);
    const DataKeeper& keeper = Save();
    AnalyticsManager::SetUserProperty("maxLevel", std::to_string(keeper.GetMaxLevel()));
    AnalyticsManager::SetUserProperty("lastGame", std::to_string(keeper.LastPlayedLevel()));
}
