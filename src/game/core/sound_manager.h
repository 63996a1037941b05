#pragma once

#include <vector>

#include "game/core/singleton.h"
#include "platform/audio/audio_source.h"

// Plays all effects, loops and music on pooled audio sources, and handles fades and the player's sound and music
// settings. Created on first use and kept across scenes.
class SoundManager : public TSingleton<SoundManager> {
public:
    static SoundManager* CreateSingleton();
    void Init() {}   // Instance() has already done the work

    // The player's settings, stored in the preferences.
    bool SoundOn() const { return soundOn; }
    bool MusicOn() const { return musicOn; }
    bool SetSoundState(bool on);
    bool SetMusicState(bool on);
    // False mutes temporarily and true unmutes. Doesn't override the player's settings.
    bool MuteSound(bool on);
    bool MuteMusic(bool on);

    // Plays one track at a time. Does nothing if this clip is already playing.
    void PlayMusic(const AudioClip& clip, float volume, float pitch, bool loop);
    void StopMusic(const AudioClip& clip);
    void StopAllMusic();

    // Returns the source playing the clip. With effects off, a one-shot sound is skipped and the result is null.
    AudioSource* PlaySound(const AudioClip& clip, bool isLoop, float volume, float pitch);
    AudioSource* PlaySound(const AudioClip& clip, float volume, float pitch);
    void StopSound(const AudioClip& clip);

    // If the clip is already looping, only updates its volume and returns null.
    AudioSource* PlayLoopSound(const AudioClip& clip, float volume);
    void StopLoopSound(const AudioClip& clip);
    void MuteLoopSound();
    void UnMuteLoopSound();

    void StopAllEffectSound();
    void StopAllSoundAndMusic();

    void FadeInMusic(const AudioClip& clip, float time);
    void FadeOutMusic(const AudioClip& clip, float time, const AudioClip& nextMusic = {});
    void FadeInLoopSound(const AudioClip& clip, float time);
    void FadeOutLoopSound(const AudioClip& clip, float time, const AudioClip& nextSound = {});
    void StopFadeMusicSound();

    void OnCreate() override;

private:
    using Sources = std::vector<AudioSource*>;

    AudioSource* Add(Sources& sources, const char* prefab);
    AudioSource* AcquireMusicSource();
    AudioSource* MusicSourceToFade(const AudioClip& clip);
    AudioSource* LoopSourceToFade(const AudioClip& clip);
    void ReleaseLoop(AudioSource* source);
    Coroutine FadeIn(AudioSource* source, AudioClip clip, float time);
    Coroutine FadeOut(AudioSource* source, AudioClip clip, float time, bool isMusic, AudioClip next);

    Sources audioSources;       // one-shot sources; an idle one can be reused
    Sources loopAudioSources;   // active loops
    Sources musicSources;
    bool soundOn = true, musicOn = true;
    PROPERTIES(TSingleton)
};
