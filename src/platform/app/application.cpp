#include "platform/app/application.h"

#include <chrono>
#include <thread>

#include "platform/audio/audio_device.h"
#include "platform/audio/mixer.h"
#include "platform/graphics/window.h"
#include "platform/input/window_events.h"
#include "platform/scene/stage.h"

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;
constexpr std::chrono::duration<double> frame(1.0 / 60);
constexpr int mostFrames = 3;   // before a drawing; on a display that is slower still, the game's time slips

// Advances the game to now. `next` is when its next frame begins.
void Advance(Clock::time_point& next) {
    auto now = Clock::now();
    for (int frames = 0; frames < mostFrames && next <= now; ++frames) {
        Stage::AdvanceFrame();
        next += std::chrono::duration_cast<Clock::duration>(frame);
    }
    next = std::max(next, now);
}

void PlayUntilLeft() {
    for (auto next = Clock::now(); WindowEvents::Take() && !Application::IsLeaving();) {
        Advance(next);
        Stage::Draw();
        Window::Present();
        Stage::EndFrame();
        std::this_thread::sleep_until(next);
    }
}

}   // namespace

int Application::Run(const std::string& firstScene, const ScriptedRun& script) {
    Window::Open("Skyrovant", 720, 1280);
    if (!Stage::LoadScene(firstScene)) return 1;
    if (script.frames > 0) script.Run();
    else {
        AudioDevice device(Mixer::Instance());
        PlayUntilLeft();
    }
    Stage::TellQuitting();
    Stage::Clear();
    return 0;
}

}   // namespace engine
