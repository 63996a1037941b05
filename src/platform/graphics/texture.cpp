/*
 * Holds a decoded image until it is first drawn, then moves it to an OpenGL texture. Handle does
 * this on demand: it creates the texture, uploads the rows, builds mipmaps and frees the pixels.
 * The free functions below are its steps; those that upload or set filters act on the currently
 * bound texture, so their order matters.
 */
#include "platform/graphics/texture.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

#include <cstring>

namespace engine {

namespace {

// Needs a current GL context, without which glGetString returns null.
std::string_view DriverText(GLenum name) { return reinterpret_cast<const char*>(glGetString(name)); }

// Plain OpenGL ES 2 has mipmaps only for sizes that are powers of two, which ours are not.
bool HasMipmaps() {
    static const bool result = !DriverText(GL_VERSION).starts_with("OpenGL ES 2") ||
                               DriverText(GL_EXTENSIONS).find("GL_OES_texture_npot") != std::string_view::npos;
    return result;
}

void Premultiply(std::vector<uint8_t>& pixels) {
    for (size_t pixel = 0; pixel < pixels.size(); pixel += 4) {
        // Adding 127 rounds to the nearest value: 200 at alpha 128 becomes 100. Filtering then
        // can't pull in the colour of fully transparent texels.
        for (size_t channel = pixel; channel < pixel + 3; ++channel)
            pixels[channel] = static_cast<uint8_t>((pixels[channel] * pixels[pixel + 3] + 127) / 255);
    }
}

// Whole pixels at a time, which the compiler turns into vector instructions: up to 22 MB are uploaded in one frame.
void SwapRedAndBlue(uint8_t* pixels, size_t count) {
    for (uint8_t* end = pixels + 4 * count; pixels < end; pixels += 4) {
        uint32_t pixel = 0;
        std::memcpy(&pixel, pixels, sizeof pixel);
        // Green and alpha stay in place while the outer two swap: 0x80112233 becomes 0x80332211.
        pixel = (pixel & 0xff00ff00) | (pixel >> 16 & 0xff) | (pixel & 0xff) << 16;
        std::memcpy(pixels, &pixel, sizeof pixel);
    }
}

}   // namespace

std::shared_ptr<const Texture> Texture::Decode(std::string_view file) {
    std::optional<Image> image = Image::Decode(file);
    return image ? std::make_shared<Texture>(std::move(*image)) : nullptr;
}

Texture::Texture(Image source) : image(std::move(source)) { Premultiply(image.pixels); }

Texture::~Texture() {
    if (handle) glDeleteTextures(1, &handle);
}

AtlasRegion Texture::RegionOf(Rect pixels) const {
    Vec2 size = Size();
    auto toUv = [&](Vec2 corner) {
        return Vec2{std::clamp(corner.x / size.x, 0.0f, 1.0f), std::clamp(corner.y / size.y, 0.0f, 1.0f)};
    };
    // The bounds come from the clamped rect, so a part outside is cut off, not stretched: 80 to
    // 120 on a texture 100 wide gives a region 20 wide.
    Rect uv{toUv(pixels.min), toUv(pixels.max)};
    Vec2 half{uv.Size().x * size.x / 2, uv.Size().y * size.y / 2};
    // Holds a bare pointer, so the texture must outlive the region.
    return {.uv = uv, .bounds = {-half, half}, .onCanvas = true, .texture = this};
}

uint32_t Texture::Handle() const {
    if (handle) return handle;
    handle = CreateGlTexture(image.width, image.height);
    UploadRows(image.width, 0, image.height, image.pixels.data());
    GenerateMipmaps();
    // Assigning a new vector releases the memory, which clear() would keep.
    image.pixels = std::vector<uint8_t>();
    return handle;
}

bool IsLlvmpipe() {
    static const bool result = DriverText(GL_RENDERER).find("llvmpipe") != std::string_view::npos;
    return result;
}

uint32_t PixelFormat() { return IsLlvmpipe() ? GL_BGRA_EXT : GL_RGBA; }

// Leaves the new texture bound for the calls that follow. It sets no minifying filter, and GL's
// default needs mipmaps, so UseMipmaps must choose one where there are none.
uint32_t CreateGlTexture(int width, int height) {
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    for (GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
    const auto format = static_cast<GLint>(PixelFormat());
    // Only reserves the storage; UploadRows fills it and must use the same format.
    glTexImage2D(GL_TEXTURE_2D, 0, format, width, height, 0, PixelFormat(), GL_UNSIGNED_BYTE, nullptr);
    return texture;
}

void UploadRows(int width, int firstRow, int rows, uint8_t* pixels) {
    // Changes the caller's pixels in place, so uploading the same buffer twice would swap them
    // back.
    if (PixelFormat() == GL_BGRA_EXT) SwapRedAndBlue(pixels, size_t(width) * rows);
    // Set each time because Stencils sets it to 1.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, firstRow, width, rows, PixelFormat(), GL_UNSIGNED_BYTE, pixels);
}

void GenerateMipmaps() {
    // Call this after the last rows are uploaded, since the smaller levels are computed from them.
    if (HasMipmaps()) glGenerateMipmap(GL_TEXTURE_2D);
}

// The nearest level alone looks as good as a blend of two, and takes half the work.
void UseMipmaps(bool value) {
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, value && HasMipmaps() ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
}

}   // namespace engine
