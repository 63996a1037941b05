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
    std::vector<Place> places;
    if (script == "weave") {
        for (int turn = 0; turn < 1000; ++turn) {
            places.push_back(
                {static_cast<float>(turn) * 1.5f, {turn % 2 ? 1.8f : -1.8f, turn % 4 < 2 ? -3.5f : -2.5f}});
        }
        return places;
    }
    std::istringstream words(script);
    for (std::string word; words >> word;) {
        Place next;
        char end = 0;
        bool isPlace = std::sscanf(word.c_str(), "%f:%f,%f%c", &next.seconds, &next.place.x, &next.place.y, &end) == 3;
        next.isUp = !isPlace && word.ends_with(":up") && std::sscanf(word.c_str(), "%f", &next.seconds) == 1;
        if (!isPlace && !next.isUp) throw std::invalid_argument("a finger is at 1.5:0,-3 or 4:up, not at " + word);
        places.push_back(next);
    }
    return places;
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
    const Place* before = nullptr;
    for (const Place& next : finger) {
        if (next.seconds > seconds) {
            if (!before || before->isUp || next.isUp) return;
            float share = (seconds - before->seconds) / (next.seconds - before->seconds);
            return Touch::Move(Mix(before->place, next.place, share));
        }
        bool isNew = next.seconds > seconds - Time::frame;
        if (isNew && next.isUp) Touch::Lift();
        if (isNew && !next.isUp && (!before || before->isUp)) Touch::Press(next.place);
        before = &next;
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
