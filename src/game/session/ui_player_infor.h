#pragma once

#include <string>
#include <vector>

#include "game/core/singleton.h"
#include "game/data/names.h"
#include "game/data/save/save_records.h"
#include "game/data/tab_type.h"
#include "game/session/ui_player_data.h"
#include "platform/scene/component.h"

enum class MODE_PLAY { HOME, CAMPAIGN, ENDLESS, HARD_CAMPAIGN, PvP };

// The tabs of the upgrade screen.
enum class TAB_UPGRADE_SWITCH { TAB_SHIP, TAB_DRONE, TAB_TRAINING_CARD };

// The economy's entry point: everything the player earns or spends goes through it. Also holds the session state shared
// by menus and battles: mode, level, boosters and the tab to open. The first instance persists across scenes.
class UIPlayerInfor : public SceneSingleton<UIPlayerInfor> {
public:
    // Starts the session. The save and the tables must be loaded.
    void Init();

    // A negative amount spends; the caller must check the balance first. Fractions are truncated.
    void AddGold(double amount, bool notify = true);
    void AddCrystal(double amount);
    void AddReward(ITEM_NAME item, int amount);
    void AddShipPiece(ITEM_NAME item, int amount, bool notify = true);
    void AddShipPiece(int shipId, int amount, bool notify = true);
    // Records the payment for a product. The caller grants its contents.
    void AddTotalPayment(const std::string& productId);

    int GetShipLevel(int shipNumber) const;   // shipNumber is 1-based; returns 0 if not owned
    float GetGoldForLevelUp(int shipId) const;
    bool CheckCanUpgrade(int shipId) const;   // owned, and there is enough gold
    bool HasOwnShip(int shipId) const;
    bool CanUpgradeShip(int shipId) const;   // its evolve step allows another level
    static int GetMaxLevelForEvolve(int evolve) { return 15 * evolve + 15; }
    int GetShipPieceQuantity(int shipId) const;
    float GetPowerAfterUpLevelShip(int shipId, int level, int evolve) const;
    // These spend gold or pieces. On failure they return false and change nothing.
    bool UpgradeShip(int shipId, bool free = false);
    bool EvolveShip(int shipId);
    bool UnlockShip(int shipId);
    const ShipInfo* DOUnlockShip(int shipId);   // for free
    // The background sprite of a piece in reward lists. If its ship is owned, it depends on the ship's evolve step.
    std::string GetSpBgItemPieceShipFromItem(ITEM_NAME item) const;

    bool CheckStarRequire(int level) const;
    bool isInGame() const;   // in a campaign, hard or endless battle

    // Legacy skills, upgraded with gold.
    void DoUpLevelSkill(int skillId);
    void UnlockSkill(int skillId);

    void SetActiveBoost(BOOSTER_TYPE type, bool status);
    void SetCurrentLevel(int level) { currentLevel = level; }
    void SetCurrentModePlay(MODE_PLAY mode) { curModePlay = mode; }
    void SetTestShip(int shipId) { testShipId = shipId; }
    void SetTestDrone(DRONE_NAME drone) { currentTestDrone = drone; }

    bool isTestRide = false;                           // returning from a test flight
    int curIdShipTest = 0;                             // the ship used in the test flight
    std::vector<BOOSTER_TYPE> listBoosterPreActived;   // granted after a defeat, preselected for the retry
    std::vector<BOOSTER_TYPE> listBoosterUsed;         // selected for the next battle
    bool isShieldBoostActived = false, isOverloadBoostActived = false, isGunBoostActived = false;
    TAB_TYPE curTab = TAB_TYPE::TAB_PLAY;
    TAB_UPGRADE_SWITCH curTabUpgradeSwitch = TAB_UPGRADE_SWITCH::TAB_SHIP;
    int currentLevel = 1;   // of the next or the current battle
    int testShipId = 0;
    MODE_PLAY curModePlay = MODE_PLAY::HOME;
    bool isAtLevelMap = false;   // the home screen opens on the level map, not mode selection
    DRONE_NAME currentTestDrone = DRONE_NAME::Empty;

    void OnCreate() override { KeepFirstInstance(); }
    void OnFocusChange(bool focused) override;
    void OnQuit() override { SaveSession(); }

private:
    void SaveSession();
    void ReportAnalytics();
    void CountPlayDay();

    UIPlayerData _playerData;
    PROPERTIES(SceneSingleton)
};
