#include "game/app/managers.h"

#include "game/data/game_data.h"
#include "game/session/check_live_time.h"
#include "game/session/ui_player_infor.h"

void CreateManagers() {
    if (GameData::Instance()) return;
    auto* data = Node::Create("GameData")->Add<GameData>();
    data->Init();
    data->LoadData();
    data->InitDataQuest();
    data->formulaType = FormulaType::LowInflation;
    data->upgradeType = FormulaType::ExHigh;
    Node::Create("UIPlayerInfor")->Add<UIPlayerInfor>()->Init();
    CheckLiveTime::Instance();   // starts the periodic checks
}
