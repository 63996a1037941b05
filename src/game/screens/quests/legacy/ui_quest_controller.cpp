/*
 * Registers the old quest tab and a preview that opens it.
 */
#include "game/screens/quests/legacy/ui_quest_controller.h"

#include "game/ui/screen_preview.h"

COMPONENT(UIQuestController)

SCREEN_PREVIEW(.name = "old_quests", .open = PreviewPopup<UIQuestController>)
