#include "analytics/analytic_data_collector.h"
#include "battle/game_controller.h"
#include "core/in_game_sound.h"
#include "data/game_data.h"
#include "player/item.h"
#include "quests/quest_data_collection.h"

void Coin::ItemEffect() {
    auto* battle = GameController::Instance();
    battle->collectedGold += coinValue;
    AnalyticDataCollector::EarnGold(battle->isEndless() ? Earn_gold::endless : Earn_gold::campaign, coinValue);
    QuestDataCollection::Instance().PickGold();
    bool boosted = GameData::Instance()->dataKeeper()->GetBuffRemainTime("GOLD_BOOST") > 0;
    if (boosted) battle->collectedGold += 2 * coinValue;
    if (auto* sound = InGameSound::Instance()) sound->GetItemSound("gold");
    Item::ItemEffect();
}

COMPONENT(Coin)
