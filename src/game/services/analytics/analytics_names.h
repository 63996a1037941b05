#pragma once

// Enums that analytics events carry. They are sent by name, so renaming a value changes the reports.

// Where a player came from when a screen opened, or went when it closed.
enum class DirectPoint {
    map,
    previous_level,
    replay,
    home_ship,
    popup,
    home,
    endlevel,
    popup_sale,
    popup_special_offer,
    splash,
    backfrom_map,
    shop,
    upgrade,
    defeat_popup,
    endless,
    nav_gacha,
    nav_quest,
    nav_shop,
    nav_upgrade,
    nav_play,
};

enum class Earn_gold {
    purchase,
    subscription,
    campaign,
    endless,
    bonus,
    dailygift,
    dailyquest,
    achievement,
    viewads,
    supplyshop,
    gacha,
    supplyshop_ads,
};
enum class Earn_crystal {
    purchase,
    subscription,
    campaign,
    endless,
    dailygift,
    dailyquest,
    achievement,
    viewads,
    gacha,
};
enum class Spent_gold { upgrade, booster, supplyshop_boosters, supplyshop_classic_box, supplyshop_free_revive };
enum class Spent_crystal {
    revive_x1,
    revive_x2,
    revive_x4,
    gacha_x1,
    gacha_x5,
    supplyshop_buy_gold,
    supplyshop_buy_shippart,
    supplyshop_buy_training_card,
};
