#pragma once

#include "game/core/sound_manager.h"

// What the two catalogues share: they turn what happens in the game into sounds at their right volumes.
class SoundCatalogue : public Component {
public:
    // A clip that the template leaves out is the one named as its field.
    void Created() override;

protected:
    static void Once(const AudioClip& clip, float volume = 1) { Manager().PlaySound(clip, volume, 1); }
    static void Loop(const AudioClip& clip, float volume = 1) { Manager().PlayLoopSound(clip, volume); }
    static void StopLoop(const AudioClip& clip) { Manager().StopLoopSound(clip); }
    static void Switch(const AudioClip& clip, bool on, float volume = 1) { on ? Loop(clip, volume) : StopLoop(clip); }
    static void Music(const AudioClip& clip, float volume, bool loop) { Manager().PlayMusic(clip, volume, 1, loop); }
    static SoundManager& Manager() { return SoundManager::Instance(); }
    AUTHORED(Component)
};
