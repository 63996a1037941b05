#include "quests/quest_in_game.h"

COMPONENT(QuestInGame)
