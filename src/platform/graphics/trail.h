#pragma once

#include <deque>
#include <string>

#include "platform/graphics/atlas.h"
#include "platform/graphics/visual.h"

namespace engine {

// What a moving thing leaves behind it: a band through the places where it has been, thinner and paler with age.
class Trail : public Visual {
public:
    float seconds = 0.4f;   // until a place is forgotten
    float width = 0.2f;     // at the node
    float endWidth = 0;
    Color endColor{1, 1, 1, 0};   // times its colour, at the oldest place

    // Forgets all places: the thing has been set somewhere else.
    void Clear() { places.clear(); }

    void Created() override;
    void Animate() override;
    Box Bounds() const override;
    void Paint(Painter& painter) override;

protected:
    void Shown() override { Clear(); }

private:
    struct Place {
        Vec2 position;
        float left;   // s
    };
    std::deque<Place> places;   // the newest first, in the world
    std::string picture;        // its upper edge lies at the node; stretched over the whole
    const Picture* drawn = nullptr;

    AUTHORED(Visual, seconds, width, endWidth, endColor, picture)
};

}   // namespace engine
