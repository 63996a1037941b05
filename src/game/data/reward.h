#pragma once

#include <string>

#include "game/data/names.h"
#include "platform/io/record.h"

// An amount of one kind of item that a player gets. UIPlayerInfor::AddReward grants it, without what follows the point.
struct UIReward {
    UIReward() = default;
    // A PIECE becomes the piece of any one of the ships.
    UIReward(ITEM_NAME item, float amount);

    ITEM_NAME itemReward = ITEM_NAME::GOLD_SMALL_AMOUNT;
    float sumReward = 0;
    ITEM_TYPE itemType = ITEM_TYPE::COMMON;
    std::string BGReward;   // picture behind it
    // Percent of a draw from each kind of loot box.
    float pClassicBox = 0;
    float pRareBox = 0;
    float pEpicBox = 0;

    RECORD(itemReward, sumReward, itemType, BGReward, pClassicBox, pRareBox, pEpicBox)
};
