#pragma once

// Events for EventDispatcher. A type in the comment is that of the event's value.
enum class EventID {
    None,
    WaveEnd,   // no enemy is left
    EnemyDie,
    ConfigLoaded,
    UpdateUI,   // pieces, ships, drones or skills have changed
    UpdateQuest,
    UpdateGoldAndRuby,
    ShipInPosition,   // for the first level's tutorial
    EnemyInFormation,
    HasFinishQuest,   // bool: a quest reward can be claimed

    // Quest events, posted on the quests' own bus.
    NOTI_FINISH_XGAME_QUICKMODE,
    NOTI_PASS_WAVEX_ENDLESS,
    NOTI_PASS_NEWCAMPAIGN,   // int
    NOTI_KILL_ENEMY_BY_SHIP,
    NOTI_KILLED_XENEMY_WITH_OVERLOAD,
    NOTI_PASS_XWAVE_WITH_SHIELD,   // float
    NOTI_POWER_UP_COLLECTED,
    NOTI_GOLD_COLLECTED,
    NOTI_PASS_LEVEL_NOTREVIVE,   // int
    NOTI_GET_GOODRATING,         // int
    NOTI_EVOLVE,
    NOTI_UPGRADE,
    NOTI_SPEND_CRYSTAL,   // float
    NOTI_SPEND_GOLD,      // float
    NOTI_HOADER_KILLER,
    NOTI_ENEMY_KILLED,   // int
    NOTI_BOSS_KILLED,
    NOTI_MINI_BOSS_KILLED,
    NOTI_PASS_WAVE_WITH_TIME,   // int

    NOTI_HIDE_TOOL_TIP,
    UPDATE_BUFF,
    CHANGE_SHIP,
    NOTI_CAN_EVOLVE,
    SHIELD_UP,
    SHIELD_OFF,
    SHIP_IN,
    SHIP_READY,   // also after a revive
    CHANGE_LANG,
    NOTI_FREE_SUPPLY_BOX,   // bool: one can be opened
    REVIVE_SHIP,            // bool

    // More quest events.
    USE_BOOSTER_ACHIVEMENTS,
    TOTAL_LEVEL_SHIP_ACHIEVEMENTS,   // float, like the next four
    GET_STAR_ACHIEVEMENTS,
    COLLECTION_SHIP_ACHIEVEMENTS,
    PASS_X_CAMPAIGN_ACHIEVEMENTS,
    PASS_WAVE_X_ENDLESS_ACHIEVEMENTS,

    LOGIN_FB_SUCCESS,
    DIVE_END,   // BaseEnemy*
    SET_INFO_PILOT,
    UPDATE_STATE_TUTORIAL,
    COMPLETE_A_DAILY_QUEST,   // float; quest event
    CHANGE_BG_HARD_MODE,
    CHANGE_BG_NORMAL,
    COLLECTION_DRONE_ACHIEVEMENTS,   // float; quest event, like the next two
    PASS_X_CAMPAIGN_HARD_ACHIEVEMENTS,
    TOTAL_LEVEL_DRONE_ACHIEVEMENTS,
    CREATE_NEW_DAILY_QUEST,
    LOGOUT_FB_SUCCESS,
    LoadAvatarDone,
    LoadFlagDone,
};
