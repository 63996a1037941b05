#include "game/core/out_game_sound.h"

void OutGameSound::Created() {
    if (instance && instance != this) return GetNode()->Destroy();
    SoundCatalogue::Created();
    instance = this;
    GetNode()->KeepAcrossScenes();
}

COMPONENT(OutGameSound)
