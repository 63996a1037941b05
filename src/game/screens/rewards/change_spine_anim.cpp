#include "game/screens/rewards/change_spine_anim.h"

void ChangeSpineAnim::Start() {
    if (playOnStart) BuildAnim();
}

void ChangeSpineAnim::BuildAnim() {
    if (!animSequences.empty()) StartCoroutine(StartTracks());
}

void ChangeSpineAnim::ChangeTrackDelay(int index, float seconds) {
    if (index >= 0 && std::cmp_less(index, animSequences.size()))
        animSequences[static_cast<size_t>(index)].delay = seconds;
}

Coroutine ChangeSpineAnim::StartTracks() {
    co_await RealSeconds(animSequences.front().delay);
    if (onTracks) onTracks();
}

COMPONENT(ChangeSpineAnim)
