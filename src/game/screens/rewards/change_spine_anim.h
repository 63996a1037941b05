#pragma once

#include <functional>

#include "platform/scene/component.h"

// Times the start of a list of animation tracks. Its owner plays them, in `onTracks`.
class ChangeSpineAnim : public Component {
public:
    struct CustomTrack {
        int trackIndex = 0;
        std::string animationName;
        bool loop = false;
        float delay = 0;   // s of real time; the first track's counts for all
        RECORD(trackIndex, animationName, loop, delay)
    };

    void BuildAnim();
    void ChangeTrackDelay(int index, float seconds);
    void Start() override;

    std::function<void()> onTracks;

private:
    Coroutine StartTracks();

    std::vector<CustomTrack> animSequences;
    bool playOnStart = true;
    PROPERTIES(Component, animSequences, playOnStart)
};
