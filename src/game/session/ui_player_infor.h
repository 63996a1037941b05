#pragma once

#include <string>
#include <vector>

#include "game/data/names.h"
#include "game/data/save/save_records.h"
#include "game/session/ui_player_data.h"
#include "platform/scene/component.h"

enum class MODE_PLAY { HOME, CAMPAIGN, ENDLESS, HARD_CAMPAIGN, PvP };

// The tabs of the home screen, and those of its upgrade screen.
enum class TAB_TYPE {
    TAB_PLAY,
    TAB_UPGRADE,
    TAB_QUEST,
    TAB_GACHA,
    TAB_EMPTY,
    TAB_SETTING,
    TAB_SHOP,
    TAB_LEADERBOARD,
};
enum class TAB_UPGRADE_SWITCH { TAB_SHIP, TAB_DRONE, TAB_TRAINING_CARD };

// The front door of the economy: whatever players earn or pay goes through it. It also knows what menus and battles tell
// each other in this run: mode, level, boosters, the tab to open. The first one made stays for as long as the game runs.
class UIPlayerInfor : public Component {
public:
    // None until the first scene has made it.
    static UIPlayerInfor* Instance() { return instance; }

    // Opens the session, once the save and the tables are there.
    void Init();

    // A negative amount spends; ask first whether there is enough. What follows the point doesn't count.
    void AddGold(double amount, bool notify = true);
    void AddCrystal(double amount);
    void AddReward(ITEM_NAME item, int amount);
    void AddShipPiece(ITEM_NAME item, int amount, bool notify = true);
    void AddShipPiece(int shipId, int amount, bool notify = true);
    // Notes what was paid for a product; the buyer grants what it holds.
    void AddTotalPayment(const std::string& productId);

    int GetShipLevel(int shipNumber) const;   // from 1; 0 for a ship that isn't owned
    float GetGoldForLevelUp(int shipId) const;
    bool CheckCanUpgrade(int shipId) const;   // owned, and there is enough gold
    bool HasOwnShip(int shipId) const;
    bool CanUpgradeShip(int shipId) const;   // its evolve step allows another level
    static int GetMaxLevelForEvolve(int evolve) { return 15 * evolve + 15; }
    int GetShipPieceQuantity(int shipId) const;
    float GetPowerAfterUpLevelShip(int shipId, int level, int evolve) const;
    // These pay with gold or pieces. False, and nothing changes, if the ship can't.
    bool UpgradeShip(int shipId, bool free = false);
    bool EvolveShip(int shipId);
    bool UnlockShip(int shipId);
    const ShipInfo* DOUnlockShip(int shipId);   // without a price
    // The background of a piece in lists of rewards: that of its ship's evolve step, if a ship of it is owned.
    std::string GetSpBgItemPieceShipFromItem(ITEM_NAME item) const;

    bool CheckStarRequire(int level) const;
    bool isInGame() const;   // in a battle that counts, other than duels

    // The older skills, which cost gold.
    void DoUpLevelSkill(int skillId);
    void UnlockSkill(int skillId);

    void SetActiveBoost(BOOSTER_TYPE type, bool status);
    void SetCurrentLevel(int level) { currentLevel = level; }
    void SetCurrentModePlay(MODE_PLAY mode) { curModePlay = mode; }
    void SetTestShip(int shipId) { testShipId = shipId; }
    void SetTestDrone(DRONE_NAME drone) { currentTestDrone = drone; }

    bool isTestRide = false;                           // coming back from a try-out flight
    int curIdShipTest = 0;                             // the ship flown there
    std::vector<BOOSTER_TYPE> listBoosterPreActived;   // given with a defeat, already switched on for the next try
    std::vector<BOOSTER_TYPE> listBoosterUsed;         // switched on for the next battle
    bool isShieldBoostActived = false, isOverloadBoostActived = false, isGunBoostActived = false;
    TAB_TYPE curTab = TAB_TYPE::TAB_PLAY;
    TAB_UPGRADE_SWITCH curTabUpgradeSwitch = TAB_UPGRADE_SWITCH::TAB_SHIP;
    int currentLevel = 1;   // of the next or the current battle
    int testShipId = 0;
    MODE_PLAY curModePlay = MODE_PLAY::HOME;
    bool isAtLevelMap = false;   // the home screen opens the level map, not the choice of modes
    DRONE_NAME currentTestDrone = DRONE_NAME::Empty;

    void Created() override;
    void FocusChanged(bool focused) override;

private:
    void TellAnalytics();
    void CountDay();

    static inline Ref<UIPlayerInfor> instance;
    UIPlayerData _playerData;
    AUTHORED(Component)
};
