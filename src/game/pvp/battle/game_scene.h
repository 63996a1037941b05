#pragma once

#include "game/core/references.h"
#include "game/core/singleton.h"
#include "game/pvp/battle/popup_pvp_result.h"
#include "game/pvp/online_game_data.h"
#include "game/pvp/online_player_data_ui.h"
#include "game/ui/confirm_box.h"
#include "platform/audio/audio_clip.h"

// A row of lives.
class UIImageDot : public Component {
public:
    void SetMax(int max);        // shows that many dots; the dots are this node's children
    void DrawnDot(int number);   // fills the first ones

private:
    SpriteName image_Select, image_nonSelect;
    PrefabPath dot;
    PROPERTIES(Component, image_Select, image_nonSelect, dot)
};

// Shows this player's share of the two scores.
class OnlinePlayerScoreBarUI : public Component {
public:
    static float Ratio();
    void UpdateBar();
    void LateUpdate() override;

private:
    Sprite* scoreBar = nullptr;
    Node* mark = nullptr;   // rides on the end of the fill
    Tween t;
    PROPERTIES(Component, scoreBar, mark)
};

// The duel's display: both cards with their scores and lives, the clock, the message in the middle and the result. It
// also holds this player's score and lives.
class GameScene : public SceneSingleton<GameScene>, public BackHandler {
public:
    int Score() const { return score; }
    void AddScore(int points);
    void SetLife(int value);
    int life = OnlineGameData::Online_Live;

    void ShowPlayers();
    void ShowOpponent();   // score, lives and connection, as its properties have them
    // On both cards, as neither player hears from the other.
    void ShowReconnect(bool isShown) {
        myPlayerDataView->SetReconnecting(isShown);
        ShowOtherReconnect(isShown);
    }
    void ShowOtherReconnect(bool isShown) { otherPlayerDataView->SetReconnecting(isShown); }

    void ShowMessage(const std::string& text);   // hidden if empty
    void ShowCountDown(int seconds);
    void ShowClock(double seconds);
    void StopClock(double seconds);
    void ShowLifeBonus(int bonus);
    void HideLifeBonus() { Panel_LiveCount->SetActive(false); }

    // Stops the time, with whatever the display was saying or asking.
    void Freeze();
    // Freezes the battle, decides the match, settles it and shows the result. With `win` false the ship is lost.
    void ActiveWinPanel(bool win);
    PopupPvPReSult& Result() const { return *result; }

    bool OnBack() override;

private:
    int score = 0, shownOtherScore = 0;
    Tween clockPulse;
    Ref<ConfirmBox> surrenderQuestion;

    OnlinePlayerDataUI *myPlayerDataView = nullptr, *otherPlayerDataView = nullptr;
    UIImageDot *ui_dot_playerLive = nullptr, *ui_dot_enemyLive = nullptr;
    OnlinePlayerScoreBarUI* scoreBar = nullptr;
    Text *countDownTimeText = nullptr, *ui_onlineMainText = nullptr, *Text_LiveNum = nullptr, *Text_LiveScore = nullptr;
    Node *messageBanner = nullptr, *Panel_LiveCount = nullptr;
    PopupPvPReSult* result = nullptr;
    AudioClip tickSound, goSound, bonusSound;
    PROPERTIES(SceneSingleton, myPlayerDataView, otherPlayerDataView, ui_dot_playerLive, ui_dot_enemyLive, scoreBar,
               countDownTimeText, ui_onlineMainText, Text_LiveNum, Text_LiveScore, messageBanner, Panel_LiveCount,
               result, tickSound, goSound, bonusSound)
};
