#include "platform/app/application.h"

#include <SDL.h>

#include <chrono>
#include <csignal>
#include <thread>

#include "platform/audio/audio_device.h"
#include "platform/audio/mixer.h"
#include "platform/base/log.h"
#include "platform/base/settings.h"
#include "platform/graphics/window.h"
#include "platform/input/window_events.h"
#include "platform/io/save_files.h"
#include "platform/scene/monotonic_clock.h"
#include "platform/scene/scene.h"
#include "platform/scene/time.h"

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;
constexpr std::chrono::duration<double> frameTime(1.0 / 60);
constexpr int maxFramesPerDraw = 3;   // if rendering is slower than this, the game slows down

// Simulates the frames that are due. `next` is the start time of the next frame.
void Advance(Clock::time_point& next) {
    auto now = Clock::now();
    for (int frames = 0; frames < maxFramesPerDraw && next <= now; ++frames) {
        Scene::AdvanceFrame();
        next += std::chrono::duration_cast<Clock::duration>(frameTime);
    }
    if (next >= now) return;
    MonotonicClock::AddLostTime(std::chrono::duration<double>(now - next).count());
    next = now;
}

// Without a display SDL silently falls back to a driver that shows nothing.
bool IsDisplayMissing() {
    return !SDL_GetHint(SDL_HINT_VIDEODRIVER) && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen";
}

// SDL ends the main loop after SIGTERM. Closing the terminal must save and back up too, unless nohup ignores it.
void QuitWithTerminal() {
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

void RunMainLoop() {
    for (auto next = Clock::now(); WindowEvents::Poll() && !Application::TakeQuitRequest();) {
        Advance(next);
        Mixer::Instance().SetAudible(Window::IsShown());
        if (Time::Now() > 0) {   // a scene that has just been loaded starts in its first frame
            Scene::Draw();
            Window::Present();
        }
        Scene::EndFrame();
        std::this_thread::sleep_until(next);
    }
}

}   // namespace

void Application::ShowErrorBox(const std::string& message) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, GetEngineSettings().title.c_str(), message.c_str(), nullptr);
}

int Application::Run(const std::string& firstScene, const ScriptedRun& script) {
    Vec2 size = Window::Size();
    if (!Window::Open(GetEngineSettings().title, static_cast<int>(size.x), static_cast<int>(size.y))) return 1;
    if (script.frames == 0 && IsDisplayMissing()) {
        LogError("no display found; set SDL_VIDEODRIVER=offscreen to run without one");
        return 1;
    }
    if (!Scene::LoadScene(firstScene)) return 1;
    if (script.frames > 0) script.Run();
    else {
        AudioDevice device(Mixer::Instance());
        SaveFiles::BackgroundWriter writer;
        QuitWithTerminal();
        RunMainLoop();
    }
    Scene::NotifyQuit();
    Scene::Clear();
    return script.frames > 0 && ErrorCount() > 0 ? 1 : 0;
}

}   // namespace engine
