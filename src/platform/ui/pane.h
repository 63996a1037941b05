#pragma once

#include "platform/graphics/visual.h"

namespace engine {

// A solid rectangle, such as a divider, caret or dimmer. With alpha 0 it is invisible but still blocks touches.
class Pane : public Visual {
public:
    Box Bounds() const override { return Room(); }
    void Paint(Painter& painter) override;
    AUTHORED(Visual)
};

}   // namespace engine
