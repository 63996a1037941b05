/*
 * Drains SDL's event queue once per call and turns each event into calls on Touch, Keys or Scene.
 * Finger, mouse and wheel positions are first converted from window to world space through the
 * camera, and Touch then queues them until its own dispatch. Pause reports from the window and
 * from the application meet in one shared flag, so Scene hears of each change once. The typing
 * functions go the other way and hand a world-space rect back to SDL in window coordinates.
 */
#include "platform/input/window_events.h"

#include <SDL.h>

#include "platform/graphics/camera.h"
#include "platform/graphics/window.h"
#include "platform/input/keys.h"
#include "platform/input/touch.h"
#include "platform/scene/scene.h"

namespace engine {

namespace {

constexpr int mouse = -1;   // the mouse's finger id

// Key::Count stands for "no key", and Poll drops it. A plain V therefore arrives only as text
// input, while Ctrl+V or Command+V becomes Paste.
Key KeyOf(const SDL_Keysym& key) {
    switch (key.sym) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK: return Key::Back;
        case SDLK_RETURN:
        case SDLK_KP_ENTER: return Key::Enter;
        case SDLK_TAB: return key.mod & KMOD_ALT ? Key::Count : Key::Tab;   // Alt+Tab switches windows
        case SDLK_BACKSPACE: return Key::Backspace;
        case SDLK_DELETE: return Key::Delete;
        case SDLK_LEFT: return Key::Left;
        case SDLK_RIGHT: return Key::Right;
        case SDLK_UP: return Key::Up;
        case SDLK_DOWN: return Key::Down;
        case SDLK_HOME: return Key::Home;
        case SDLK_END: return Key::End;
        case SDLK_v: return key.mod & (KMOD_CTRL | KMOD_GUI) ? Key::Paste : Key::Count;
        default: return Key::Count;
    }
}

// Mouse events are in window coordinates, which differ from pixels on high-DPI displays.
Vec2 FromMouse(int x, int y, uint32_t windowId) {
    int width = 0, height = 0;
    if (SDL_Window* window = SDL_GetWindowFromID(windowId)) SDL_GetWindowSize(window, &width, &height);
    // On a window 800 units wide and 1600 pixels wide, x = 400 gives 0.5 and then pixel 800. An
    // unknown window leaves the size at 0, and the lower limit of 1 prevents a division by zero.
    Vec2 normalized{static_cast<float>(x) / static_cast<float>(std::max(width, 1)),
                    static_cast<float>(y) / static_cast<float>(std::max(height, 1))};
    return Camera::FromWindow(normalized * Window::Size());
}

void HandleFinger(const SDL_TouchFingerEvent& event) {
    // Keep the id non-negative so that it can't clash with the mouse's.
    int finger = static_cast<int>(event.fingerId & 0x7fffffff);
    // SDL reports fingers as fractions of the window from 0 to 1, so unlike the mouse they need no
    // window size in SDL's units.
    Vec2 position = Camera::FromWindow(Vec2{event.x, event.y} * Window::Size());
    if (event.type == SDL_FINGERDOWN) return Touch::Press(position, finger);
    // A release carries no position of its own, so the finger must first be moved to where it was
    // lifted.
    Touch::Move(position, finger);
    if (event.type == SDL_FINGERUP) Touch::Release(finger);
}

void HandleMouse(const SDL_Event& event) {
    if (event.type == SDL_MOUSEMOTION) {
        if (event.motion.which == SDL_TOUCH_MOUSEID) return;   // synthesized from a touch
        return Touch::Move(FromMouse(event.motion.x, event.motion.y, event.motion.windowID), mouse);
    }
    // SDL also synthesizes buttons from touches, which would press twice. Other buttons must not
    // release a drag made with the left one.
    if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) return;
    Vec2 position = FromMouse(event.button.x, event.button.y, event.button.windowID);
    if (event.type == SDL_MOUSEBUTTONDOWN) return Touch::Press(position, mouse);
    // As with a finger, this sets the position at which the release happens.
    Touch::Move(position, mouse);
    Touch::Release(mouse);
}

void HandleWheel(const SDL_MouseWheelEvent& event) {
    // SDL counts turning away from the user as positive y, but Touch::Wheel wants positive steps
    // towards the end. A notch towards the user has y = -1 and gives +1 step. Both axes add up to
    // a single value.
    Touch::Wheel(FromMouse(event.mouseX, event.mouseY, event.windowID), event.preciseX - event.preciseY);
}

// A phone reports the background both for the application and for its window, and a desktop also restores a window
// that was only maximised.
void SetPaused(bool paused) {
    static bool isPaused = false;
    // The exchange returns the previous state, so a repeated report ends here. Minimizing followed
    // by entering the background notifies the scene once.
    if (std::exchange(isPaused, paused) == paused) return;
    if (paused) Touch::CancelAll();
    Scene::NotifyPause(paused);
}

void HandleWindow(const SDL_WindowEvent& event) {
    if (event.event == SDL_WINDOWEVENT_MINIMIZED) SetPaused(true);
    if (event.event == SDL_WINDOWEVENT_RESTORED || event.event == SDL_WINDOWEVENT_MAXIMIZED) SetPaused(false);
    if (event.event == SDL_WINDOWEVENT_FOCUS_GAINED) Scene::NotifyFocus(true);
    // Losing focus drops the touches but doesn't pause; the scene is told separately and decides
    // for itself.
    if (event.event == SDL_WINDOWEVENT_FOCUS_LOST) {
        Touch::CancelAll();
        Scene::NotifyFocus(false);
    }
}

}   // namespace

bool WindowEvents::Poll() {
    bool keepRunning = true;
    for (SDL_Event event; SDL_PollEvent(&event);) {
        switch (event.type) {
            case SDL_FINGERDOWN:
            case SDL_FINGERMOTION:
            case SDL_FINGERUP: HandleFinger(event.tfinger); break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
            case SDL_MOUSEMOTION: HandleMouse(event); break;
            case SDL_MOUSEWHEEL: HandleWheel(event.wheel); break;
            case SDL_KEYDOWN:
                // Repeats of a held key are forwarded too, marked by the flag.
                if (Key key = KeyOf(event.key.keysym); key != Key::Count) Keys::Press(key, event.key.repeat != 0);
                break;
            case SDL_TEXTINPUT: Keys::Type(event.text.text); break;
            case SDL_TEXTEDITING: Keys::Compose(event.edit.text); break;
            case SDL_WINDOWEVENT: HandleWindow(event.window); break;
            case SDL_APP_WILLENTERBACKGROUND: SetPaused(true); break;
            case SDL_APP_DIDENTERFOREGROUND: SetPaused(false); break;
            case SDL_APP_TERMINATING:
            // The loop goes on after a quit, so events queued behind it are still delivered before
            // Poll returns false.
            case SDL_QUIT: keepRunning = false; break;
            default: break;
        }
    }
    return keepRunning;
}

void WindowEvents::BeginTyping(const Rect& field) {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    // World y grows upwards and window y downwards, so the top left corner in the window is the
    // field's minimum x and maximum y. This keeps the width and height positive.
    Vec2 from = Camera::ToWindow({field.min.x, field.max.y}), to = Camera::ToWindow({field.max.x, field.min.y});
    SDL_Rect rect{static_cast<int>(from.x), static_cast<int>(from.y), static_cast<int>(to.x - from.x),
                  static_cast<int>(to.y - from.y)};
    SDL_SetTextInputRect(&rect);
    SDL_StartTextInput();
}

void WindowEvents::EndTyping() {
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_StopTextInput();
}

std::string WindowEvents::Clipboard() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return {};
    char* clipboard = SDL_GetClipboardText();
    // SDL allocates the text and the caller must free it, so it is copied first. A string can't be
    // built from null.
    std::string text = clipboard ? clipboard : "";
    SDL_free(clipboard);
    return text;
}

}   // namespace engine
