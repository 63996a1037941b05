#pragma once

#include <atomic>

namespace engine {

// A sound that was started. Whoever holds on to it can steer it, and can ask it long after its end.
class Playback {
public:
    explicit Playback(float volume = 1, float pitch = 1) : volume(volume), pitch(pitch) {}

    // Until it has ended or was stopped; also while it is paused.
    bool Plays() const { return !ended && !stopped; }
    bool IsPaused() const { return paused; }

    // From 0 to 1; what is above counts as 1. It goes there in that many seconds of real time.
    void SetVolume(float volume, float seconds = 0);
    float Volume() const { return volume; }
    // A factor for its speed: 2 is an octave higher.
    void SetPitch(float factor) { pitch = factor; }

    void Pause() { paused = true; }
    void Resume() { paused = false; }
    void Stop() { stopped = true; }

private:
    friend class Voice;

    std::atomic<float> volume, pitch;
    std::atomic<float> fade = 0;   // s
    std::atomic<bool> paused = false, stopped = false;
    std::atomic<bool> ended = false;
};

inline void Playback::SetVolume(float value, float seconds) {
    fade = seconds;   // first, since the device's thread looks at it when it finds another volume
    volume = value;
}

}   // namespace engine
