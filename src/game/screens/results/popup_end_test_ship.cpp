#include "game/screens/results/popup_end_test_ship.h"

#include "game/core/in_game_sound.h"
#include "game/core/sound_manager.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/fader_scene.h"

COMPONENT(PopupEndTestShip)

void PopupEndTestShip::Quit() {
    if (std::exchange(buttonClicked, true)) return;
    SoundManager::Instance().StopAllSoundAndMusic();
    if (InGameSound* sound = InGameSound::Instance()) sound->ButtonMainMenu();
    UIPlayerInfor::Instance()->curTab = TAB_TYPE::TAB_UPGRADE;
    FaderScene::Instance().GotoScreen(SCREEN_NAME::HOME);
}

void PopupEndTestShip::Replay() {
    if (std::exchange(buttonClicked, true)) return;
    SoundManager::Instance().StopAllSoundAndMusic();
    if (InGameSound* sound = InGameSound::Instance()) sound->ButtonReplay();
    FaderScene::Instance().GotoScreen(SCREEN_NAME::TESTSHIP);
}
