#include "battle/display/ui_in_game.h"

COMPONENT(UIInGame)
