#include "platform/scene/component.h"

// Marks a node as a ship's ability. Not in use.
class Ability : public Component {
    PROPERTIES(Component)
};

COMPONENT(Ability)
