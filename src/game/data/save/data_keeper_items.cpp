#include "game/data/config/rows.h"
#include "game/data/game_data.h"
#include "game/data/save/data_keeper.h"
#include "game/data/save/save_repair.h"
#include "platform/base/clock.h"
#include "platform/base/log.h"

bool DataKeeper::ChangeBalance(int& balance, int value, const char* failureMessage) {
    int64_t newBalance = int64_t{balance} + value;
    if (value < 0 && newBalance < 0) {
        LogDebug(failureMessage);
        return false;
    }
    balance = static_cast<int>(std::min<int64_t>(newBalance, INT32_MAX));
    SaveSoon();
    FakePlayerDataInfo();
    return true;
}

void DataKeeper::ChangeCount(int& count, int value) {
    count = static_cast<int>(std::min<int64_t>(int64_t{count} + value, maxCount));
    SaveSoon();
}

bool DataKeeper::AddGold(int value) { return ChangeBalance(playerData.gold, value, "Not Enough Gold"); }
bool DataKeeper::AddCrystal(int value) { return ChangeBalance(playerData.crystal, value, "Not Enough Crystal"); }

void DataKeeper::FakePlayerDataInfo() const {
    GameData::Instance()->AddValue("crystal", playerData.crystal);
    GameData::Instance()->AddValue("gold", playerData.gold);
}

const ItemInfo* DataKeeper::GetItemInfo(std::string_view itemName) const {
    return FindRow(playerData.itemInfos, &ItemInfo::itemName, itemName);
}

int DataKeeper::GetItemQuantity(std::string_view itemName) const {
    const ItemInfo* item = GetItemInfo(itemName);
    return item ? item->quantity : 0;
}

void DataKeeper::AddItem(std::string_view itemName, int quantity) {
    ChangeCount(FindOrAdd(playerData.itemInfos, &ItemInfo::itemName, itemName).quantity, quantity);
}

void DataKeeper::SetItemQuantity(std::string_view itemName, int quantity) {
    FindOrAdd(playerData.itemInfos, &ItemInfo::itemName, itemName).quantity = quantity;
}

int DataKeeper::GetNumberItemRemainSupplyShop(ITEM_NAME itemName) const {
    switch (itemName) {
        case ITEM_NAME::CRYSTAL_SMALL_AMOUNT: return Crystal();
        case ITEM_NAME::GOLD_SMALL_AMOUNT: return Gold();
        case ITEM_NAME::DAMAGE_BOOST: return BoosterGunCount();
        case ITEM_NAME::SHIELD_BOOST: return BoosterShieldCount();
        case ITEM_NAME::OVERLOAD_BOOST: return BoosterOverloadCount();
        case ITEM_NAME::TRAINING_CARD: return TrainingCardAmount();
        case ITEM_NAME::FREE_REVIVE: return FreeRevive();
        case ITEM_NAME::SUPPLY_BOX: return GetNumberSupplyBox();
        default: return GetItemQuantity(EnumName(itemName));
    }
}

const BuffInfo* DataKeeper::GetBuffInfo(std::string_view buffName) const {
    return FindRow(playerData.buffInfos, &BuffInfo::buffName, buffName);
}

void DataKeeper::ResetBuff(std::string_view buffName) {
    FindOrAdd(playerData.buffInfos, &BuffInfo::buffName, buffName) = {.buffName = std::string(buffName)};
    SaveSoon();
}

void DataKeeper::AddBuffTime(std::string_view buffName, float hour) {
    BuffInfo& buff = FindOrAdd(playerData.buffInfos, &BuffInfo::buffName, buffName);
    const int now = Clock::Seconds();
    const auto seconds = static_cast<int64_t>(hour * 60 * 60);
    if (buff.expireTime < now) buff.startTime = buff.expireTime = now;
    for (int* time : {&buff.expireTime, &buff.totalBuffTime})
        *time = static_cast<int>(std::min(*time + seconds, maxNumber));
    SaveSoon();
}

int DataKeeper::GetBuffRemainTime(std::string_view buffName) const {
    const BuffInfo* buff = GetBuffInfo(buffName);
    // A clock that is behind the start adds no time.
    return buff ? std::max(buff->expireTime - std::max(Clock::Seconds(), buff->startTime), 0) : 0;
}

float DataKeeper::GetBuffRemainHour(std::string_view buffName) const {
    return static_cast<float>(GetBuffRemainTime(buffName)) / 60 / 60;
}

float DataKeeper::GetBuffRemainPercentage(std::string_view buffName) const {
    const BuffInfo* buff = GetBuffInfo(buffName);
    if (!buff) return 0;
    return static_cast<float>(GetBuffRemainTime(buffName)) / static_cast<float>(buff->expireTime - buff->startTime);
}

void DataKeeper::AddBoosterShield(int value) { ChangeCount(playerData.booster.shieldBoosterCount, value); }
void DataKeeper::AddBoosterOverload(int value) { ChangeCount(playerData.booster.overloadBoosterCount, value); }
void DataKeeper::AddBoosterGun(int value) { ChangeCount(playerData.booster.gunBoosterCount, value); }
void DataKeeper::ConsumeShieldBooster(int value) { AddBoosterShield(-std::min(value, BoosterShieldCount())); }
void DataKeeper::ConsumeOverloadBooster(int value) { AddBoosterOverload(-std::min(value, BoosterOverloadCount())); }
void DataKeeper::ConsumeGunBooster(int value) { AddBoosterGun(-std::min(value, BoosterGunCount())); }

void DataKeeper::AddFreeRevive(int value) { ChangeCount(playerData.numberFreeRevive, value); }
void DataKeeper::AddFreeSupplyBox(int value) { ChangeCount(playerData.numberFreeSupplyBox, value); }

void DataKeeper::SetStackPurchaseBonusDamage(float value) {
    playerData.stackPurchaseBonusDamage = value;
    SaveSoon();
}
