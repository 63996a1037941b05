#pragma once

// The player's quests.
class QuestKeeper {
public:
    void LoadData() {}
    void SaveQuest() {}
};
