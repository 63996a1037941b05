/*
 * Runs a fixed number of frames without waiting for real time, feeding scripted touches in before
 * each step and saving screenshots after it. Touch state is derived from the frame's time alone,
 * by walking the keyframes from the start. They must be in ascending time order, because the walk
 * stops at the first one that lies ahead.
 */
#include "platform/app/scripted_run.h"

#include <cstdio>
#include <filesystem>
#include <sstream>
#include <stdexcept>

#include "platform/graphics/window.h"
#include "platform/input/touch.h"
#include "platform/scene/scene.h"

namespace engine {

std::vector<ScriptedRun::Keyframe> ScriptedRun::ParseTouchScript(const std::string& script) {
    std::vector<Keyframe> keyframes;
    if (script == "weave") {
        for (int index = 0; index < 1000; ++index) {
            // The x side flips every 1.5 s and y every second keyframe: (-1.8, -3.5), (1.8, -3.5),
            // (-1.8, -2.5), (1.8, -2.5), then again.
            keyframes.push_back(
                {static_cast<float>(index) * 1.5f, {index % 2 ? 1.8f : -1.8f, index % 4 < 2 ? -3.5f : -2.5f}});
        }
        return keyframes;
    }
    std::istringstream words(script);
    for (std::string word; words >> word;) {
        Keyframe next;
        char end = 0;
        // The final %c catches trailing text: "1:0,-3x" fills four fields instead of three and is
        // rejected.
        bool isPosition =
            std::sscanf(word.c_str(), "%f:%f,%f%c", &next.seconds, &next.position.x, &next.position.y, &end) == 3;
        next.isUp = !isPosition && word.ends_with(":up") && std::sscanf(word.c_str(), "%f", &next.seconds) == 1;
        if (!isPosition && !next.isUp)
            throw std::invalid_argument("expected a touch like 1.5:0,-3 or 4:up, got " + word);
        keyframes.push_back(next);
    }
    return keyframes;
}

void ScriptedRun::Run() const {
    for (int frame = 1; frame <= frames; ++frame) {
        UpdateTouch(static_cast<float>(frame - 1) * Time::frame);
        Scene::AdvanceFrame();
        if (Time::Now() == 0) {   // as in a window, a scene is drawn only once it has started
            Scene::EndFrame();
            // This extra step leaves the frame number and the touch time unchanged.
            Scene::AdvanceFrame();
        }
        std::string file = ScreenshotPath(frame);
        if (!file.empty()) Window::SaveScreenshot(file);
        Scene::EndFrame();
    }
}

void ScriptedRun::UpdateTouch(float seconds) const {
    const Keyframe* previous = nullptr;
    for (const Keyframe& next : touchScript) {
        if (next.seconds > seconds) {
            if (!previous || previous->isUp || next.isUp) return;
            // From 1:0,-3 to 2.5:1.5,-3 at 1.75 s, t is 0.75 / 1.5 = 0.5, so x is 0.75.
            float t = (seconds - previous->seconds) / (next.seconds - previous->seconds);
            return Touch::Move(Lerp(previous->position, next.position, t));
        }
        // Limits press and release to the frame in which the keyframe's time is reached, as the
        // walk passes old keyframes again in every frame.
        bool isNew = next.seconds > seconds - Time::frame;
        if (isNew && next.isUp) Touch::Release();
        if (isNew && !next.isUp && (!previous || previous->isUp)) Touch::Press(next.position);
        previous = &next;
    }
}

std::string ScriptedRun::ScreenshotPath(int frame) const {
    // With 100 frames and an interval of 30, this selects frames 30, 60, 90 and 100.
    if (screenshot.empty() || (frame != frames && (screenshotInterval == 0 || frame % screenshotInterval != 0)))
        return {};
    if (screenshotInterval == 0) return screenshot;
    std::filesystem::path file = screenshot;
    char number[16];
    std::snprintf(number, sizeof number, "-%05d", frame);
    return file.replace_extension().string() + number + ".png";
}

}   // namespace engine
