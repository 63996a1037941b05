#include "game/screens/results/result_popup.h"

#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/core/in_game_sound.h"
#include "game/core/out_game_sound.h"
#include "game/core/sound_manager.h"
#include "game/data/game_data.h"
#include "game/screens/map/popup_level_confirm.h"
#include "game/screens/quests/popup_quest_progress.h"
#include "game/services/monetization/advertisements.h"
#include "game/services/monetization/cross_ads_manager.h"
#include "game/session/quests/quest_keeper.h"
#include "game/session/ui_player_infor.h"
#include "platform/input/touch.h"

namespace {

constexpr float skipFactor = 0.15f;   // scales the reveal's pauses after a tap
constexpr int crossAdsLevel = 16;     // cross-promotion icons appear after this level

// Returns the next queued tutorial, if any.
std::optional<TutorialData> FirstTutorial() {
    const std::vector<TutorialData>& queue = Save().GetTutorialQueue();
    return queue.empty() ? std::nullopt : std::optional(queue.front());
}

// The level map, unless the next tutorial begins on the home screen.
SCREEN_NAME MenuScreen() {
    using enum TutorialData;
    std::optional<TutorialData> first = FirstTutorial();
    bool isAtHome = first == Endless || first == UnlockShip || first == UnlockHardMode;
    return isAtHome ? SCREEN_NAME::HOME : SCREEN_NAME::LEVELMAP;
}

}   // namespace

void ResultPopup::Open() {
    isSkipping = isLeaving = false;
    if (goFocus) goFocus->SetActive(false);
    GetNode()->SetActive(true);
    // Later, so that it includes what the popup reports to the quests as it opens.
    CallLater([] { Quests().SaveIfChanged(); }, 0);
}

void ResultPopup::ShowQuestProgress() {
    if (!isLeaving) PopupQuestProgress::OpenPopup();
}

void ResultPopup::PlayDefeatMusic() {
    isSilencing = true;
    SoundManager::Instance().StopAllEffectSound();
    SoundManager::Instance().MuteSound(false);
    SoundManager::Instance().MuteLoopSound();
    if (InGameSound* sound = InGameSound::Instance()) {
        sound->StopSoundTrack();
        sound->PlayDefeat();
    }
}

void ResultPopup::OnDisable() {
    CrossAdsManager::HideFloatAds();
    if (!std::exchange(isSilencing, false)) return;
    SoundManager::Instance().MuteSound(true);
    SoundManager::Instance().UnMuteLoopSound();
}

void ResultPopup::PlayButtonSound(void (InGameSound::*sound)()) {
    if (InGameSound* sounds = InGameSound::Instance()) (sounds->*sound)();
}

// Reveal animation

void ResultPopup::Update() {
    isSkipping |= std::ranges::any_of(Touch::Fingers(), [](const Finger& finger) { return finger.isNew; });
}

Coroutine ResultPopup::Pause(float seconds) {
    double startTime = Time::Now();
    // Ends half a frame early to absorb rounding in the summed frame times.
    co_await Until{[this, startTime, seconds] {
        return Time::Now() - startTime > seconds * (isSkipping ? skipFactor : 1) - Time::frame / 2;
    }};
}

void ResultPopup::ShowFloatAds() const {
    if (Save().GetLevelMaxCurrent(false) > crossAdsLevel) CrossAdsManager::ShowFloatAds();
}

void ResultPopup::ShowTutorialPointer() {
    using enum TutorialData;
    std::optional<TutorialData> first = FirstTutorial();
    if (!first) return;
    const std::vector<TutorialData>& done = Save().GetTutorialSuccess();
    if (std::ranges::find(done, *first) != done.end()) return Save().ChangeTutorialQueue(*first, false);
    bool isElsewhere = *first == SelectNewShip || *first == Booster || *first == BackToCampaign;
    if (isElsewhere || !Save().GetEnableTutorial()) return;
    Save().SetTutorialStep(0);
    goFocus->SetActive(true);
}

// Leaving

void ResultPopup::Leave(void (InGameSound::*sound)(), std::function<void()> navigate) {
    if (std::exchange(isLeaving, true)) return;
    CrossAdsManager::HideFloatAds();
    SoundManager::Instance().StopAllSoundAndMusic();
    SoundManager::Instance().MuteSound(true);
    if (sound) PlayButtonSound(sound);
    if (GameController::Instance()->isWinLevel()) GameController::Instance()->PassLvl1();
    Advertisements::Instance().ShowInterstitial([self = Ref(this), navigate = std::move(navigate)] {
        if (self) navigate();
    });
}

void ResultPopup::LeaveTo(SCREEN_NAME screen, void (InGameSound::*sound)()) {
    Leave(sound, [this, screen] {
        AnalyticDataCollector::mapDirectPoint = DirectPoint::endlevel;
        UINaviInGame::Instance()->ReportLevelEnd(GetResult().name, GetResult().stars, "levelmap");
        FaderScene::Instance().GotoScreen(screen);
    });
}

void ResultPopup::LeaveToMenu() { LeaveTo(MenuScreen(), &InGameSound::ButtonMainMenu); }

// Opens the level popup, which starts the battle or, if closed, leaves the scene. A retry reports the level's end at
// once; going on to the next level reports it from that popup.
void ResultPopup::LeaveToLevel(int level, DirectPoint from) {
    bool isRetry = level == UIPlayerInfor::Instance()->currentLevel, isWin = GetResult().name == "win";
    Leave(isRetry ? &InGameSound::ButtonReplay : nullptr, [this, level, from, isRetry, isWin] {
        auto reportEnd = [result = GetResult(), from] {
            UINaviInGame::Instance()->ReportLevelEnd(result.name, result.stars, "ingame", from == DirectPoint::replay);
        };
        if (isRetry) reportEnd();
        if (isRetry && isWin) PlayButtonSound(&InGameSound::ButtonPlay);
        if (OutGameSound* sound = OutGameSound::Instance(); sound && !isRetry) sound->PlayNextButtonSound();
        auto* popup = PopupLevelConfirm::GetInstance();
        popup->ShowPopup(level,
                         GameController::Instance()->isHardMode() ? MODE_PLAY::HARD_CAMPAIGN : MODE_PLAY::CAMPAIGN);
        popup->SetCallBackNextLevel([reportEnd, isRetry, from] {
            AnalyticDataCollector::levelDirectPoint = from;
            if (isRetry) return;
            reportEnd();
            PlayButtonSound(&InGameSound::ButtonNext);
        });
        if (isWin) popup->exitScreen = MenuScreen();
        popup->Show(LAYER_TYPE::POPUP);
    });
}
