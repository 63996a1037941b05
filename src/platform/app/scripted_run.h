#pragma once

#include <string>
#include <vector>

#include "platform/base/math.h"

namespace engine {

// The game without a player: so many frames as fast as they can be worked out, a finger that follows a script, and
// pictures of what it showed.
struct ScriptedRun {
    // Where the finger is at a time; it moves evenly from one place to the next.
    struct Place {
        float seconds;
        Vec2 place;
        bool isUp = false;   // it has left the screen
    };
    // "1:0,-3 2.5:1.5,-3 4:up". "weave" flies from side to side. Throws std::invalid_argument.
    static std::vector<Place> ReadFinger(const std::string& script);

    int frames = 0;        // none: a player plays
    std::string picture;   // a PNG file of the last frame
    int every = 0;         // another one after each so many frames, with their number before the ending
    std::vector<Place> finger;

    void Run() const;

private:
    void MoveFinger(float seconds) const;
    std::string PictureAfter(int frame) const;
};

}   // namespace engine
