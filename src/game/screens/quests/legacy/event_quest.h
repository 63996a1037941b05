/*
 * Turns calls from the game into events for the old quest model. Each function posts a single
 * event and keeps no state, so a listener that wants a total has to add up the posts itself. Wave,
 * ship, gold and crystal notices carry one number with the event; the others carry nothing but the
 * event's ID.
 */
#pragma once

#include "game/core/event_dispatcher.h"

// The old quest model's notices. They go to the scene's bus, not to the current quests.
struct EventQuest {
    static void NotiFinishXGameQuickMode() { PostEvent(EventID::NOTI_FINISH_XGAME_QUICKMODE); }
    static void NotiPassWaveXEndless(int wave) { PostEvent(EventID::NOTI_PASS_WAVEX_ENDLESS, wave); }
    static void NotiPassNewCampaign() { PostEvent(EventID::NOTI_PASS_NEWCAMPAIGN); }
    // The value is the ship's ID, not a number of kills.
    static void NotiKillEnemyByShip(int shipId) { PostEvent(EventID::NOTI_KILL_ENEMY_BY_SHIP, shipId); }
    static void NotiKilledXEnemyWithOverload() { PostEvent(EventID::NOTI_KILLED_XENEMY_WITH_OVERLOAD); }
    static void NotiPassXWaveWithShield() { PostEvent(EventID::NOTI_PASS_XWAVE_WITH_SHIELD); }
    static void NotiPowerUpCollected() { PostEvent(EventID::NOTI_POWER_UP_COLLECTED); }
    // The parameter makes the posted value a float even when the caller passes an int, as it does
    // for the two spending notices below.
    static void NotiGoldCollected(float amount) { PostEvent(EventID::NOTI_GOLD_COLLECTED, amount); }
    static void NotiPassLevelNotRevive() { PostEvent(EventID::NOTI_PASS_LEVEL_NOTREVIVE); }
    static void NotiGetGoodRating() { PostEvent(EventID::NOTI_GET_GOODRATING); }
    static void NotiEvolve() { PostEvent(EventID::NOTI_EVOLVE); }
    static void NotiUpgrade() { PostEvent(EventID::NOTI_UPGRADE); }
    static void NotiSpendCrystal(float amount) { PostEvent(EventID::NOTI_SPEND_CRYSTAL, amount); }
    static void NotiSpendGold(float amount) { PostEvent(EventID::NOTI_SPEND_GOLD, amount); }
    static void NotiHoaderKiller() { PostEvent(EventID::NOTI_HOADER_KILLER); }
    static void NotiEnemyKilled() { PostEvent(EventID::NOTI_ENEMY_KILLED); }
};
