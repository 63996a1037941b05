#include "battle/display/ui_navi_in_game.h"

#include "battle/game_controller.h"
#include "data/game_data.h"

void UINaviInGame::Created() {
    instance = this;
    const UIPlayerInfor* player = UIPlayerInfor::Instance();
    if (!player) return;
    const DataKeeper& keeper = *GameData::Instance()->dataKeeper();
    if (const ShipInfo* ship = keeper.GetShipInfo(keeper.CurrentSelectedShipId())) mShip = *ship;
    mode = player->curModePlay;
    curLevel = player->currentLevel;
}

bool UINaviInGame::isLevelPassed() const {
    bool isHard = GameController::Instance()->isHardMode();
    return GameData::Instance()->dataKeeper()->GetStarRatingByLevel(UIPlayerInfor::Instance()->currentLevel, isHard) >
           0;
}

COMPONENT(UINaviInGame)
