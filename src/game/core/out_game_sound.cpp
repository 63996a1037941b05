/*
 * Only the COMPONENT line is needed here, since the class defines its methods inline.
 */
#include "game/core/out_game_sound.h"

COMPONENT(OutGameSound)
