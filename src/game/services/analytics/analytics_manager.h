#pragma once

#include <map>
#include <string>

// The one door to the analytics service.
class AnalyticsManager {
public:
    // When the game was started first on this device.
    static int firstOpenTime();

    static void SetUserProperty(const std::string& name, const std::string& value) { userProperties[name] = value; }
    inline static std::map<std::string, std::string> userProperties;   // as the service knows them

    static void SessionStart() {}
    static void SessionEnd(const Json& /*record*/) {}   // of the run before
    static void Retent(int /*day*/) {}

    static void SettingExit() {}

    static void LevelStart(int /*level*/) {}
    static void SetCheckPoint(int /*number*/) {}   // of the first level
    // "win", "lose" or "exit"; then "levelmap" or "ingame".
    static void LevelEnd(const std::string& /*result*/, int /*stars*/, const std::string& /*directPointOut*/) {}
    static void HardLevelEnd(const std::string& /*result*/, int /*stars*/, const std::string& /*directPointOut*/) {}
    static void CustomLevelEnd(int /*level*/, const std::string& /*result*/, int /*revives*/, bool /*isHard*/) {}

    // Offers of a video: shown, taken, watched.
    static void ShowAdsRevive(int /*level*/) {}
    static void ShowAdsReviveClick(int /*level*/) {}
    static void ShowAdsReviveClickComplete() {}
    static void ShowAdsBonus(int /*level*/) {}
    static void ShowAdsBonusClick(int /*level*/) {}
    static void ShowAdsBonusClickComplete() {}
    static void ShowAdsBooster(int /*level*/) {}
    static void ShowAdsBoosterClick(int /*level*/) {}
    static void ShowAdsBoosterClickComplete() {}

    static void InAppPurchase(const std::string& /*productId*/) {}
    static void InAppSelect(const std::string& /*productId*/, const std::string& /*completion*/) {}

    static void EnterHome() {}
    static void ExitHome() {}
    static void EnterMap() {}
    static void ExitMap() {}
    static void SupplyShopShowButtonOffer() {}   // the home screen shows the shop's best bargain
    static void SupplyShopShowButtonOfferClick() {}

    static void UpgradeShip(const std::string& /*shipType*/, int /*gold*/, int /*crystals*/, int /*levelBefore*/,
                            int /*levelAfter*/, const std::string& /*notEnough*/) {}
    static void EvolveShip(const std::string& /*shipType*/, int /*pieces*/, int /*crystals*/,
                           const std::string& /*rank*/, const std::string& /*notEnough*/, int /*piecesBefore*/,
                           int /*piecesAfter*/) {}
    static void UnlockShip(const std::string& /*shipType*/, const std::string& /*unlockBy*/,
                           const std::string& /*directPoint*/) {}
};
