/*
 * Registers both battles as components, so that prefabs can name them.
 */
#include "harness/empty_battle.h"

COMPONENT(EmptyBattle)
COMPONENT(QuietBattle)
