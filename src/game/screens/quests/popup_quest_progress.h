#pragma once

#include "game/ui/singleton_layer.h"

// Lists how far the daily quests have got, after a lost battle or an endless run.
class PopupQuestProgress : public SingletonLayer<PopupQuestProgress> {
public:
    void Close_OnClick() { Close(); }

    void OnCreate() override;
    bool OnBack() override;

private:
    Node* listViewQuest = nullptr;
    METHODS(Close_OnClick)
    PROPERTIES(SingletonLayer, listViewQuest)
};
