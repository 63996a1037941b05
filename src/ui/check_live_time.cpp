/*
 * Answers which features the player's progress has opened, and which of those the home screen or a
 * tutorial has yet to present. A feature on the home list counts as new while it is open and its
 * home record is still unset; SetShownUnlocks sets those records, so CheckHasNewUnLockProgress has
 * to be asked before it. The home records carry a prefix, which keeps them apart from the
 * tutorials' records of the same features.
 */
#include "ui/check_live_time.h"

#include "data/game_data.h"
#include "data/static.h"
#include "data/ui_config.h"

namespace {

using enum UNLOCK_PROGRESS;
constexpr UNLOCK_PROGRESS shownAtHome[] = {UNLOCK_SHOP,  UNLOCK_UPGRADESHIP, UNLOCK_EVOLVESHIP, UNLOCK_QUEST,
                                           UNLOCK_GACHA, UNLOCK_ENDLESS,     UNLOCK_SPITFIRE,   UNLOCK_REDTAIL};

DataKeeper& Keeper() { return *GameData::Instance()->dataKeeper(); }

// The tutorials keep records by the features' bare names.
std::string RecordOf(UNLOCK_PROGRESS feature) { return "HOME_" + std::string(EnumName(feature)); }

bool IsNew(UNLOCK_PROGRESS feature) {
    return CheckLiveTime::IsUnlockProgression(feature) && Keeper().IsFirstTimeProgression(RecordOf(feature));
}

}   // namespace

bool CheckLiveTime::IsUnlockProgression(UNLOCK_PROGRESS feature) {
    return UIConfig::Instance().GetUnlockConfig().CheckAbleUnlockProgression(
        feature, Keeper().GetCurrentLevelUnlockProgression());
}

bool CheckLiveTime::CheckHasNewUnLockProgress() {
    return !Static::isUnlockAll && std::any_of(std::begin(shownAtHome), std::end(shownAtHome), IsNew);
}

void CheckLiveTime::SetShownUnlocks() {
    for (UNLOCK_PROGRESS feature : shownAtHome) {
        if (IsNew(feature)) Keeper().SetFirstTimeProgression(RecordOf(feature));
    }
}

bool CheckLiveTime::IsShowTutProgression(UNLOCK_PROGRESS feature) {
    // A feature configured to open below level 1 gets no tutorial, however far the player is.
    if (Static::isUnlockAll || UIConfig::Instance().GetUnlockConfig().GetLevelUnlockProgress(feature) < 1) return false;
    if (!IsUnlockProgression(feature) || !Keeper().IsFirstTimeProgression(EnumName(feature))) return false;
    // The upgrade tutorial is dropped once some ship is at level 3 or higher.
    return feature != UNLOCK_UPGRADESHIP || !PlayerHasUpgrade();
}

bool CheckLiveTime::PlayerHasUpgrade() {
    const std::vector<ShipInfo>& ships = Keeper().GetListShips();
    return std::any_of(ships.begin(), ships.end(), [](const ShipInfo& ship) { return ship.level > 2; });
}
