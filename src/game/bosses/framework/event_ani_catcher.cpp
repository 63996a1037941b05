/*
 * Registers the component that hands animation events to optional callbacks.
 */
#include "game/bosses/framework/event_ani_catcher.h"

COMPONENT(EventAniCatcher)   // dormant
