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

// Whether Mesa's software renderer draws, for want of a graphics card. programs.cpp says what makes it fast.
bool IsLlvmpipe();
// OpenGL's name for the order in which textures store colours: BGRA for llvmpipe, and RGBA for graphics cards, whose
// support for BGRA varies.
uint32_t PixelFormat();
// Creates and binds an empty texture.
uint32_t CreateGlTexture(int width, int height);

// These apply to the bound texture.
void UploadRows(int width, int firstRow, int rows, uint8_t* pixels);   // RGBA; reorders them in place
void GenerateMipmaps();                                                // call once it is filled
void UseMipmaps(bool value);                                           // call before drawing with it

}   // namespace engine
