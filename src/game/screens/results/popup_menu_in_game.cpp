#include "game/screens/results/popup_menu_in_game.h"

#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/core/in_game_sound.h"
#include "game/core/sound_manager.h"
#include "game/core/ui_localization.h"
#include "game/services/monetization/advertisements.h"
#include "game/ui/screen_preview.h"
#include "platform/graphics/window.h"

COMPONENT(PopupMenuInGame)

void PopupMenuInGame::OnEnable() {
    ShowProgress();
    ShowObjectives();
    ShowSwitches();
}

void PopupMenuInGame::Start() {
    for (Toggle* toggle : {tog_sound, tog_music, tog_control, tog_controlB}) {
        toggle->onChange = [this, toggle](bool) { Toogle_OnCLick(toggle); };
    }
    isInited = true;
}

void PopupMenuInGame::ShowProgress() {
    const GameController& battle = *GameController::Instance();
    int wave = battle.WaveNumber(), count = battle.isTestShip() ? 0 : battle.WaveCount();
    const char* key = battle.isHardMode() ? "lbl_pause_hard_level_wave" : "lbl_pause_current_level_wave";
    level_infor->text = count ? UILocalization::GetLocalizedValue(key, battle.currentLevelNumber, wave, count)
                              : UILocalization::GetLocalizedValue(LocalizationKey::lbl_pause_current_wave, wave);
}

void PopupMenuInGame::ShowObjectives() {
    using enum Objective::State;
    const GameController& battle = *GameController::Instance();
    bool hasStars = !battle.isTestShip() && !battle.isEndless();
    if (!hasStars) return oneStar->GetNode()->Parent()->SetActive(false);
    oneStar->Show(battle.isWinLevel() ? Done : Open);
    bool isTimeOver = battle.IsLastWave() && !battle.waveTiming;
    twoStar->Show(battle.failConditionTwo ? Failed : isTimeOver ? Done : Open);
    bool hoardersLeft = battle.killedHoarder != battle.totalHoarder;
    threeStar->Show(battle.hoarderVanished ? Failed
                    : hoardersLeft         ? Open
                                           : Done,
                    UINaviInGame::Instance()->CountHoarders());
}

// The switches aren't enabled yet, so they don't slide.
void PopupMenuInGame::ShowSwitches() {
    tog_sound->Set(SoundManager::Instance().SoundOn());
    tog_music->Set(SoundManager::Instance().MusicOn());
    bool styleA = GameController::Instance()->playerShip->controlStyleA;
    tog_control->Set(styleA);
    tog_controlB->Set(!styleA);
}

void PopupMenuInGame::Toogle_OnCLick(Toggle* toggle) {
    if (!isInited) return;
    if (InGameSound* sound = InGameSound::Instance()) sound->ButtonClick();
    if (toggle == tog_music) SoundManager::Instance().SetMusicState(toggle->IsOn());
    else if (toggle == tog_sound) SoundManager::Instance().SetSoundState(toggle->IsOn());
    else GameController::Instance()->playerShip->ChangeControlStyle(toggle == tog_control);
    if (IsOpen()) SoundManager::Instance().MuteSound(false);   // the battle's loops stay silent until it resumes
}

void PopupMenuInGame::Resume_OnClick() {
    Advertisements::Instance().ShowInterstitial([self = Ref(this)] {
        if (self && self->IsOpen()) UINaviInGame::Instance()->HidePopupMenu();
    });
}

void PopupMenuInGame::Back_MainMenu() {
    if (!IsOpen()) return;
    UINaviInGame::Instance()->HidePopupMenu();
    Window::KeepAwake(false);
    SoundManager::Instance().StopAllSoundAndMusic();
    if (InGameSound* sound = InGameSound::Instance()) sound->ButtonBack();
    GameController::Instance()->LeaveBattle();
    if (!GameController::Instance()->isTestShip()) Advertisements::Instance().ShowInterstitial({});
}

static const Node* PreviewPause() {
    UINaviInGame::Instance()->ShowPopupMenu();
    Node* popup = Scene::Find("UICanvas")->Child("Pause");
    popup->Child("Frame/Switches/Music/Toggle")->Get<Toggle>()->Set(false);   // shows both of a switch's texts
    return popup;
}

SCREEN_PREVIEW(.name = "pause", .scene = "SceneInGame", .open = PreviewPause)
