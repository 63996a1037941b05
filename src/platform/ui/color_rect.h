#pragma once

#include "platform/graphics/visual.h"

namespace engine {

// A solid rectangle, such as a divider, caret or dimmer. With alpha 0 it is invisible but still blocks touches.
class ColorRect : public Visual {
public:
    Rect Bounds() const override { return LocalRect(); }
    void Paint(Painter& painter) override;
    PROPERTIES(Visual)
};

}   // namespace engine
