#include "platform/graphics/sprite.h"

#include "platform/graphics/pictures.h"
#include "platform/scene/time.h"

namespace engine {

void Sprite::SetPicture(std::string_view name) {
    if (drawn && name == picture) return;
    picture = name;
    drawn = FindPicture(name, this);
}

void Sprite::Created() {
    Visual::Created();
    SetPicture(std::string(picture));
}

Box Sprite::Bounds() const { return drawn && Size() == Vec2{} ? drawn->bounds : Room(); }

void Sprite::Paint(Painter& painter) {
    if (!drawn) return;
    Box box = Bounds();
    // Mirror about the node's origin.
    if (flipX) painter.place.right = -painter.place.right;
    if (flipY) painter.place.up = -painter.place.up;
    if (tiled) {
        float time = GetNode()->IsRealTime() ? Time::RealNow() : Time::Now();
        return painter.DrawTiled(*drawn, box, scroll * time);
    }
    if (keepsShape) {
        Vec2 naturalSize = drawn->bounds.Size();
        Vec2 size = naturalSize * std::min(box.Size().x / naturalSize.x, box.Size().y / naturalSize.y);
        box = {box.Middle() - size * 0.5f, box.Middle() + size * 0.5f};
    }
    painter.Draw(*drawn, box, fill, share);
}

COMPONENT(Sprite)

}   // namespace engine
