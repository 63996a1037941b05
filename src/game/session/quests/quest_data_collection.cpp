/*
 * Sends battle and hangar happenings to the quests as events through Post. The battle record
 * gathers what one event can't tell, such as a revive or a slow wave, until a finished level or a
 * lost shield turns it into events.
 */
#include "game/session/quests/quest_data_collection.h"

#include "game/data/game_data.h"
#include "game/data/upcalls.h"
#include "game/session/quests/quest_keeper.h"

void QuestDataCollection::Post(EventID event, double value) {
    // Events that arrive before GameData or its quests exist are dropped, not queued.
    QuestKeeper* quests = GameData::Instance() ? GameData::Instance()->questKeeper() : nullptr;
    if (quests && Scene::SceneName() != "SceneTestShip") quests->Count(event, static_cast<float>(value));
}

void QuestDataCollection::DisableShield() {
    battle.hasShield = false;
    Post(NOTI_PASS_XWAVE_WITH_SHIELD, battle.wavesWithShield);
}

void QuestDataCollection::PassWaveCampaignMode(float seconds) {
    PassWave();
    battle.hadSlowWave |= seconds >= IQuest::waveTimeLimit;
}

void QuestDataCollection::PassWaveEndlessMode() {
    PassWave();
    Save().SaveWavePassEndless();
    Post(NOTI_PASS_WAVEX_ENDLESS);
}

void QuestDataCollection::NotiUserPassLevel(int level) {
    // Reading a flag also clears it, so a revive or slow wave spoils only the level in which it
    // happened.
    if (!std::exchange(battle.wasRevived, false)) Post(NOTI_PASS_LEVEL_NOTREVIVE, level);
    if (!std::exchange(battle.hadSlowWave, false)) Post(NOTI_PASS_WAVE_WITH_TIME, level);
    Post(NOTI_PASS_NEWCAMPAIGN, level);
}

void QuestDataCollection::KilledEnemy() {
    Post(NOTI_ENEMY_KILLED, Save().CurrentSelectedShipId());
    if (battle.hasOverload) Post(NOTI_KILLED_XENEMY_WITH_OVERLOAD);
}

BIND_UPCALL(countUpgradeForQuests, [] { QuestDataCollection::Instance().Upgrade2Times(); })
