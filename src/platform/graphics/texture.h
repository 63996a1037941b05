#pragma once

#include <memory>
#include <optional>

#include "platform/graphics/atlas.h"
#include "platform/graphics/image.h"

namespace engine {

// A picture made at run time, such as a downloaded one, for Sprite::SetTexture. It is uploaded when first drawn and
// released with its last owner. One pixel is one canvas unit.
class Texture {
public:
    // From the bytes of a PNG or JPEG file. Returns null if they are damaged or too large.
    static std::shared_ptr<const Texture> Decode(std::string_view file);

    explicit Texture(Image image);
    ~Texture();
    Texture(const Texture&) = delete;

    Vec2 Size() const { return Vec2(image.width, image.height); }
    // A rect of pixels from the top left, clamped to the picture, with its pivot in the centre.
    AtlasRegion RegionOf(Rect pixels) const;
    uint32_t Handle() const;   // needs an open window

private:
    mutable Image image;   // its pixels are dropped after the upload
    mutable uint32_t handle = 0;
};

// Creates and binds an RGBA texture with the filtering of all our pictures. `pixels` may be null.
uint32_t CreateGlTexture(int width, int height, const uint8_t* pixels);
// Call once the bound texture is filled.
void GenerateMipmaps();

}   // namespace engine
