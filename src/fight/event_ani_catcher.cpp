/*
 * Registers the EventAniCatcher component and adds no logic to it.
 */
#include "fight/event_ani_catcher.h"

COMPONENT(EventAniCatcher)
