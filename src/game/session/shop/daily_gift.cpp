/*
 * Pays the calendar gift of the day and then removes the login quest that marked it as due. Claim
 * resolves the item, grants it and counts it before it touches the quest.
 */
#include "game/session/shop/daily_gift.h"

#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/session/quests/quest_keeper.h"
#include "game/session/random_reward.h"
#include "game/session/shop/grant.h"

namespace {

constexpr int epicDay = 14;   // its random piece is of an epic ship

const DailyGiftCFG* TodaysGift() { return UIConfig::Instance().GetDailyGiftConfig().GetGiftConfig(DailyGift::Day()); }

}   // namespace

int DailyGift::Day() { return Save().GetCurDayDailyGift(); }

bool DailyGift::CanClaim() { return Quests().isHasDailyGift && Quests().GetQuest("LOGIN") && TodaysGift(); }

std::optional<UIReward> DailyGift::Claim(const std::function<void()>& finishQuest) {
    if (!CanClaim()) return {};
    ITEM_NAME item = TodaysGift()->nameReward;
    if (item == ITEM_NAME::PIECE) item = Day() == epicDay ? ITEM_NAME::RANDOM_EPIC_SHIP : ITEM_NAME::RANDOM_RARE_SHIP;
    UIReward gift(DrawReward(item), std::trunc(TodaysGift()->sumReward));
    Grant(gift, Earn_gold::dailygift, Earn_crystal::dailygift);
    // Comes after the last use of Day and TodaysGift, because counting a gift can move them on.
    Save().SaveCountReceiveDailiGift();
    if (finishQuest) finishQuest();
    // Does nothing if finishQuest has already claimed and removed the quest.
    Quests().RemoveDailyGiftQuest();   // saves the quests together with the gift
    return gift;
}
