/*
 * Silences the game while a trailer is on, scales the film to its rect, and brings the interrupted
 * sounds back when the trailer is disabled.
 */
#include "game/screens/ads/trailer.h"

#include "platform/ui/layout.h"

void Trailer::OnEnable() {
    for (AudioSource* source : Scene::FindAll<AudioSource>()) {
        // One-shot sounds are cut off for good. They no longer play at the next check, so only
        // loops are paused and remembered.
        if (!source->loop) source->Stop();
        if (!source->IsPlaying()) continue;
        source->Pause();
        interrupted.push_back(source);
    }
    music->SetVolume(volume);
}

void Trailer::SetPaused(bool isPaused) {
    animator->speed = isPaused ? 0 : 1;
    if (isPaused) music->Pause();
    else if (!music->IsPlaying()) music->Play();
}

void Trailer::LateUpdate() {
    Vec2 size = GetNode()->Get<Layout>()->Size();
    // The smaller ratio keeps the whole frame visible: with a 720 by 1280 frame, a 1080 by 1600
    // rect gives min(1.5, 1.25) = 1.25, a film 900 wide and 1600 high.
    animator->GetNode()->SetLocalScale(std::min(size.x / frameSize.x, size.y / frameSize.y));
}

void Trailer::OnDisable() {
    for (AudioSource* source : std::exchange(interrupted, {})) {
        if (source) source->Play();
    }
}

COMPONENT(Trailer)
