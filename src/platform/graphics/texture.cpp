#include "platform/graphics/texture.h"

#include <GLES2/gl2.h>

namespace engine {

namespace {

// Plain OpenGL ES 2 has mipmaps only for sizes that are powers of two, which ours are not.
bool HasMipmaps() {
    static const bool result = [] {
        auto text = [](GLenum name) { return std::string_view(reinterpret_cast<const char*>(glGetString(name))); };
        return !text(GL_VERSION).starts_with("OpenGL ES 2") ||
               text(GL_EXTENSIONS).find("GL_OES_texture_npot") != std::string_view::npos;
    }();
    return result;
}

void Premultiply(std::vector<uint8_t>& pixels) {
    for (size_t pixel = 0; pixel < pixels.size(); pixel += 4) {
        for (size_t channel = pixel; channel < pixel + 3; ++channel)
            pixels[channel] = static_cast<uint8_t>((pixels[channel] * pixels[pixel + 3] + 127) / 255);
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
    Rect uv{toUv(pixels.min), toUv(pixels.max)};
    Vec2 half{uv.Size().x * size.x / 2, uv.Size().y * size.y / 2};
    return {.uv = uv, .bounds = {-half, half}, .onCanvas = true, .texture = this};
}

uint32_t Texture::Handle() const {
    if (handle) return handle;
    handle = CreateGlTexture(image.width, image.height, image.pixels.data());
    GenerateMipmaps();
    image.pixels = std::vector<uint8_t>();
    return handle;
}

uint32_t CreateGlTexture(int width, int height, const uint8_t* pixels) {
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    // Mipmaps, for sprites that are drawn scaled down.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, HasMipmaps() ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    for (GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    return texture;
}

void GenerateMipmaps() {
    if (HasMipmaps()) glGenerateMipmap(GL_TEXTURE_2D);
}

}   // namespace engine
