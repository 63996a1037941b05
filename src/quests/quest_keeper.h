#pragma once

// The player's quests.
class QuestKeeper {
public:
    void LoadData() {}
    void SaveQuest() {}
    static bool isHasDailyGift() { return false; }   // one waits to be collected
};
