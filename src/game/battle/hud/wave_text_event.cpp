/*
 * Turns animation events into calls to InGameSound: the banner's arrival and departure play its
 * text sounds, and the boss warning switches its own sound on and off. Without an InGameSound the
 * events do nothing.
 */
#include "game/battle/hud/wave_text_event.h"

#include "game/core/in_game_sound.h"

COMPONENT(WaveTextEvent)

void WaveTextEvent::PlayWaveIn() {
    if (InGameSound* sound = InGameSound::Instance()) sound->TextInOut(true);
}

void WaveTextEvent::PlayWaveOut() {
    if (InGameSound* sound = InGameSound::Instance()) sound->TextInOut(false);
}

void WaveTextEvent::WarningOn() {
    if (InGameSound* sound = InGameSound::Instance()) sound->BossWarningSound(true);
}

void WaveTextEvent::WarningOff() {
    if (InGameSound* sound = InGameSound::Instance()) sound->BossWarningSound(false);
}
