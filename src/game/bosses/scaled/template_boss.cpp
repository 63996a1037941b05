#include "game/bosses/framework/mob_behavior.h"

// The smallest boss: it keeps all of MobBehavior's defaults, so it swings, is stunned between its three phases and dies
// without ever attacking. Start a new boss from a copy.
class TemplateBossBehavior : public MobBehavior {
    PROPERTIES(MobBehavior)
};
COMPONENT(TemplateBossBehavior)   // dormant
