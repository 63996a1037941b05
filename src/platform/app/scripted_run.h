#pragma once

#include <string>
#include <vector>

#include "platform/base/math.h"

namespace engine {

// An unattended run: simulates a number of frames as fast as possible, with scripted touch input and screenshots.
struct ScriptedRun {
    // The touch position at a given time; interpolated linearly between keyframes.
    struct Keyframe {
        float seconds;
        Vec2 position;
        bool isUp = false;   // the finger is lifted
    };
    // Parses a script like "1:0,-3 2.5:1.5,-3 4:up"; "weave" moves from side to side. Throws std::invalid_argument.
    static std::vector<Keyframe> ParseTouchScript(const std::string& script);

    int frames = 0;               // 0: run interactively
    std::string screenshot;       // PNG file for a screenshot of the last frame
    int screenshotInterval = 0;   // also take one every N frames, with the frame number in its file name
    std::vector<Keyframe> touchScript;

    void Run() const;

private:
    void UpdateTouch(float seconds) const;
    std::string ScreenshotPath(int frame) const;
};

}   // namespace engine
