/*
 * Turns the saved training levels and the boosters chosen before the battle into the fields that
 * the power-up code reads. Start calls SetPilotTraining and then, in modes that allow boosters,
 * SetBooster. The boosters stay pending as flags until FlyInDone calls UseBooster, which records
 * them and applies them one after another in a coroutine.
 */
#include "game/battle/hud/ui_in_game.h"
#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/magnet.h"
#include "game/battle/player/ship_controller.h"
#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/services/analytics/analytic_in_game.h"
#include "game/session/quests/quest_data_collection.h"
#include "game/session/ui_player_infor.h"

// Each training track has three levels, whose bonuses accumulate.
void ShipController::SetPilotTraining() {
    DataKeeper& keeper = Save();
    auto* battle = GameController::Instance();

    int gun = keeper.GetGunUpgradeLevel();
    // At gun level 2, for example, the cap is 5 and the percentage 4, but a gun upgrade does not
    // yet start an overload.
    maxPowerUp = gun >= 1 ? 5 : 4;
    powerUpDamagePercento = gun >= 2 ? 4 : 0;
    activeOverloadWhenGetGunUpgrade = gun >= 3;
    UINaviInGame::Instance()->SetPowerBarCount();

    int overload = keeper.GetOverloadLevel();
    overloadDuration = overload >= 1 ? 7.2f : 6;
    overloadDamageMultiply = 1;
    ableToStrikeLightning = overload >= 3;

    int shield = keeper.GetShieldLevel();
    shieldDuration = shield >= 1 ? 22.5f : 15;
    shieldDurationAfterBroken = shield >= 2 ? 3 : 2;
    gainShieldOnRevive = shield >= 3;

    int missile = keeper.GetMissileLevel();
    missileDamageMultiply = missile >= 1 ? 1.25f : 1;
    missileCount = missile >= 2 ? 8 : 6;
    missileDoSplashDamage = missile >= 3;

    int wealth = keeper.GetWealthLevel();
    magnetDefaultRadius = wealth >= 1 ? 1.56f : 1.2f;
    // The magnet starts at the trained radius. CancelMagnet goes back to the same field, so a
    // change to the radius has to be stored there as well.
    magnet->magnetRange = magnetDefaultRadius;
    battle->dropItemPauseCountDownWhileWaveEnd = true;
    battle->dropItemDisappearRate = wealth >= 2 ? 0.7f : 1;
    if (wealth >= 3) battle->SetDropRate(6, 4.8f);
    else battle->SetDropRate(5, 4);

    int drones = keeper.GetDroneTrainingLevel();
    droneDamageMultiplier = drones >= 1 ? 1.15f : 1;
    overloadEffectDrone = drones >= 2;
    gunUpgradeEffectDrone = drones >= 3;
}

void ShipController::SetBooster() {
    const UIPlayerInfor& player = *UIPlayerInfor::Instance();
    // These are copies, so applying a booster clears the controller's flag and leaves the player's
    // choice untouched.
    gunBooster = player.isGunBoostActived;
    overloadBooster = player.isOverloadBoostActived;
    shieldBooster = player.isShieldBoostActived;
}

void ShipController::UseBooster() {
    // Not in SetBooster, which runs before the controller starts the battle's record.
    AnalyticInGame::record.booster_gunupgrade |= gunBooster;
    AnalyticInGame::record.booster_overload |= overloadBooster;
    AnalyticInGame::record.booster_shield |= shieldBooster;
    StartCoroutine(ApplyBooster());
}

Coroutine ShipController::ApplyBooster() {
    // Two gun levels, half a second apart. PowerUp knows nothing of boosters, so the flag is
    // cleared here.
    if (gunBooster) {
        ShowItemText("txt_booster_gun");
        PowerUp();
        co_await Seconds(0.5f);
        PowerUp();
        gunBooster = false;
        QuestDataCollection::Instance().UseBoosterAchivements();
    }
    if (overloadBooster) {
        co_await Seconds(0.5f);
        // OverLoad reads overloadBooster to choose the longer duration and then clears it, so the
        // flag must still be set at this call. ShieldUp does the same with shieldBooster.
        OverLoad();
        ShowItemText("txt_booster_overload");
        QuestDataCollection::Instance().UseBoosterAchivements();
    }
    if (shieldBooster) {
        co_await Seconds(0.5f);
        ShowItemText("txt_booster_shield");
        ShieldUp();
        QuestDataCollection::Instance().UseBoosterAchivements();
    }
}

void ShipController::ShowItemText(const std::string& key) {
    UIInGame::Instance()->ShowGetItemText(UILocalization::GetLocalizedValue(key), GetNode()->WorldPosition());
    // The style is chosen by the key and not by the translated text, so it does not depend on the
    // language.
    UIInGame::Instance()->SetTextStyleItemText(key);
}
