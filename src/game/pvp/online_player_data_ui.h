#pragma once

#include "game/pvp/online_player_infor.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"

// A player's card in the lobby, the match or its result. Each kind of card has the widgets that it needs.
class OnlinePlayerDataUI : public Component {
public:
    void Show(const OnlinePlayerInfor& data, bool isMine);
    void ShowScore(int score);
    // Counts up what the match has won or cost, after a second. A change of 0 isn't shown.
    void ShowAddEffect(int addAreaPoint, int addCoin, int addGem);
    void SetDisconnect(bool isDis);
    void SetReconnecting(bool isReconnecting);

private:
    void ShowShips(const std::array<int, 3>& shipID);

    Optional<Text*> ui_text_playerName, ui_text_playerPower, ui_text_score, ui_text_onlinePoint, ui_text_onlineRank;
    Optional<Text*> ui_text_endgame_onlinePoint, ui_text_onlineCoin, gemText;   // each in a node with its icon
    Optional<Sprite*> ui_image_avatar, ui_image_flag, ui_image_ship_main, ui_image_ship_mini1, ui_image_ship_mini2;
    std::vector<Visual*> accents;   // take the side's colour
    Optional<Node*> ui_go_score_outOfLife, ui_disCnt_object, reconnectImage;
    PROPERTIES(Component, ui_text_playerName, ui_text_playerPower, ui_text_score, ui_text_onlinePoint,
               ui_text_onlineRank, ui_text_endgame_onlinePoint, ui_text_onlineCoin, gemText, ui_image_avatar,
               ui_image_flag, ui_image_ship_main, ui_image_ship_mini1, ui_image_ship_mini2, accents,
               ui_go_score_outOfLife, ui_disCnt_object, reconnectImage)
};
