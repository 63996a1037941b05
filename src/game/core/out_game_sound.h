#pragma once

#include "game/core/sound_catalogue.h"

// Menu sounds. The first instance is kept across scenes.
class OutGameSound : public SoundCatalogue {
public:
    // Null until the first menu has loaded.
    static OutGameSound* Instance() { return instance; }

    void PlaySoundClickButton() { Once(effBtnClick, 0.5f); }
    void PlayNextButtonSound() { Once(btnNext); }
    void PlayButtonBackSound() { Once(buttonBack); }
    void PlayButtonPlayHome() { Once(buttonPlayHome); }
    void PlayEffChangeScreen() { Once(effChangeScreen); }

    void PlaySoundGacha(bool five) { Once(five ? gachax5Sound : gachaSound); }
    void StopSoundGacha(bool five) { Manager().StopSound(five ? gachax5Sound : gachaSound); }
    void PlayEffectUpgrade(bool success) { Once(success ? upgrade : upgrade_fail); }
    void PlayEffectEvolve() { PlaySoundClickButton(); }
    void PlayEvolveSound() { Once(evolveSound); }
    void PlayUnlockSound() { Once(unlockSound); }
    void PlaySoundClaimCoin() { Once(claimCoinReward); }
    void PlaySoundClaimGem() { Once(claimGemReward); }
    void PurchaseSuccessful() { Once(purchaseSuccessful); }

    void PlaySoundTrackHome() { Music(trackHome, 0.4f, true); }
    void StopSoundTrackHome() { Manager().StopMusic(trackHome); }
    void PlayFadeInBgMusicsHome() { Manager().FadeInMusic(trackHome, 1); }
    void FadeOutBgMusicsHome() { Manager().FadeOutMusic(trackHome, 0.9f); }
    void StopAllSound() { Manager().StopAllSoundAndMusic(); }

    void Created() override;

private:
    static inline Ref<OutGameSound> instance;
    AudioClip effBtnClick, btnNext, buttonBack, buttonPlayHome, effChangeScreen, gachaSound, gachax5Sound;
    AudioClip upgrade, upgrade_fail, evolveSound, unlockSound, claimCoinReward, claimGemReward, purchaseSuccessful;
    AudioClip trackHome;

    CALLED(PlaySoundClickButton, PlayNextButtonSound, PlayButtonBackSound, PlayButtonPlayHome, PlayEffChangeScreen,
           PlaySoundGacha, StopSoundGacha, PlayEffectUpgrade, PlayEffectEvolve, PlayEvolveSound, PlayUnlockSound,
           PlaySoundClaimCoin, PlaySoundClaimGem, PurchaseSuccessful, PlaySoundTrackHome, StopSoundTrackHome,
           PlayFadeInBgMusicsHome, FadeOutBgMusicsHome, StopAllSound)
    AUTHORED(SoundCatalogue, effBtnClick, btnNext, buttonBack, buttonPlayHome, effChangeScreen, gachaSound,
             gachax5Sound, upgrade, upgrade_fail, evolveSound, unlockSound, claimCoinReward, claimGemReward,
             purchaseSuccessful, trackHome)
};
