/*
 * Holds the dialog's widgets and the two values its painting and Play work from, curLevel and
 * currentPlayMode. ShowPopup sets both and has to run before the dialog is used; until then they
 * mean level 1 of the normal campaign. The widget pointers start as null and are used without a
 * check, so they must be filled in first.
 */
#pragma once

#include "hangar/ui_player_infor.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"
#include "platform/ui/progress.h"
#include "ui/singleton_layer.h"

// Stands between choosing a level and playing it: what it brings, what it asks for, and what to take along.
class PopupLevelConfirm : public SingletonLayer<PopupLevelConfirm> {
public:
    void ShowPopup(int level, MODE_PLAY playMode);
    void SetCallBackNextLevel(std::function<void()> action) { callBackNextLevel = std::move(action); }

    void Play_OnClick();
    void Close_OnClick();
    void SwitchShip_OnClick();
    void Upgrade_OnClick();
    bool Back() override;

    void Enabled() override;

    // May be left empty; Play then goes straight on.
    std::function<void()> callBackNextLevel;   // Play runs it first

private:
    void ShowRequirement();
    void ShowLevelDifficulty();
    void ShowRewards();
    void ConsumeBoost();
    void UpdateGold();

    // txt_powerShip shows the power the level asks for, txt_cur_power that of the selected ship.
    Text *txt_level = nullptr, *txt_powerShip = nullptr, *txt_cur_power = nullptr, *txt_cur_gold = nullptr;
    Text* shipName = nullptr;
    // The player's rating for the level, unlike stars below.
    std::vector<Sprite*> g_star;
    std::vector<Node*> listViewReward;
    std::vector<Node*> stars;   // the ship's evolve marks
    Sprite* img_cur_ship = nullptr;
    Progress* powerBar = nullptr;
    Button *btnPlay = nullptr, *btnSwitchShip = nullptr, *btnUpgrade = nullptr;
    Text* txt_star_require = nullptr;
    // Raised by the first press of Play and not lowered again in this class.
    bool isPlayPressed = false;
    int curLevel = 1;
    MODE_PLAY currentPlayMode = MODE_PLAY::CAMPAIGN;
    CALLED(Play_OnClick, Close_OnClick, SwitchShip_OnClick, Upgrade_OnClick)
    AUTHORED(SingletonLayer, txt_level, txt_powerShip, txt_cur_power, txt_cur_gold, shipName, g_star, listViewReward,
             stars, img_cur_ship, powerBar, btnPlay, btnSwitchShip, btnUpgrade, txt_star_require)
};
