#include "game/session/quests/quest_in_game.h"

COMPONENT(QuestInGame)
