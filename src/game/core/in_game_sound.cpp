#include "game/core/in_game_sound.h"

void InGameSound::PlaySoundTrack() {
    if (soundTracks.empty()) return;
    soundTrackIngame = soundTracks.front();
    PlayMusic(soundTrackIngame, 0.7f, true);
}

void InGameSound::GetItemSound(const std::string& itemName) {
    const std::pair<std::string_view, const AudioClip&> sounds[] = {
        {"gold", get_item_gold},       {"overload", get_item_overload}, {"gunupgrade", get_item_gun_upgrade},
        {"missile", get_item_missile}, {"shield", get_item_shield},     {"magnet", get_item_magnet}};
    for (const auto& [name, clip] : sounds) {
        if (name == itemName) PlayOnce(clip);
    }
}

void InGameSound::ShieldHitEffect(bool play) {
    if (play) PlayOnce(item_effect_shield_hit);
    else Manager().StopSound(item_effect_shield_hit);
}

void InGameSound::PlayShipEngine(float volume, bool begin) {
    if (!begin) StopLoop(ambience_winds);
    PlayLoop(ship_engine, volume);
}

void InGameSound::MiniBossGetHit() {
    constexpr float minInterval = 0.1f;   // s
    if (Time::Now() - lastHitTime <= minInterval) return;
    lastHitTime = Time::Now();
    PlayOnce(miniboss_get_hit, 0.3f);
}

void InGameSound::BossPartExplode() {
    if (std::exchange(lastBreakTime, Time::Now()) != Time::Now()) PlayOnce(boss_part_explode);
}

COMPONENT(InGameSound)
