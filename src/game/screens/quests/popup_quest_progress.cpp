/*
 * Fills the popup with one row for each daily quest that is not an ADS quest, in the order of the
 * session's list. The rows are written once, when the popup is created, and do not follow later
 * progress.
 */
#include "game/screens/quests/popup_quest_progress.h"

#include "game/data/game_data.h"
#include "game/screens/quests/quest_style.h"
#include "game/session/quests/quest_keeper.h"
#include "game/ui/screen_preview.h"
#include "platform/ui/progress_bar.h"

// A row of the popup.
class ItemQuestProgression : public Component {
public:
    // Copies what it needs from the quest and keeps no reference to it. The bar moves to its
    // value, while the texts and colours change at once.
    void SetContent(const IQuest& quest) {
        txt_quest_name->text = quest.RequirementText();
        txt_prog->text = quest.ProgressText();
        progSlider->AnimateTo(quest.Fraction());
        StyleQuestProgress(*fill, *txt_prog, quest.isFinish);
    }

private:
    Text *txt_quest_name = nullptr, *txt_prog = nullptr;
    ProgressBar* progSlider = nullptr;
    Sprite* fill = nullptr;
    PROPERTIES(Component, txt_quest_name, txt_prog, progSlider, fill)
};

void PopupQuestProgress::OnCreate() {
    // The base class does its own setup before the rows are added.
    DismissiblePopup::OnCreate();
    for (const IQuest& quest : Quests().listDailyQuest) {
        if (quest.IsKind(QUEST_TYPE2::ADS)) continue;
        Instantiate("UI/Menu/QuestProgressRow", listViewQuest)->Get<ItemQuestProgression>()->SetContent(quest);
    }
}

COMPONENT(ItemQuestProgression)
COMPONENT(PopupQuestProgress)

SCREEN_PREVIEW(.name = "quest_progress", .open = PreviewPopup<PopupQuestProgress>)
