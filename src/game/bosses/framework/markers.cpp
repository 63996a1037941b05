#include "platform/scene/node.h"

// Marker components that boss coroutines look up in a prefab.
class BossShootPoint : public Component {
    PROPERTIES(Component)
};
class BossMinion : public Component {
    PROPERTIES(Component)
};
COMPONENT(BossShootPoint)
COMPONENT(BossMinion)
