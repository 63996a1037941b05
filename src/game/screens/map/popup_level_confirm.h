#pragma once

#include "game/data/reward.h"
#include "game/screens/rewards/reward_cell.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/dismissible_popup.h"
#include "game/ui/fader_scene.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"
#include "platform/ui/progress_bar.h"

// Shown before a level starts: its rewards, its requirements, and the choice of ship and boosters.
class PopupLevelConfirm : public DismissiblePopup<PopupLevelConfirm> {
public:
    void ShowPopup(int level, MODE_PLAY playMode);
    void SetCallBackNextLevel(std::function<void()> action) { callBackNextLevel = std::move(action); }

    void Play_OnClick();
    void Dismiss() override;
    void SwitchShip_OnClick();   // cycles to the next ship
    void SelectShip_OnClick();   // opens the ship selection
    void Upgrade_OnClick();
    void LeaveBattleFor(TAB_TYPE tab);

    void Start() override;
    void OnEnable() override;

    std::function<void()> callBackNextLevel;          // called by Play before the level starts
    SCREEN_NAME exitScreen = SCREEN_NAME::LEVELMAP;   // where closing leads after a battle

private:
    void ShowRequirement();
    void ShowLevelDifficulty();
    void ShowRewards();
    void ConsumeBoost();
    void ReportWin() const;
    void UpdateGold();

    Text *txt_level = nullptr, *txt_powerShip = nullptr, *txt_cur_power = nullptr, *txt_cur_gold = nullptr;
    Text* shipName = nullptr;
    std::vector<Sprite*> g_star;
    std::vector<RewardCell*> listViewReward;
    std::vector<Node*> stars;   // the ship's evolution ranks
    Sprite* img_cur_ship = nullptr;
    std::vector<Node*> power;         // the ship's power beside the level's
    Text* txt_hard_equal = nullptr;   // replaces it in hard mode
    ProgressBar* powerBar = nullptr;
    Sprite* powerFill = nullptr;
    Button *btnPlay = nullptr, *btnSwitchShip = nullptr;
    Button* btn_tooltip_star = nullptr;   // covers the locked play button
    Node* starsMissing = nullptr;
    Text *txt_sum_star = nullptr, *txt_star_require = nullptr;
    bool isPlayPressed = false;
    int curLevel = 1;
    MODE_PLAY currentPlayMode = MODE_PLAY::CAMPAIGN;
    METHODS(Play_OnClick, SwitchShip_OnClick, SelectShip_OnClick, Upgrade_OnClick)
    PROPERTIES(DismissiblePopup, txt_level, txt_powerShip, txt_cur_power, txt_cur_gold, shipName, g_star,
               listViewReward, stars, img_cur_ship, power, txt_hard_equal, powerBar, powerFill, btnPlay, btnSwitchShip,
               btn_tooltip_star, starsMissing, txt_sum_star, txt_star_require)
};
