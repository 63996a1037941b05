#pragma once

#include <vector>

#include "platform/audio/audio_source.h"

// All that sounds goes through here: effects, loops and music on sources that are used again, the player's two
// switches, and the fades. It is made when it is first asked for and stays for as long as the game runs.
class SoundManager : public Component {
public:
    static SoundManager& Instance();
    void Init() {}   // asking for the manager has made it

    // The player's switches; they are remembered.
    bool SoundOn() const { return soundOn; }
    bool MusicOn() const { return musicOn; }
    bool SetSoundState(bool on);
    bool SetMusicState(bool on);
    // False silences for a while, true ends that; what the player has switched off stays off.
    bool MuteSound(bool on);
    bool MuteMusic(bool on);

    // One piece at a time. The one that plays already goes on as it is.
    void PlayMusic(const AudioClip& clip, float volume, float pitch, bool loop);
    void StopMusic(const AudioClip& clip);
    void StopAllMusic();

    // Gives the source that plays the sound; none when effects are off.
    AudioSource* PlaySound(const AudioClip& clip, bool isLoop, float volume, float pitch);
    AudioSource* PlaySound(const AudioClip& clip, float volume, float pitch);
    void StopSound(const AudioClip& clip);

    // A loop runs once at most; asked for again it takes the new volume and gives none.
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

    void Created() override;

private:
    using Sources = std::vector<AudioSource*>;

    AudioSource* Add(Sources& sources, const char* prefab);
    AudioSource* FreeMusicSource();
    AudioSource* MusicSourceToFade(const AudioClip& clip);
    AudioSource* LoopSourceToFade(const AudioClip& clip);
    void ReleaseLoop(AudioSource* source);
    Routine FadeIn(AudioSource* source, AudioClip clip, float time);
    Routine FadeOut(AudioSource* source, AudioClip clip, float time, bool isMusic, AudioClip next);

    static inline Ref<SoundManager> instance;
    Sources audioSources;       // play once; one that is silent is free
    Sources loopAudioSources;   // loops that run now
    Sources musicSources;
    bool soundOn = true, musicOn = true;
    AUTHORED(Component)
};
