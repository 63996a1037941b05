#include "game/session/ui_player_infor.h"

#include <algorithm>

#include "game/core/event_dispatcher.h"
#include "game/core/out_game_sound.h"
#include "game/data/config/rows.h"
#include "game/data/config/ui_config.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/monetization/ads_manager.h"
#include "game/session/quests/quest_data_collection.h"
#include "game/session/quests/quest_keeper.h"
#include "platform/base/clock.h"
#include "platform/base/log.h"
#include "platform/io/preferences.h"
#include "platform/os/device.h"
#include "platform/scene/node.h"
#include "platform/scene/scene.h"

namespace {

const UpgradeShip* FindShipConfig(int shipId) { return UIConfig::Instance().GetUpgradeConfig().GetShipConfig(shipId); }

// An unknown id gives a row that allows no upgrade.
const UpgradeShip& ShipConfig(int shipId) {
    static const UpgradeShip none{.itemNamePieceForUpgrade = ITEM_NAME::NONE_ITEM, .max_level = 0, .max_evolve = 0};
    const UpgradeShip* row = FindShipConfig(shipId);
    return row ? *row : none;
}

std::string ShipType(int shipId) { return std::string(EnumName(ShipConfig(shipId).nameShip)); }

// The analytics rank for an evolve step.
const char* Rank(int evolve) { return evolve == 1 ? "B" : evolve == 2 ? "A" : "C"; }

void ChangeItem(ITEM_NAME item, int amount, bool notify) {
    Save().AddItem(EnumName(item), amount);
    if (notify) PostEvent(EventID::UpdateUI);
}

// Logs and swallows exceptions, so that a failing step doesn't block the next.
template <class Step>
void Try(const std::string& name, Step step) {
    try {
        step();
    } catch (const std::exception& error) {
        LogError(name + " Error: " + error.what());
    }
}

}   // namespace

void UIPlayerInfor::AddGold(double amount, bool notify) {
    Save().AddGold(static_cast<int>(amount));
    if (amount < 0) QuestDataCollection::Instance().SpendGold(static_cast<float>(-amount));
    if (notify) PostEvent(EventID::UpdateGoldAndRuby);
}

void UIPlayerInfor::AddCrystal(double amount) {
    Save().AddCrystal(static_cast<int>(amount));
    if (amount < 0) QuestDataCollection::Instance().SpendCrystal(static_cast<float>(-amount));
    PostEvent(EventID::UpdateGoldAndRuby);
}

void UIPlayerInfor::AddReward(ITEM_NAME item, int amount) {
    switch (item) {
        case ITEM_NAME::GOLD_SMALL_AMOUNT: return AddGold(amount);
        case ITEM_NAME::CRYSTAL_SMALL_AMOUNT:
        case ITEM_NAME::CRYSTAL_MEDIUM_AMOUNT: return AddCrystal(amount);
        case ITEM_NAME::DAMAGE_BOOST: return Save().AddBoosterGun(amount);
        case ITEM_NAME::SHIELD_BOOST: return Save().AddBoosterShield(amount);
        case ITEM_NAME::OVERLOAD_BOOST: return Save().AddBoosterOverload(amount);
        case ITEM_NAME::TRAINING_CARD: return Save().EarnTrainingCard(amount);
        case ITEM_NAME::FREE_REVIVE: return Save().AddFreeRevive(amount);
        case ITEM_NAME::SUPPLY_BOX: return Save().AddFreeSupplyBox(amount);
        case ITEM_NAME::GOLD_BOOST:
        case ITEM_NAME::HERO_VANTOR:
        case ITEM_NAME::BRAVE_PILOT:
            Save().AddBuffTime(EnumName(item), static_cast<float>(amount));   // hours
            return PostEvent(EventID::UPDATE_BUFF);
        default: return AddShipPiece(item, amount);   // pieces, parts and everything else go to the inventory
    }
}

void UIPlayerInfor::AddShipPiece(ITEM_NAME item, int amount, bool notify) {
    LogDebug("AddShipPiece=" + std::string(EnumName(item)));
    ChangeItem(item, amount, notify);
}

void UIPlayerInfor::AddShipPiece(int shipId, int amount, bool notify) {
    if (FindShipConfig(shipId)) ChangeItem(ShipConfig(shipId).itemNamePieceForUpgrade, amount, notify);
}

void UIPlayerInfor::AddTotalPayment(const std::string& productId) {
    const ProductConfig* product = UIConfig::Instance().GetIAPConfig().GetProductConfig(productId);
    if (!product) return LogError("Payment not recorded: unknown product " + productId);
    float crystals = 0;
    for (const UIReward& reward : product->listReward) {
        if (reward.itemReward == ITEM_NAME::CRYSTAL_SMALL_AMOUNT) crystals += reward.sumReward;
    }
    Save().Purchase(productId, crystals, product->price, static_cast<float>(product->sumDayExceed));
    if (OutGameSound* sounds = OutGameSound::Instance()) sounds->PurchaseSuccessful();
}

int UIPlayerInfor::GetShipLevel(int shipNumber) const { return Save().GetShipLevel(shipNumber - 1); }

float UIPlayerInfor::GetGoldForLevelUp(int shipId) const {
    return static_cast<float>(Formula::UpgradeShipCost(Save().GetShipLevel(shipId)));
}

bool UIPlayerInfor::CheckCanUpgrade(int shipId) const {
    return HasOwnShip(shipId) && GetGoldForLevelUp(shipId) <= static_cast<float>(Save().Gold());
}

bool UIPlayerInfor::HasOwnShip(int shipId) const { return Save().GetShipInfo(shipId) != nullptr; }

bool UIPlayerInfor::CanUpgradeShip(int shipId) const {
    const ShipInfo* ship = Save().GetShipInfo(shipId);
    return ship && ship->level < GetMaxLevelForEvolve(ship->evolve);
}

int UIPlayerInfor::GetShipPieceQuantity(int shipId) const {
    if (!FindShipConfig(shipId)) return 0;
    return Save().GetItemQuantity(EnumName(ShipConfig(shipId).itemNamePieceForUpgrade));
}

float UIPlayerInfor::GetPowerAfterUpLevelShip(int shipId, int level, int evolve) const {
    return Formula::GetShipPower(level, evolve, Formula::GetShipRarityMod(shipId));
}

bool UIPlayerInfor::UpgradeShip(int shipId, bool free) {
    if (!HasOwnShip(shipId)) return false;
    int price = Formula::UpgradeShipCost(Save().GetShipLevel(shipId)), level = Save().GetShipLevel(shipId);
    if (!free && price > Save().Gold()) {
        AnalyticsManager::UpgradeShip(ShipType(shipId), price, 0, level, level, "gold");
        return false;
    }
    if (level >= ShipConfig(shipId).max_level) return false;
    Save().UpgradeShip(shipId);
    if (!free) AddGold(-price);
    PostEvent(EventID::UpdateUI);
    AnalyticDataCollector::UpgradeShip(price, 0);
    AnalyticsManager::UpgradeShip(ShipType(shipId), price, 0, level, level + 1, "");
    return true;
}

bool UIPlayerInfor::EvolveShip(int shipId) {
    if (!HasOwnShip(shipId)) return false;
    int evolve = Save().GetShipEvolve(shipId), price = Formula::GetPieceCostToEvolveShip(evolve + 1);
    int held = GetShipPieceQuantity(shipId), reported = ShipConfig(shipId).num_peice_to_evole;
    if (held < price || evolve >= ShipConfig(shipId).max_evolve) {
        AnalyticsManager::EvolveShip(ShipType(shipId), Rank(evolve));
        return false;
    }
    AddShipPiece(shipId, -price);
    Save().EvolveShip(shipId);
    PostEvent(EventID::UpdateUI);
    QuestDataCollection::Instance().EvolveShip();
    AnalyticDataCollector::EvolveShip(0, 0, reported);
    AnalyticsManager::EvolveShip(ShipType(shipId), Rank(evolve + 1));
    return true;
}

bool UIPlayerInfor::UnlockShip(int shipId) {
    int price = ShipConfig(shipId).num_peice_to_unlock;
    if (HasOwnShip(shipId) || GetShipPieceQuantity(shipId) < price) return false;
    DOUnlockShip(shipId);
    AddShipPiece(shipId, -price);
    PostEvent(EventID::UpdateUI);
    AnalyticDataCollector::UnlockShip(0, 0, price);
    bool afterDefeat = AnalyticDataCollector::upgradeDirectPoint == DirectPoint::defeat_popup;
    AnalyticsManager::UnlockShip(ShipType(shipId), afterDefeat ? "popup" : "upgrade_screen");
    return true;
}

const ShipInfo* UIPlayerInfor::DOUnlockShip(int shipId) {
    const ShipInfo* owned = Save().GetShipInfo(shipId);
    return owned || !FindShipConfig(shipId) ? owned : Save().UnlockShip(shipId, ShipConfig(shipId).nameShip);
}

std::string UIPlayerInfor::GetSpBgItemPieceShipFromItem(ITEM_NAME item) const {
    for (const ShipInfo& ship : Save().GetListShips()) {
        if (ShipConfig(ship.shipId).itemNamePieceForUpgrade != item) continue;
        return UIConfig::Instance().GetUpgradeConfig().GetSpriteBackForEvole(ship.evolve);
    }
    return UIConfig::Instance().GetItemConfig().GetSpriteBgItem(item);
}

bool UIPlayerInfor::CheckStarRequire(int level) const {
    return Save().TotalStar() >= Static::GetStarLevelRequirement(level);
}

bool UIPlayerInfor::isInGame() const {
    const std::string& scene = Scene::SceneName();
    return scene == "SceneInGame" || scene == "SceneEndless" || scene == "SceneHardMode";
}

void UIPlayerInfor::DoUpLevelSkill(int skillId) {
    const UpgradeTraining* row = UIConfig::Instance().GetUpgradeConfig().GetSkillConfig(skillId);
    OwnedSkill* skill = FindRow(_playerData.listSkill, &OwnedSkill::idSkill, skillId);
    if (!row || !skill || skill->level >= row->max_level) return;
    if (row->base_gold_to_up_level > static_cast<float>(Save().Gold())) return;
    ++skill->level;
    _playerData.SaveSkill();
    GameData::Instance()->SaveUserData();   // before the payment reaches the disk
    AddGold(-row->base_gold_to_up_level);
    PostEvent(EventID::UpdateUI);
}

void UIPlayerInfor::UnlockSkill(int skillId) {
    const UpgradeTraining* row = UIConfig::Instance().GetUpgradeConfig().GetSkillConfig(skillId);
    if (!row || FindRow(_playerData.listSkill, &OwnedSkill::idSkill, skillId)) return;
    _playerData.listSkill.push_back(
        {.nameSkill = row->nameSkill, .idSkill = skillId, .power = row->base_power, .level = 1, .num_upgrade = 1});
    _playerData.SaveSkill();
    PostEvent(EventID::UpdateUI);
}

void UIPlayerInfor::SetActiveBoost(BOOSTER_TYPE type, bool status) {
    bool* flags[] = {&isShieldBoostActived, &isOverloadBoostActived, &isGunBoostActived};
    *flags[static_cast<size_t>(type)] = status;
    bool listed = std::ranges::find(listBoosterUsed, type) != listBoosterUsed.end();
    if (status && !listed) listBoosterUsed.push_back(type);
    if (!status) std::erase(listBoosterUsed, type);
}

void UIPlayerInfor::Init() {
    curModePlay = MODE_PLAY::HOME;
    curTab = TAB_TYPE::TAB_PLAY;
    currentLevel = 1;
    Save().NewSession();
    _playerData.LoadUserData();
    AnalyticsManager::Init();
    AnalyticDataCollector::StartNewSession();
    if (GameData::Instance()->NodeHasKey("sessionenddata")) {
        AnalyticsManager::SessionEnd(GameData::Instance()->GetNode("sessionenddata"));
    }
    AnalyticsManager::SessionStart();
    ReportAnalytics();
}

void UIPlayerInfor::ReportAnalytics() {
    float paid = Save().GetTotalPayment();
    int64_t age = int64_t{Clock::Seconds()} - AnalyticsManager::firstOpenTime();   // s
    int days = static_cast<int>(age / Clock::secondsPerDay);
    AnalyticsManager::SetUserProperty("country", DeviceLanguage());
    AnalyticsManager::SetUserProperty("payType", paid >= 10  ? "whale"
                                                 : paid >= 5 ? "dolphin"
                                                 : paid >= 2 ? "minnow"
                                                             : "free");
    AnalyticsManager::SetUserProperty("retentType", std::to_string(days));

    std::string key = "retent_d" + std::to_string(days);
    bool isMilestone = days == 1 || days == 3 || days == 7 || days == 14 || days == 30;
    if (isMilestone && Preferences::Get(key, 0) == 0) {
        AnalyticsManager::Retent(days);
        Preferences::Set(key, 1);
    }
    CountPlayDay();
    AnalyticsManager::SetUserProperty("daysPlayed", std::to_string(Preferences::Get("totalPlayDay", 0)));
    AnalyticsManager::SetUserProperty("lastGame", std::to_string(Save().LastPlayedLevel()));
    AnalyticsManager::SetUserProperty("maxLevel", std::to_string(Save().GetLevelMaxCurrent(false)));
}

void UIPlayerInfor::CountPlayDay() {
    if (int64_t{Clock::Midnight()} - Preferences::Get("lastplayedday", 0) < Clock::secondsPerDay) return;
    Preferences::Set("totalPlayDay", Preferences::Get("totalPlayDay", 0) + 1);
    Preferences::Set("lastplayedday", Clock::Midnight());
}

// The app may be killed in the background, so save the session now.
void UIPlayerInfor::OnFocusChange(bool focused) {
    if (!focused && !AdsManager::ShowingAds()) SaveSession();
}

void UIPlayerInfor::SaveSession() {
    // Before the save is loaded there is nothing to keep, and the files on disk are the only copy.
    if (!LoadedSave()) return;
    Try("EndSession", [] { AnalyticDataCollector::EndSession(); });
    Try("SaveUserData", [] { GameData::Instance()->SaveUserData(); });
    if (QuestKeeper* quests = GameData::Instance()->questKeeper()) quests->SaveQuest();
    AnalyticsManager::Flush();
}

COMPONENT(UIPlayerInfor)
