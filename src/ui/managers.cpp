/*
 * Builds the game data and the player info once; when GameData already has an instance, nothing is
 * done. The data is initialised before it is loaded.
 */
#include "ui/managers.h"

#include "data/game_data.h"
#include "hangar/ui_player_infor.h"
#include "ui/check_live_time.h"

void MakeManagers() {
    if (GameData::Instance()) return;
    auto* data = Node::Make("GameData")->Add<GameData>();
    data->Init();
    data->LoadData();
    data->InitDataQuest();
    data->formulaType = FormulaType::LowInflation;
    data->upgradeType = FormulaType::ExHigh;
    Node::Make("UIPlayerInfor")->Add<UIPlayerInfor>()->Init();
    CheckLiveTime::Instance();   // begins to look after them
}
