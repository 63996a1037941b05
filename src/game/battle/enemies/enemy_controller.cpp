#include "platform/scene/component.h"

// Marks a node that controls enemies. Not in use.
class EnemyController : public Component {
    PROPERTIES(Component)
};

COMPONENT(EnemyController)
