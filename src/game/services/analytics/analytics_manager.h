#pragma once

#include <map>
#include <string>

// The single entry point to the analytics service.
class AnalyticsManager {
public:
    // Time of the first launch on this device.
    static int firstOpenTime();

    static void SetUserProperty(const std::string& name, const std::string& value) { userProperties[name] = value; }
    inline static std::map<std::string, std::string> userProperties;   // as reported to the service

    static void SessionStart() {}
    static void SessionEnd(const Json& /*record*/) {}   // for the previous run
    static void Retent(int /*day*/) {}

    static void SettingExit() {}

    static void LevelStart(int /*level*/) {}
    static void SetCheckPoint(int /*number*/) {}   // in the first level
    // result is "win", "lose" or "exit"; directPointOut is "levelmap" or "ingame".
    static void LevelEnd(const std::string& /*result*/, int /*stars*/, const std::string& /*directPointOut*/) {}
    static void HardLevelEnd(const std::string& /*result*/, int /*stars*/, const std::string& /*directPointOut*/) {}
    static void CustomLevelEnd(int /*level*/, const std::string& /*result*/, int /*revives*/, bool /*isHard*/) {}

    // Rewarded video offers: shown, clicked, completed.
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
