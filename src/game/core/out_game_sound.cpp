#include "game/core/out_game_sound.h"

void OutGameSound::OnCreate() {
    if (instance && instance != this) return GetNode()->Destroy();
    SoundCatalogue::OnCreate();
    instance = this;
    GetNode()->KeepAcrossScenes();
}

COMPONENT(OutGameSound)
