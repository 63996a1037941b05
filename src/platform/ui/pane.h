#pragma once

#include "platform/graphics/visual.h"

namespace engine {

// A plain coloured rectangle: a line, a caret, a veil. With alpha 0 it is seen through and still catches fingers.
class Pane : public Visual {
public:
    Box Bounds() const override { return Room(); }
    void Paint(Painter& painter) override;
    AUTHORED(Visual)
};

}   // namespace engine
