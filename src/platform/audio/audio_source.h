#pragma once

#include <memory>

#include "platform/audio/audio_clip.h"
#include "platform/audio/mixer.h"
#include "platform/scene/component.h"

namespace engine {

// Plays one sound at a time, for as long as its node is active.
class AudioSource : public Component {
public:
    AudioClip clip;   // takes effect with the next Play, as do pitch and loop
    float pitch = 1;
    bool loop = false;

    // Clamped to 0..1.
    float Volume() const { return volume; }
    void SetVolume(float value);

    // Resumes if paused, otherwise restarts.
    void Play();
    void Pause();
    void Stop();
    bool IsPlaying() const { return playback && playback->IsActive() && !playback->IsPaused(); }

    void OnDisable() override { Stop(); }

private:
    SoundGroup group = SoundGroup::Effects;
    float volume = 1;
    std::shared_ptr<Playback> playback;
    PROPERTIES(Component, clip, pitch, loop, volume, group)
};

}   // namespace engine
