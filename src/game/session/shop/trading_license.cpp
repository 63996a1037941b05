#include "game/session/shop/trading_license.h"

#include "game/data/game_data.h"
#include "game/session/shop/grant.h"

constexpr float goldPerDay = 1000;

std::vector<UIReward> TradingLicense::GoodsFor(int dayCount) {
    auto count = static_cast<float>(dayCount);
    return {{ITEM_NAME::SUPPLY_BOX, count},
            {ITEM_NAME::FREE_REVIVE, count},
            {ITEM_NAME::GOLD_SMALL_AMOUNT, count * goldPerDay}};
}

std::vector<UIReward> TradingLicense::Start() {
    std::vector<UIReward> owed = Claim();   // the new period would erase it
    Save().CreateSubscriptionPackPurchaseTime();
    return owed;
}

std::vector<UIReward> TradingLicense::Claim() {
    DataKeeper& save = Save();
    int owed = save.NumberDayBonusSubscriptionPack();
    if (owed < 1) return {};
    save.SetDayBonusSubscriptionPackWhenReceved();
    std::vector<UIReward> goods = GoodsFor(owed);
    for (const UIReward& reward : goods) Grant(reward);
    return goods;
}
