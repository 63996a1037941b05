#include "game/battle/modes/game_controller.h"
#include "game/battle/player/pickups/item.h"
#include "game/core/in_game_sound.h"
#include "game/data/game_data.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/session/quests/quest_data_collection.h"

void Coin::ItemEffect() {
    auto* battle = GameController::Instance();
    battle->collectedGold += coinValue;
    AnalyticDataCollector::EarnGold(battle->isEndless() ? Earn_gold::endless : Earn_gold::campaign, coinValue);
    QuestDataCollection::Instance().PickGold();
    bool boosted = Save().GetBuffRemainTime("GOLD_BOOST") > 0;
    if (boosted) battle->collectedGold += 2 * coinValue;
    if (auto* sound = InGameSound::Instance()) sound->GetItemSound("gold");
    Item::ItemEffect();
}

COMPONENT(Coin)
