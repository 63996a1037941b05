#include "platform/graphics/sprite.h"

#include "platform/graphics/pictures.h"

void Sprite::SetPicture(std::string_view name) {
    picture = name;
    drawn = FindPicture(name, this);
}

void Sprite::Created() {
    Visual::Created();
    SetPicture(picture);
}

Box Sprite::Bounds() const { return drawn && Size() == Vec2{} ? drawn->bounds : Room(); }
void Sprite::Paint(Painter&) {}

COMPONENT(Sprite)
