#include "platform/graphics/window.h"

#include <GLES2/gl2.h>
#include <SDL.h>
#include <png.h>

#include "platform/base/log.h"
#include "platform/scene/stage.h"

namespace engine {

namespace {

SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
bool isOffscreen = false;   // then pictures of any size are drawn in a buffer of our own
GLuint buffer = 0, bufferTexture = 0;
int width = 720, height = 1280;

void MakeBuffer() {
    if (!buffer) {
        glGenFramebuffers(1, &buffer);
        glGenTextures(1, &bufferTexture);
    }
    glBindTexture(GL_TEXTURE_2D, bufferTexture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, bufferTexture, 0);
}

bool Fail(const std::string& what) {
    LogFault(what + ": " + SDL_GetError());
    return false;
}

}   // namespace

bool Window::Open(const std::string& title, int newWidth, int newHeight) {
    width = newWidth;
    height = newHeight;
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");   // Japanese and Korean are chosen from the system's own list
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return Fail("there is no screen");
    isOffscreen = std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen";
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window) return Fail("no window can be opened");
    context = SDL_GL_CreateContext(window);
    if (!context) return Fail("the graphics processor doesn't answer");
    SDL_GL_SetSwapInterval(1);
    if (isOffscreen) MakeBuffer();
    return true;
}

bool Window::IsOpen() { return context != nullptr; }

Vec2 Window::Size() { return Vec2(width, height); }

void Window::Resize(int newWidth, int newHeight) {
    width = newWidth;
    height = newHeight;
    if (!IsOpen()) return;
    if (isOffscreen) MakeBuffer();
    else SDL_SetWindowSize(window, width, height);
}

void Window::KeepAwake(bool value) { value ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }

bool Window::BeginPicture() {
    if (!IsOpen()) return false;
    if (!isOffscreen) SDL_GL_GetDrawableSize(window, &width, &height);
    glViewport(0, 0, width, height);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    return true;
}

void Window::Present() {
    if (!IsOpen()) return;
    if (isOffscreen) glFinish();
    else SDL_GL_SwapWindow(window);
}

std::vector<uint8_t> Window::ReadPicture() {
    if (!IsOpen()) return {};
    Stage::Draw();
    std::vector<uint8_t> texels(size_t(4) * width * height);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, texels.data());
    // It comes from the bottom.
    size_t row = size_t(4) * width;
    for (size_t upper = 0, lower = texels.size() - row; upper < lower; upper += row, lower -= row) {
        std::swap_ranges(&texels[upper], &texels[upper] + row, &texels[lower]);
    }
    for (size_t alpha = 3; alpha < texels.size(); alpha += 4) texels[alpha] = 255;
    return texels;
}

bool Window::SavePicture(const std::filesystem::path& file) {
    std::vector<uint8_t> texels = ReadPicture();
    if (texels.empty()) return false;
    png_image picture{};
    picture.version = PNG_IMAGE_VERSION;
    picture.width = static_cast<png_uint_32>(width);
    picture.height = static_cast<png_uint_32>(height);
    picture.format = PNG_FORMAT_RGBA;
    picture.flags = PNG_IMAGE_FLAG_FAST;
    if (png_image_write_to_file(&picture, file.c_str(), 0, texels.data(), 0, nullptr)) return true;
    LogFault(file.string() + ": can't be written: " + picture.message);
    return false;
}

}   // namespace engine
