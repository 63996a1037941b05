#pragma once

// The tabs of the home screen.
enum class TAB_TYPE {
    TAB_PLAY,
    TAB_UPGRADE,
    TAB_QUEST,
    TAB_GACHA,
    TAB_EMPTY,
    TAB_SETTING,
    TAB_SHOP,
    TAB_LEADERBOARD,
};
