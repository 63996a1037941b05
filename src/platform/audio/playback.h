#pragma once

#include <atomic>

namespace engine {

// Handle for controlling a started sound. Stays valid after the sound has ended.
class Playback {
public:
    explicit Playback(float volume = 1, float pitch = 1) : volume(volume), pitch(pitch) {}

    // True until it ends or is stopped, even while paused.
    bool IsActive() const { return !ended && !stopped; }
    bool IsPaused() const { return paused; }

    // Fades to `volume` (clamped to 0..1) over `seconds` of real time.
    void SetVolume(float volume, float seconds = 0);
    float Volume() const { return volume; }

    void Pause() { paused = true; }
    void Resume() { paused = false; }
    void Stop() { stopped = true; }

private:
    friend class Voice;

    std::atomic<float> volume;
    const float pitch;                    // playback speed: 2 is an octave higher
    std::atomic<float> fadeSeconds = 0;   // s
    std::atomic<bool> paused = false, stopped = false;
    std::atomic<bool> ended = false;
};

inline void Playback::SetVolume(float value, float seconds) {
    fadeSeconds = seconds;   // set first: the audio thread reads it when the volume changes
    volume = value;
}

}   // namespace engine
