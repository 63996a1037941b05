/*
 * Owns the SDL window and its OpenGL ES context and turns finished frames into screen output or
 * PNG files. Open must succeed before anything can be drawn; then each frame runs from BeginFrame,
 * which updates the size and clears, to Present. With the offscreen video driver a frame buffer
 * texture takes the place of the window's surface. The shared width and height describe whichever
 * of the two is drawn to.
 */
#include "platform/graphics/window.h"

#include <GLES2/gl2.h>
#include <SDL.h>
#include <png.h>

#include "platform/base/log.h"
#include "platform/base/settings.h"
#include "platform/graphics/texture.h"
#include "platform/io/resources.h"
#include "platform/scene/scene.h"

namespace engine {

namespace {

SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
bool isOffscreen = false;   // renders to our own frame buffer, which can have any size
GLuint framebuffer = 0, framebufferTexture = 0;
int width = 720, height = 1280;

// Also called by Resize: the objects are created once, and glTexImage2D replaces their storage
// with one of the current size. The frame buffer is left bound, so drawing and glReadPixels use
// it.
void CreateFramebuffer() {
    if (!framebuffer) {
        glGenFramebuffers(1, &framebuffer);
        glGenTextures(1, &framebufferTexture);
    }
    glBindTexture(GL_TEXTURE_2D, framebufferTexture);
    const auto format = static_cast<GLint>(PixelFormat());
    // OpenGL ES 2 has no conversion here, so the internal format must match the pixel format.
    glTexImage2D(GL_TEXTURE_2D, 0, format, width, height, 0, PixelFormat(), GL_UNSIGNED_BYTE, nullptr);
    // The default filter expects mipmaps, and without them the texture would be incomplete.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, framebufferTexture, 0);
}

void FitToDesktop() {
    constexpr float usableFraction = 0.92f;   // leaves space for the title bar
    SDL_Rect desktop;
    if (SDL_GetDisplayUsableBounds(0, &desktop) != 0) return;
    // The tighter direction decides. For 720 x 1280 on a usable area of 1920 x 1040 the scale is
    // 0.92 * 0.8125 = 0.7475, which gives 538 x 957. A window that already fits is never enlarged.
    float scale = usableFraction * std::min(float(desktop.w) / float(width), float(desktop.h) / float(height));
    if (scale >= 1) return;
    width = static_cast<int>(std::lround(float(width) * scale));
    height = static_cast<int>(std::lround(float(height) * scale));
}

// libpng reads the header first, so that the surface can be created in the right size, and then
// decodes straight into it. A missing or damaged icon doesn't stop Open.
void SetIcon() {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_file(&image, FindResource(GetEngineSettings().icon).c_str()))
        return LogError(GetEngineSettings().icon + ": " + image.message);
    image.format = PNG_FORMAT_RGBA;
    SDL_Surface* icon =
        SDL_CreateRGBSurfaceWithFormat(0, int(image.width), int(image.height), 32, SDL_PIXELFORMAT_RGBA32);
    if (icon && png_image_finish_read(&image, nullptr, icon->pixels, icon->pitch, nullptr))
        SDL_SetWindowIcon(window, icon);
    // Needed if the surface could not be created, because then nothing has finished the read. SDL
    // keeps its own copy of the icon, so the surface can go too.
    png_image_free(&image);
    SDL_FreeSurface(icon);
}

void Clear(Color color) {
    glClearColor(color.red, color.green, color.blue, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

bool Fail(const std::string& what) {
    LogError(what + ": " + SDL_GetError());
    return false;
}

}   // namespace

bool Window::Open(const std::string& title, int newWidth, int newHeight) {
    width = newWidth;
    height = newHeight;
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");   // Japanese and Korean input needs the system's candidate list
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return Fail("cannot initialize video");
    isOffscreen = std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen";
    if (!isOffscreen) FitToDesktop();
    // SDL applies these attributes when it creates the window and context, so they must be set
    // before both.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);   // unused, and software renderers are slower with one
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window) return Fail("cannot create a window");
    SetIcon();
    context = SDL_GL_CreateContext(window);
    if (!context) return Fail("cannot create an OpenGL ES context");
    SDL_GL_SetSwapInterval(1);
    // Needs the current context, which SDL_GL_CreateContext has just set.
    if (isOffscreen) CreateFramebuffer();
    return true;
}

// The context is the last thing Open can fail on, so a window without one doesn't count as open.
bool Window::IsOpen() { return context != nullptr; }

bool Window::IsShown() {
    return IsOpen() && (SDL_GetWindowFlags(window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) == 0;
}

Vec2 Window::Size() { return Vec2(width, height); }

Rect Window::Viewport() {
    Vec2 size = Size();
    // Width beyond the maximum aspect is split into two side bars. With a limit of 0.75, a window
    // of 1600 x 1000 keeps 750 pixels and gets bars of 425. Narrower windows give a negative
    // value, hence the 0.
    float bar = std::max(std::round((size.x - size.y * GetEngineSettings().maxAspect) / 2), 0.0f);
    return {{bar, 0}, {size.x - bar, size.y}};
}

void Window::Resize(int newWidth, int newHeight) {
    width = newWidth;
    height = newHeight;
    if (!IsOpen()) return;
    if (isOffscreen) CreateFramebuffer();
    else SDL_SetWindowSize(window, width, height);
}

void Window::KeepAwake(bool value) { value ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }

bool Window::BeginFrame() {
    if (!IsShown()) return false;
    // The player can resize the window, and on high-density displays it has more pixels than its
    // nominal size, so the real size is read every frame.
    if (!isOffscreen) SDL_GL_GetDrawableSize(window, &width, &height);
    Rect viewport = Viewport();
    glViewport(int(viewport.min.x), 0, int(viewport.Size().x), height);
    // glClear ignores the viewport, so this colour also fills the side bars.
    Clear(viewport.min.x > 0 ? GetEngineSettings().skin.sideBars : Color{0, 0, 0});
    return true;
}

void Window::Present() {
    if (!IsShown()) return;
    // Without a swap, glFinish makes sure that the frame has been rendered.
    if (isOffscreen) glFinish();
    else SDL_GL_SwapWindow(window);
}

std::vector<uint8_t> Window::CaptureScreenshot() {
    if (!IsOpen()) return {};
    Scene::Draw();
    std::vector<uint8_t> pixels(size_t(4) * width * height);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // OpenGL returns the rows bottom-up.
    size_t stride = size_t(4) * width;
    // Swaps rows from both ends towards the middle. With five rows, 0 and 4 then 1 and 3 change
    // places, and row 2 stays.
    for (size_t upper = 0, lower = pixels.size() - stride; upper < lower; upper += stride, lower -= stride) {
        std::swap_ranges(&pixels[upper], &pixels[upper] + stride, &pixels[lower]);
    }
    // Blending leaves arbitrary alpha in the frame buffer, which would make parts of the saved
    // picture transparent.
    for (size_t alpha = 3; alpha < pixels.size(); alpha += 4) pixels[alpha] = 255;
    return pixels;
}

bool Window::SaveScreenshot(const std::filesystem::path& file) {
    std::vector<uint8_t> pixels = CaptureScreenshot();
    if (pixels.empty()) return false;
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width);
    image.height = static_cast<png_uint_32>(height);
    image.format = PNG_FORMAT_RGBA;
    // Trades file size for speed.
    image.flags = PNG_IMAGE_FLAG_FAST;
    if (png_image_write_to_file(&image, file.c_str(), 0, pixels.data(), 0, nullptr)) return true;
    LogError(file.string() + ": cannot write file: " + image.message);
    return false;
}

}   // namespace engine
