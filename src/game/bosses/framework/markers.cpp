#include "platform/scene/node.h"

// Places in a template that boss routines look for.
class BossShootPoint : public Component {
    AUTHORED(Component)
};
class BossMinion : public Component {
    AUTHORED(Component)
};
COMPONENT(BossShootPoint)
COMPONENT(BossMinion)
