#pragma once

#include "platform/scene/component.h"

// An authoring aid: switches off the particles of the children with "Duoi" in their name, and all particles below them.
class FixParticle : public Component {
public:
    void Fix();

    METHODS(Fix)
    PROPERTIES(Component)
};
