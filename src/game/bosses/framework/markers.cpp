#include "platform/scene/node.h"

// Marker components that boss coroutines look up in a prefab.
class BossShootPoint : public Component {
    AUTHORED(Component)
};
class BossMinion : public Component {
    AUTHORED(Component)
};
COMPONENT(BossShootPoint)
COMPONENT(BossMinion)
