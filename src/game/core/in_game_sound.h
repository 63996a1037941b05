/*
 * Gives game code one named method per battle sound and keeps the clip and its playback settings
 * out of the callers. Typically a method hands a member clip straight to PlayOnce, PlayLoop or
 * PlayMusic; the rate-limited ones also use a time field. Loops have to be ended by a matching
 * stop call or by passing false, and LoopingSound does this by calling the same method with true
 * when it is built and with false when it is destroyed.
 */
#pragma once

#include "game/core/singleton.h"
#include "game/core/sound_catalogue.h"

// Battle sounds, one method per game event. Methods with a `play` parameter start or stop a loop.
class InGameSound : public SceneSingleton<InGameSound, SoundCatalogue> {
public:
    // Does nothing while soundTracks is empty; otherwise the first entry is played and remembered
    // in soundTrackIngame.
    void PlaySoundTrack();
    // Stops all music, so it ends the boss, victory and defeat tracks as well.
    void StopSoundTrack() { Manager().StopAllMusic(); }
    void PlayBossSoundTrack() { PlayMusic(soundtrack_boss, 0.6f, true); }
    void PlayVictory() { PlayMusic(soundtrack_victory, 1, false); }
    void PlayDefeat() { PlayMusic(soundtrack_defeat, 1, false); }
    // The wind has no stop method of its own here; PlayShipEngine ends it when begin is false.
    void PlayAmbienceWind() { PlayLoop(ambience_winds); }

    void ButtonClick() { PlayOnce(button_click); }
    void ButtonReplay() { PlayOnce(button_replay); }
    void ButtonBack() { PlayOnce(button_back); }
    void ButtonPlay() { PlayOnce(button_play); }
    void ButtonRevive() { PlayOnce(button_revive); }
    void ButtonNext() { PlayOnce(button_next); }
    void ButtonMainMenu() { PlayOnce(button_mainmenu); }
    void VictoryStar() { PlayOnce(victory_star); }
    void ObjectiveShown(bool isDone) { PlayOnce(isDone ? objective_done : objective_failed); }
    void RewardsShown() { PlayOnce(rewards_shown); }
    void TextInOut(bool textIn) { PlayOnce(textIn ? text_in : text_out); }
    void BossWarningSound(bool play) { SetLoopPlaying(boss_warning, play, 6); }

    // "gold", "overload", "gunupgrade", "missile", "shield" or "magnet"; others are silent.
    void GetItemSound(const std::string& itemName);
    void OverLoadEffect() { PlayLoop(item_effect_overload); }
    void StopOverLoadEffect() { StopLoop(item_effect_overload); }
    // Unlike the other methods with a play parameter, this plays the clip once; false cuts it
    // short.
    void ShieldHitEffect(bool play);
    void ShieldDownEffect() { PlayOnce(item_effect_shield_powerdown); }
    // Callers can report the event without knowing that it has no sound; both names also stand in
    // METHODS.
    void MagnetEffect() {}   // the magnet is silent
    void StopMagnetLoop() {}

    // Stops the wind ambience too, except at the start of a battle (`begin`).
    void PlayShipEngine(float volume, bool begin);
    // Leaves the wind alone: if PlayShipEngine stopped it, PlayAmbienceWind has to start it again.
    void StopShipEngine() { StopLoop(ship_engine); }
    void ShipEngineWarp() { PlayOnce(ship_engine_warp); }
    void ShipWarpFlight() { PlayOnce(ship_warp_flight); }
    void ShipExplode() { PlayOnce(ship_explode); }
    // Calls within 0.18 s of the last shot played are dropped, not delayed; 1 / 0.18 is about 5.5
    // shots a second.
    void MainGunShot();   // limited to five times a second
    void RocketLaunch() { PlayOnce(rocket_launch); }
    void LaserLaser(bool play) { SetLoopPlaying(laser, play); }
    void RetreatCharge() { PlayOnce(retreatCharge); }
    void RetreatCast() { PlayOnce(retreatCast); }
    void ValiantSuperTurretShot() { PlayOnce(valiantSuperTurret); }
    void SpitfireMissile() { PlayOnce(spitfireMissile, 0.7f); }
    void RedtailRedLaser(bool play) { SetLoopPlaying(redtailLaser, play); }
    void RedtailShootLaser() { PlayOnce(redTailShootLaser); }
    void FizardMissile() { PlayOnce(fizard_missile); }
    void ProximoTurret() { PlayOnce(proximo_turret, 0.8f); }
    void TempestLightning() { PlayOnce(tempest_lightning); }
    void TempestShield() { PlayOnce(tempest_shield); }
    void CorvusSpawnClone() { PlayOnce(corvus_clone); }
    void CryOSpawnHomingIce() { PlayOnce(cryOIce); }

    void EnemyDive() { PlayOnce(enemy_dive); }
    void EnemyCharge() {}   // silent: whole formations do it
    void EnemyShoot() { PlayOnce(enemy_shoot, 0.6f); }
    void EnemyDie() { PlayOnce(enemy_die, 0.45f); }
    void FastAsteroid() {}   // silent
    void EliteDive() { PlayLoop(elite_dive, 0.7f); }
    void EliteStopDive() { StopLoop(elite_dive); }
    // Joins the start and stop methods behind one bool, so that LoopingSound can use them;
    // EliteDive alone doesn't have the signature of Switch.
    void EliteDiveLoop(bool play) { play ? EliteDive() : EliteStopDive(); }
    void EliteShoot() { PlayOnce(elite_shoot); }
    void EliteLaser(bool play) { SetLoopPlaying(elite_laser, play); }
    void EliteCharge() { PlayLoop(elite_charge); }
    void EliteStopCharge() { StopLoop(elite_charge); }
    void EliteChargeLoop(bool play) { play ? EliteCharge() : EliteStopCharge(); }
    void EliteGetHit() { PlayOnce(elite_get_hit, 0.1f); }
    void EliteTankGetHit() { PlayOnce(elite_tank_get_hit, 0.1f); }
    // Shares its clip with EliteTankGetHit, so a change of that clip is heard for both.
    void EliteBravoxGetHit() { PlayOnce(elite_tank_get_hit, 0.1f); }

    void MiniBossShootSmall() { PlayOnce(miniboss_shoot_small); }
    void MiniBossShootMedium() { PlayOnce(miniboss_shoot_medium); }
    void MiniBossDive() { PlayOnce(miniboss_dive); }
    void MiniBossLaser(bool play) { SetLoopPlaying(miniboss_laser, play); }
    void MiniBossTargetBomb() { PlayOnce(miniboss_target_bomb, 0.7f); }
    void MiniBossCharge() { PlayOnce(miniboss_charge); }
    // Has its own timer, so hits on a mini boss don't use up the interval of the boss's hit sound.
    void MiniBossGetHit();   // limited to ten times a second
    void MiniBossDie() { PlayOnce(miniboss_die); }

    // A loop, unlike BossBulletMedium, so true has to be followed by false when the firing ends.
    void BossBulletSmall(bool play) { SetLoopPlaying(boss_bullet_small, play); }
    void BossBulletMedium() { PlayOnce(boss_bullet_medium); }
    void BossLaser(bool play) { SetLoopPlaying(boss_laser, play); }
    void BossPoison() { PlayOnce(boss_poison); }
    void BossBulletHell() { PlayOnce(boss_bullet_hellshoot); }
    void BossRoar() { PlayOnce(boss_roar); }
    void BossAsteroidThrough() { PlayOnce(boss_asteroid_through); }
    void BossAsteroidFallDown() { PlayOnce(boss_asteroid_falldown); }
    void BossClawThrough() { PlayOnce(boss_claw_though); }
    void BossPartExplode();   // parts that break together make one sound
    void BossExplodeDead() { PlayOnce(boss_explode_dead, 3); }
    // A hit 0.05 s after the last one played is dropped without moving lastBossHitTime, so steady
    // fire still sounds about every 0.1 s.
    void BossGetHit();   // limited to ten times a second
    void FulgurosLightBeam() { PlayOnce(fulguros_lightbeam); }

private:
    // Each limited sound has a field of its own, which IsDue moves when the sound is played. With
    // a start of -1, a first call at time 0 passes: 0 - (-1) = 1, more than any interval used.
    double lastHitTime = 0, lastBossHitTime = -1, lastGunTime = -1, lastBreakTime = -1;   // s of game time
    // Set by PlaySoundTrack alone, so it still holds the battle track while boss, victory or
    // defeat music plays.
    AudioClip soundTrackIngame;                                                           // the current track

    // A clip with several variations plays any of them, so the track can differ between battles.
    std::vector<AudioClip> soundTracks{"soundTracks"}, soundTrackHardModes;
    AudioClip soundtrack_boss, soundtrack_victory, soundtrack_defeat, ambience_winds;
    AudioClip button_click, button_replay, button_back, button_play, button_revive, button_next, button_mainmenu;
    AudioClip text_in, text_out, boss_warning, victory_star, objective_done, objective_failed, rewards_shown;
    // One clip for each name in the table of GetItemSound; a new item needs a clip here, a row
    // there and an entry in PROPERTIES.
    AudioClip get_item_gold, get_item_overload, get_item_gun_upgrade, get_item_missile, get_item_shield,
        get_item_magnet;
    AudioClip item_effect_overload, item_effect_shield_hit, item_effect_shield_powerdown, item_effect_magnet;
    AudioClip ship_engine, ship_engine_warp, ship_warp_flight, ship_explode, rocket_launch, laser, retreatCharge;
    AudioClip retreatCast, valiantSuperTurret, spitfireMissile, redtailLaser, redTailShootLaser, fizard_missile;
    AudioClip main_gun, proximo_turret, tempest_lightning, tempest_shield, corvus_clone, cryOIce;
    AudioClip enemy_dive, enemy_charge, enemy_shoot, enemy_die, fastAsteroidClip;
    AudioClip elite_dive, elite_shoot, elite_laser, elite_charge, elite_get_hit, elite_tank_get_hit;
    AudioClip miniboss_shoot_small, miniboss_shoot_medium, miniboss_dive, miniboss_laser, miniboss_target_bomb;
    AudioClip miniboss_charge, miniboss_get_hit, miniboss_die;
    AudioClip boss_bullet_small, boss_bullet_medium, boss_laser, boss_poison, boss_bullet_hellshoot, boss_roar;
    AudioClip boss_asteroid_through, boss_asteroid_falldown, boss_claw_though, boss_part_explode, boss_explode_dead;
    AudioClip boss_get_hit, fulguros_lightbeam;

    // Names the methods literally, so a rename has to be made here too. The list isn't the whole
    // interface: PlayShipEngine, MainGunShot and EliteDiveLoop, for example, aren't in it.
    METHODS(PlaySoundTrack, StopSoundTrack, PlayBossSoundTrack, PlayVictory, PlayDefeat, PlayAmbienceWind, ButtonClick,
            ButtonReplay, ButtonBack, ButtonPlay, ButtonRevive, ButtonNext, ButtonMainMenu, TextInOut, BossWarningSound,
            GetItemSound, OverLoadEffect, StopOverLoadEffect, ShieldHitEffect, ShieldDownEffect, MagnetEffect,
            StopMagnetLoop, StopShipEngine, ShipEngineWarp, ShipWarpFlight, ShipExplode, RocketLaunch, LaserLaser,
            RetreatCharge, RetreatCast, ValiantSuperTurretShot, SpitfireMissile, RedtailRedLaser, RedtailShootLaser,
            FizardMissile, ProximoTurret, TempestLightning, TempestShield, CorvusSpawnClone, CryOSpawnHomingIce,
            EnemyDive, EnemyCharge, EnemyShoot, EnemyDie, FastAsteroid, EliteDive, EliteStopDive, EliteShoot,
            EliteLaser, EliteCharge, EliteStopCharge, EliteGetHit, EliteTankGetHit, EliteBravoxGetHit,
            MiniBossShootSmall, MiniBossShootMedium, MiniBossDive, MiniBossLaser, MiniBossTargetBomb, MiniBossCharge,
            MiniBossGetHit, MiniBossDie, BossBulletSmall, BossBulletMedium, BossLaser, BossPoison, BossBulletHell,
            BossRoar, BossAsteroidThrough, BossAsteroidFallDown, BossClawThrough, BossPartExplode, BossExplodeDead,
            BossGetHit, FulgurosLightBeam)
    PROPERTIES(SceneSingleton, soundTracks, soundTrackHardModes, soundtrack_boss, soundtrack_victory, soundtrack_defeat,
               ambience_winds, button_click, button_replay, button_back, button_play, button_revive, button_next,
               button_mainmenu, text_in, text_out, boss_warning, get_item_gold, get_item_overload, get_item_gun_upgrade,
               get_item_missile, get_item_shield, get_item_magnet, item_effect_overload, item_effect_shield_hit,
               item_effect_shield_powerdown, item_effect_magnet, ship_engine, ship_engine_warp, ship_warp_flight,
               ship_explode, rocket_launch, laser, retreatCharge, retreatCast, valiantSuperTurret, spitfireMissile,
               redtailLaser, redTailShootLaser, fizard_missile, proximo_turret, tempest_lightning, tempest_shield,
               corvus_clone, cryOIce, enemy_dive, enemy_charge, enemy_shoot, enemy_die, fastAsteroidClip, elite_dive,
               elite_shoot, elite_laser, elite_charge, elite_get_hit, elite_tank_get_hit, miniboss_shoot_small,
               miniboss_shoot_medium, miniboss_dive, miniboss_laser, miniboss_target_bomb, miniboss_charge,
               miniboss_get_hit, miniboss_die, boss_bullet_small, boss_bullet_medium, boss_laser, boss_poison,
               boss_bullet_hellshoot, boss_roar, boss_asteroid_through, boss_asteroid_falldown, boss_claw_though,
               boss_part_explode, boss_explode_dead, boss_get_hit, fulguros_lightbeam, main_gun, victory_star,
               objective_done, objective_failed, rewards_shown)
};

// Plays a loop while it exists. As a local of a coroutine, it also ends when the coroutine is stopped:
//
//     LoopingSound sound(&InGameSound::BossLaser);
class LoopingSound {
public:
    using Switch = void (InGameSound::*)(bool play);

    explicit LoopingSound(Switch loop) : loop(loop) { Set(true); }
    // Nothing is counted: of two objects with the same method, the first to go already passes
    // false.
    ~LoopingSound() { Set(false); }
    // A copy would pass false when it is destroyed, ending the loop while the original still
    // exists. Declaring this also leaves the class without a move.
    LoopingSound(const LoopingSound&) = delete;
    LoopingSound& operator=(const LoopingSound&) = delete;

private:
    // Looks the singleton up at each call instead of keeping a pointer, because the object may
    // outlive the scene's InGameSound; with none there, nothing is called.
    void Set(bool play) const {
        if (InGameSound* sound = InGameSound::Instance()) (sound->*loop)(play);
    }

    // False must mean stop for the method given. The type alone doesn't ensure that:
    // ObjectiveShown and TextInOut also take one bool, but would play their other clip at the end.
    Switch loop;
};
