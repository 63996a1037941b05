#pragma once

#include "game/ui/dismissible_popup.h"

// Lists how far the daily quests have got, after a lost battle or an endless run.
class PopupQuestProgress : public DismissiblePopup<PopupQuestProgress> {
public:
    void OnCreate() override;

private:
    Node* listViewQuest = nullptr;
    PROPERTIES(DismissiblePopup, listViewQuest)
};
