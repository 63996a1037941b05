/*
 * Controls one Playback at a time: Play passes the current settings to the mixer and keeps the
 * returned handle for later volume, pause and stop calls.
 */
#include "platform/audio/audio_source.h"

#include <algorithm>

namespace engine {

void AudioSource::SetVolume(float value) {
    volume = std::clamp(value, 0.0f, 1.0f);
    if (playback) playback->SetVolume(volume);
}

void AudioSource::Play() {
    // A paused playback that is no longer active is restarted below.
    if (playback && playback->IsActive() && playback->IsPaused()) return playback->Resume();
    Stop();
    if (!clip.IsEmpty() && IsActiveAndEnabled()) {
        playback = Mixer::Instance().Play(group, clip.name, {.volume = volume, .pitch = pitch, .loop = loop});
    }
}

void AudioSource::Pause() {
    if (playback) playback->Pause();
}

void AudioSource::Stop() {
    if (playback) playback->Stop();
    playback = nullptr;
}

COMPONENT(AudioSource)

}   // namespace engine
