/*
 * Draws one atlas region, found by name or made from a run-time texture. `region` is what gets
 * drawn in both cases, and `textureRegion` is set only for the second, where it owns the region.
 */
#include "platform/graphics/sprite.h"

#include "platform/graphics/regions.h"
#include "platform/graphics/texture.h"

namespace engine {

void Sprite::SetPicture(std::string_view name) {
    if (region && !textureRegion && name == picture) return;
    textureRegion.reset();
    picture = name;
    region = FindRegion(name, this);
}

void Sprite::SetTexture(std::shared_ptr<const Texture> texture, std::optional<Rect> pixels) {
    SetPicture("");
    if (!texture) return;
    // The region holds a bare pointer to its texture, so both go into one shared object.
    // `textureRegion` points to the region but keeps the pair alive.
    auto owner = std::make_shared<std::pair<AtlasRegion, std::shared_ptr<const Texture>>>(
        texture->RegionOf(pixels.value_or(Rect{{}, texture->Size()})), texture);
    textureRegion = {owner, &owner->first};
    region = textureRegion.get();
}

void Sprite::OnCreate() {
    Visual::OnCreate();
    // Passes a copy, since SetPicture assigns to `picture` while reading its argument.
    if (!textureRegion) SetPicture(std::string(picture));
}

Rect Sprite::Bounds() const { return region && Size() == Vec2{} ? region->bounds : LocalRect(); }

void Sprite::Paint(Painter& painter) {
    if (!region) return;
    Rect box = Bounds();
    // Mirror about the node's origin.
    if (flipX) painter.transform.right = -painter.transform.right;
    if (flipY) painter.transform.up = -painter.transform.up;
    // Tiling ignores the fill mode and keepAspect.
    if (tiled) return painter.DrawTiled(*region, box, {Phase(scroll.x), Phase(scroll.y)});
    if (keepAspect) {
        Vec2 naturalSize = region->bounds.Size();
        // The smaller ratio wins: 100 x 50 in a box of 50 x 50 becomes 50 x 25, centred.
        Vec2 size = naturalSize * std::min(box.Size().x / naturalSize.x, box.Size().y / naturalSize.y);
        box = {box.Center() - size * 0.5f, box.Center() + size * 0.5f};
    }
    painter.Draw(*region, box, fill, fillAmount);
}

COMPONENT(Sprite)

}   // namespace engine
