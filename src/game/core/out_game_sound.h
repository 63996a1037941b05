/*
 * Gives each menu event a method that picks the clip, so callers say what happened and don't
 * handle clips. Effects go through PlayOnce, and stops and fades go to the sound manager. The home
 * music's start, stop and fade methods all use trackHome, so they act on the same track.
 */
#pragma once

#include "game/core/singleton.h"
#include "game/core/sound_catalogue.h"

// Menu sounds. The first instance is kept across scenes.
class OutGameSound : public SceneSingleton<OutGameSound, SoundCatalogue> {
public:
    void PlaySoundClickButton() { PlayOnce(effBtnClick, 0.5f); }
    void PlayNextButtonSound() { PlayOnce(btnNext); }
    void PlayButtonBackSound() { PlayOnce(buttonBack); }
    void PlayButtonPlayHome() { PlayOnce(buttonPlayHome); }
    void PlayEffChangeScreen() { PlayOnce(effChangeScreen); }

    void PlaySoundGacha(bool five) { PlayOnce(five ? gachax5Sound : gachaSound); }
    // Needs the same flag as the PlaySoundGacha call it ends, because the flag selects the clip:
    // stopping with false leaves gachax5Sound alone.
    void StopSoundGacha(bool five) { Manager().StopSound(five ? gachax5Sound : gachaSound); }
    void PlayEffectUpgrade(bool success) { PlayOnce(success ? upgrade : upgrade_fail); }
    // Shares the click's clip and its 0.5 argument, so a change to the click changes this too.
    // PlayEvolveSound has a clip of its own.
    void PlayEffectEvolve() { PlaySoundClickButton(); }
    void PlayEvolveSound() { PlayOnce(evolveSound); }
    void PlayUnlockSound() { PlayOnce(unlockSound); }
    void PlaySoundClaimCoin() { PlayOnce(claimCoinReward); }
    void PlaySoundClaimGem() { PlayOnce(claimGemReward); }
    void PurchaseSuccessful() { PlayOnce(purchaseSuccessful); }

    void PlaySoundTrackHome() { PlayMusic(trackHome, 0.4f, true); }
    void StopSoundTrackHome() { Manager().StopMusic(trackHome); }
    void PlayFadeInBgMusicsHome() { Manager().FadeInMusic(trackHome, 1); }
    void FadeOutBgMusicsHome() { Manager().FadeOutMusic(trackHome, 0.9f); }
    void StopAllSound() { Manager().StopAllSoundAndMusic(); }

    // The base OnCreate would make the newest copy the instance. KeepFirstInstance calls it for
    // the first copy only, and a later one destroys its own node.
    void OnCreate() override { KeepFirstInstance(); }

private:
    AudioClip effBtnClick, btnNext, buttonBack, buttonPlayHome, effChangeScreen, gachaSound, gachax5Sound;
    AudioClip upgrade, upgrade_fail, evolveSound, unlockSound, claimCoinReward, claimGemReward, purchaseSuccessful;
    AudioClip trackHome;

    METHODS(PlaySoundClickButton, PlayNextButtonSound, PlayButtonBackSound, PlayButtonPlayHome, PlayEffChangeScreen,
            PlaySoundGacha, StopSoundGacha, PlayEffectUpgrade, PlayEffectEvolve, PlayEvolveSound, PlayUnlockSound,
            PlaySoundClaimCoin, PlaySoundClaimGem, PurchaseSuccessful, PlaySoundTrackHome, StopSoundTrackHome,
            PlayFadeInBgMusicsHome, FadeOutBgMusicsHome, StopAllSound)
    PROPERTIES(SceneSingleton, effBtnClick, btnNext, buttonBack, buttonPlayHome, effChangeScreen, gachaSound,
               gachax5Sound, upgrade, upgrade_fail, evolveSound, unlockSound, claimCoinReward, claimGemReward,
               purchaseSuccessful, trackHome)
};
