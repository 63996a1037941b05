/*
 * Implements the battle sounds that need more than a single call: the start of the track, the
 * choice of an item's clip, the engine loop and the sounds with a rate limit. The limited ones go
 * through IsDue, which compares game time with a field kept for that sound and drops calls that
 * come too early.
 */
#include "game/core/in_game_sound.h"

namespace {

// Sounds that would otherwise repeat so fast that they merge into a rattle.
constexpr float hitInterval = 0.1f, gunInterval = 0.18f;   // s

// Rate limit: returns true, and updates `lastTime`, if more than `interval` has passed since `lastTime`.
bool IsDue(double& lastTime, float interval) {
    if (Time::Now() - lastTime <= interval) return false;
    lastTime = Time::Now();
    return true;
}

}   // namespace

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
    // Played once, yet it can be cut short, so the stop goes through the manager instead of
    // StopLoop.
    if (play) PlayOnce(item_effect_shield_hit);
    else Manager().StopSound(item_effect_shield_hit);
}

void InGameSound::PlayShipEngine(float volume, bool begin) {
    if (!begin) StopLoop(ambience_winds);
    PlayLoop(ship_engine, volume);
}

void InGameSound::MainGunShot() {
    if (IsDue(lastGunTime, gunInterval)) PlayOnce(main_gun);
}

void InGameSound::MiniBossGetHit() {
    if (IsDue(lastHitTime, hitInterval)) PlayOnce(miniboss_get_hit, 0.3f);
}

void InGameSound::BossGetHit() {
    if (IsDue(lastBossHitTime, hitInterval)) PlayOnce(boss_get_hit, 0.5f);
}

void InGameSound::BossPartExplode() {
    // An interval of 0 still rejects a second call at the same time, since the difference is then
    // 0.
    if (IsDue(lastBreakTime, 0)) PlayOnce(boss_part_explode);
}

COMPONENT(InGameSound)
