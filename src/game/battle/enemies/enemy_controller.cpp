#include "platform/scene/component.h"

// Marks a node that controls enemies.
class EnemyController : public Component {
    PROPERTIES(Component)
};

COMPONENT(EnemyController)   // dormant
