#pragma once

#include "game/battle/hud/objective.h"
#include "game/screens/results/pausing_popup.h"
#include "platform/ui/toggle.h"

// The pause menu: level progress, star objectives, and the sound, music and control settings.
class PopupMenuInGame : public PausingPopup {
public:
    void Toogle_OnCLick(Toggle* toggle);
    void Resume_OnClick();
    void Back_MainMenu();   // discards the battle's progress

    void OnEnable() override;
    void Start() override;

private:
    void ShowProgress();
    void ShowObjectives();
    void ShowSwitches();

    Toggle *tog_sound = nullptr, *tog_music = nullptr;
    Toggle *tog_control = nullptr, *tog_controlB = nullptr;   // the two control styles; exactly one is on
    Text* level_infor = nullptr;
    Objective *oneStar = nullptr, *twoStar = nullptr, *threeStar = nullptr;   // won, in time, no hoarder escaped
    bool isInited = false;
    METHODS(Resume_OnClick, Back_MainMenu)
    PROPERTIES(PausingPopup, tog_sound, tog_music, tog_control, tog_controlB, level_infor, oneStar, twoStar, threeStar)
};
