#pragma once

#include "game/core/sound_manager.h"

// Base of InGameSound and OutGameSound, which map game events to clips and volumes.
class SoundCatalogue : public Component {
public:
    // A clip that the prefab doesn't set defaults to its field's name.
    void OnCreate() override;

protected:
    static void PlayOnce(const AudioClip& clip, float volume = 1) { Manager().PlaySound(clip, volume, 1); }
    static void PlayLoop(const AudioClip& clip, float volume = 1) { Manager().PlayLoopSound(clip, volume); }
    static void StopLoop(const AudioClip& clip) { Manager().StopLoopSound(clip); }
    static void SetLoopPlaying(const AudioClip& clip, bool on, float volume = 1) {
        on ? PlayLoop(clip, volume) : StopLoop(clip);
    }
    static void PlayMusic(const AudioClip& clip, float volume, bool loop) {
        Manager().PlayMusic(clip, volume, 1, loop);
    }
    static SoundManager& Manager() { return SoundManager::Instance(); }
    PROPERTIES(Component)
};
