#include "platform/app/scripted_run.h"

#include <cstdio>
#include <filesystem>
#include <sstream>
#include <stdexcept>

#include "platform/graphics/window.h"
#include "platform/input/touch.h"
#include "platform/scene/stage.h"

namespace engine {

std::vector<ScriptedRun::Place> ScriptedRun::ReadFinger(const std::string& script) {
    std::vector<Place> keyframes;
    if (script == "weave") {
        for (int index = 0; index < 1000; ++index) {
            keyframes.push_back(
                {static_cast<float>(index) * 1.5f, {index % 2 ? 1.8f : -1.8f, index % 4 < 2 ? -3.5f : -2.5f}});
        }
        return keyframes;
    }
    std::istringstream words(script);
    for (std::string word; words >> word;) {
        Place next;
        char end = 0;
        bool isPosition =
            std::sscanf(word.c_str(), "%f:%f,%f%c", &next.seconds, &next.place.x, &next.place.y, &end) == 3;
        next.isUp = !isPosition && word.ends_with(":up") && std::sscanf(word.c_str(), "%f", &next.seconds) == 1;
        if (!isPosition && !next.isUp)
            throw std::invalid_argument("expected a touch like 1.5:0,-3 or 4:up, got " + word);
        keyframes.push_back(next);
    }
    return keyframes;
}

void ScriptedRun::Run() const {
    for (int frame = 1; frame <= frames; ++frame) {
        MoveFinger(static_cast<float>(frame - 1) * Time::frame);
        Stage::AdvanceFrame();
        std::string file = PictureAfter(frame);
        if (!file.empty()) Window::SavePicture(file);
        Stage::EndFrame();
    }
}

void ScriptedRun::MoveFinger(float seconds) const {
    const Place* previous = nullptr;
    for (const Place& next : finger) {
        if (next.seconds > seconds) {
            if (!previous || previous->isUp || next.isUp) return;
            float t = (seconds - previous->seconds) / (next.seconds - previous->seconds);
            return Touch::Move(Mix(previous->place, next.place, t));
        }
        bool isNew = next.seconds > seconds - Time::frame;
        if (isNew && next.isUp) Touch::Lift();
        if (isNew && !next.isUp && (!previous || previous->isUp)) Touch::Press(next.place);
        previous = &next;
    }
}

std::string ScriptedRun::PictureAfter(int frame) const {
    if (picture.empty() || (frame != frames && (every == 0 || frame % every != 0))) return {};
    if (every == 0) return picture;
    std::filesystem::path file = picture;
    char number[16];
    std::snprintf(number, sizeof number, "-%05d", frame);
    return file.replace_extension().string() + number + ".png";
}

}   // namespace engine
