#include "platform/scene/component.h"

// Marks a node as a ship's ability.
class Ability : public Component {
    PROPERTIES(Component)
};

COMPONENT(Ability)   // dormant
