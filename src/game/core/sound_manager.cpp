/*
 * Plays clips through three lists of sources: one-shots, loops and music. PlayLoopSound moves the
 * source it starts from the one-shot list to the loop list, and ReleaseLoop moves it back for
 * reuse. A new source is instantiated only when no suitable one is found. Fades are coroutines
 * that hold a source across frames, so they compare its clip to notice that it has been reused.
 * The player's settings act on the mixer groups, separately from the volume of each source.
 */
#include "game/core/sound_manager.h"

#include <algorithm>

#include "platform/io/preferences.h"

namespace {

constexpr float fullVolumeDb = 0, mutedDb = -80;   // dB
constexpr float nearlySilent = 0.02f;              // volume treated as silence
constexpr float nearlyFull = 0.95f;

void SetVolume(SoundGroup group, bool audible) { Mixer::Instance().SetVolume(group, audible ? fullVolumeDb : mutedDb); }

// The predicate holds a reference to the clip, so it must not outlive the argument.
auto HasClip(const AudioClip& clip) {
    return [&clip](const AudioSource* source) { return source->clip == clip; };
}

AudioSource* FindIdle(const std::vector<AudioSource*>& sources) {
    auto found = std::ranges::find_if_not(sources, &AudioSource::IsPlaying);
    return found == sources.end() ? nullptr : *found;
}

// Looks only at the clip, not at whether the source is playing, and returns the first match.
AudioSource* FindByClip(const std::vector<AudioSource*>& sources, const AudioClip& clip) {
    auto found = std::ranges::find_if(sources, HasClip(clip));
    return found == sources.end() ? nullptr : *found;
}

// Sets every property again, because a pooled source still carries the settings of its last use.
void StartSource(AudioSource* source, const AudioClip& clip, float volume, float pitch, bool loop) {
    source->Stop();
    source->clip = clip;
    source->pitch = pitch;
    source->loop = loop;
    source->SetVolume(volume);
    source->Play();
}

}   // namespace

SoundManager* SoundManager::CreateSingleton() {
    Node* node = Node::Create("SoundManager");
    node->KeepAcrossScenes();
    return node->Add<SoundManager>();
}

// A setting that was never stored counts as on, and a stored value other than 1 as off. The mixer
// must be set here too, since the flags alone don't silence loops or music.
void SoundManager::OnCreate() {
    GetNode()->SetWorldPosition({});
    soundOn = Preferences::Get("SoundOn", 1) == 1;
    musicOn = Preferences::Get("MusicOn", 1) == 1;
    SetVolume(SoundGroup::Effects, soundOn);
    SetVolume(SoundGroup::Music, musicOn);
}

bool SoundManager::SetSoundState(bool on) {
    Preferences::Set("SoundOn", on ? 1 : 0);
    SetVolume(SoundGroup::Effects, on);
    return soundOn = on;
}

bool SoundManager::SetMusicState(bool on) {
    Preferences::Set("MusicOn", on ? 1 : 0);
    SetVolume(SoundGroup::Music, on);
    return musicOn = on;
}

// Leaves the flag and the preference alone, so unmuting goes back to the player's choice: with
// effects switched off, passing true still keeps the group at -80 dB. The result is the setting,
// not whether the group is audible now.
bool SoundManager::MuteSound(bool on) {
    SetVolume(SoundGroup::Effects, on && soundOn);
    return soundOn;
}

bool SoundManager::MuteMusic(bool on) {
    SetVolume(SoundGroup::Music, on && musicOn);
    return musicOn;
}

void SoundManager::PlayMusic(const AudioClip& clip, float volume, float pitch, bool loop) {
    for (AudioSource* source : musicSources) {
        if (source->clip == clip && source->IsPlaying()) return;
    }
    // Stopping first leaves the current track's source idle for AcquireMusicSource. In the reverse
    // order a second source would be added.
    StopAllMusic();
    StartSource(AcquireMusicSource(), clip, volume, pitch, loop);
}

void SoundManager::StopMusic(const AudioClip& clip) {
    if (AudioSource* source = FindByClip(musicSources, clip)) source->Stop();
}

void SoundManager::StopAllMusic() {
    for (AudioSource* source : musicSources) source->Stop();
}

// Loops keep playing, muted, while effects are off, so they are audible as soon as the player turns effects on.
AudioSource* SoundManager::PlaySound(const AudioClip& clip, bool isLoop, float volume, float pitch) {
    if (!soundOn && !isLoop) return nullptr;
    AudioSource* source = FindIdle(audioSources);
    if (!source) source = Add(audioSources, "Prefabs/SoundPrefab");
    StartSource(source, clip, volume, pitch, isLoop);
    if (isLoop) {
        // Outside the one-shot list, a paused loop can't be picked by FindIdle, and StopSound
        // doesn't reach it.
        std::erase(audioSources, source);
        loopAudioSources.push_back(source);
    }
    return source;
}

AudioSource* SoundManager::PlaySound(const AudioClip& clip, float volume, float pitch) {
    return PlaySound(clip, false, volume, pitch);
}

void SoundManager::StopSound(const AudioClip& clip) {
    for (AudioSource* source : audioSources) {
        if (source->clip == clip) source->Stop();
    }
}

AudioSource* SoundManager::PlayLoopSound(const AudioClip& clip, float volume) {
    if (AudioSource* running = FindByClip(loopAudioSources, clip)) {
        // Only the volume changes. A loop paused by MuteLoopSound is not resumed here.
        running->SetVolume(volume);
        return nullptr;
    }
    return PlaySound(clip, true, volume, 1);
}

void SoundManager::StopLoopSound(const AudioClip& clip) {
    if (AudioSource* source = FindByClip(loopAudioSources, clip)) ReleaseLoop(source);
}

void SoundManager::ReleaseLoop(AudioSource* source) {
    source->Stop();
    // The source is added only if it was really in the loop list. LoopSourceToFade can hand out a
    // source that is still in the one-shot list, and that one must not be listed twice.
    if (std::erase(loopAudioSources, source)) audioSources.push_back(source);
}

void SoundManager::MuteLoopSound() {
    for (AudioSource* source : loopAudioSources) source->Pause();
}

void SoundManager::UnMuteLoopSound() {
    for (AudioSource* source : loopAudioSources) {
        if (!source->IsPlaying()) source->Play();
    }
}

// ReleaseLoop shrinks the loop list, so the list is drained from the back instead of being
// iterated over.
void SoundManager::StopAllEffectSound() {
    for (AudioSource* source : audioSources) source->Stop();
    while (!loopAudioSources.empty()) ReleaseLoop(loopAudioSources.back());
}

void SoundManager::StopAllSoundAndMusic() {
    StopAllEffectSound();
    StopAllMusic();
}

void SoundManager::FadeInMusic(const AudioClip& clip, float time) {
    StartCoroutine(FadeIn(MusicSourceToFade(clip), clip, time));
}

void SoundManager::FadeOutMusic(const AudioClip& clip, float time, const AudioClip& nextMusic) {
    StartCoroutine(FadeOut(MusicSourceToFade(clip), clip, time, true, nextMusic));
}

void SoundManager::FadeInLoopSound(const AudioClip& clip, float time) {
    StartCoroutine(FadeIn(LoopSourceToFade(clip), clip, time));
}

void SoundManager::FadeOutLoopSound(const AudioClip& clip, float time, const AudioClip& nextSound) {
    StartCoroutine(FadeOut(LoopSourceToFade(clip), clip, time, false, nextSound));
}

// Leaves the sources at the volume they have reached. An interrupted fade-out neither stops its
// source nor starts the next clip.
void SoundManager::StopFadeMusicSound() { StopCoroutines(); }

// Takes the clip by value because the coroutine outlives the call that started it, and a reference
// could dangle by the next frame.
Coroutine SoundManager::FadeIn(AudioSource* source, AudioClip clip, float time) {
    source->SetVolume(0);
    if (!source->IsPlaying()) StartSource(source, clip, 0, 1, true);
    // The ramp covers 0 to 0.95 and the rest is a jump to 1, so a fade of 2 s rises by 0.475 per
    // second. The lower limit of one frame avoids a division by zero.
    const float rate = nearlyFull / std::max(time, Time::frame);
    do {
        if (source->clip != clip) co_return;   // the source was reused for another clip
        source->SetVolume(source->Volume() + rate * Time::Delta());
        co_await NextFrame();
    } while (source->Volume() < nearlyFull);
    source->SetVolume(1);
}

Coroutine SoundManager::FadeOut(AudioSource* source, AudioClip clip, float time, bool isMusic, AudioClip next) {
    if (!source->IsPlaying()) StartSource(source, clip, source->Volume(), 1, true);
    // The end of the fade is a wait at near silence, a quarter of the time but at most 0.2 s. A
    // fade of 0.4 s ramps for 0.3 s and waits 0.1 s; one of 2 s ramps for 1.8 s and waits 0.2 s.
    const float tail = std::min(time * 0.25f, 0.2f);
    const float rate = source->Volume() / std::max(time - tail, Time::frame);
    while (source->Volume() > nearlySilent && source->clip == clip) {
        source->SetVolume(source->Volume() - rate * Time::Delta());
        co_await NextFrame();
    }
    co_await RealSeconds(tail);
    // The source may have been given another clip during the waits, and that one must not be cut
    // off. The next clip starts in either case.
    if (source->clip == clip) {
        if (isMusic) source->Stop();
        else ReleaseLoop(source);
    }
    if (next.IsEmpty()) co_return;
    if (isMusic) PlayMusic(next, 1, 1, true);
    else PlayLoopSound(next, 1);
}

AudioSource* SoundManager::AcquireMusicSource() {
    AudioSource* source = FindIdle(musicSources);
    return source ? source : Add(musicSources, "Prefabs/MusicPrefab");
}

AudioSource* SoundManager::MusicSourceToFade(const AudioClip& clip) {
    AudioSource* source = FindByClip(musicSources, clip);
    return source ? source : AcquireMusicSource();
}

// If several loops are playing the clip, stops all but one.
AudioSource* SoundManager::LoopSourceToFade(const AudioClip& clip) {
    AudioSource* chosen = nullptr;
    for (AudioSource* source : loopAudioSources) {
        if (source->clip != clip || !source->IsPlaying()) continue;
        if (chosen) source->Stop();
        else chosen = source;
    }
    // With no playing match, falls back to a silent loop that has the clip, then to an idle
    // one-shot source, then to a new one.
    if (!chosen) chosen = FindByClip(loopAudioSources, clip);
    if (!chosen) chosen = FindIdle(audioSources);
    return chosen ? chosen : Add(loopAudioSources, "Prefabs/SoundPrefab");
}

AudioSource* SoundManager::Add(Sources& sources, const char* prefab) {
    return sources.emplace_back(Instantiate(prefab, GetNode())->Get<AudioSource>());
}

COMPONENT(SoundManager)
