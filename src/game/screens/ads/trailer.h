#pragma once

#include "platform/animation/animator.h"
#include "platform/audio/audio_source.h"

// A short film made of sprites and animation clips, with music: the stand-in for a video. It plays from the moment it
// is created, in real time, and is scaled to fit its rect. The game's own is the prefab "UI/Ads/Trailer".
class Trailer : public Component {
public:
    void SetPaused(bool isPaused);
    void SetMuted(bool isMuted) { music->SetVolume(isMuted ? 0 : volume); }
    bool HasEnded() const { return animator->HasEnded(); }

    void OnEnable() override;
    void Start() override { music->Play(); }
    void LateUpdate() override;
    void OnDisable() override;

private:
    std::vector<Ref<AudioSource>> interrupted;   // the game's music and loops, paused meanwhile

    Animator* animator = nullptr;
    AudioSource* music = nullptr;
    float volume = 0.5f;
    Vec2 frameSize{720, 1280};   // what the film is composed for, in canvas units
    PROPERTIES(Component, animator, music, volume, frameSize)
};
