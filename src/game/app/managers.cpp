/*
 * Creates the long-lived managers and loads their data. LoadGameData, LoadSave and StartSession
 * build on each other and must run in that order; each checks for its own result first, so a
 * repeated call is harmless. StartOnline stands apart from them and creates its clients by asking
 * for their instances.
 */
#include "game/app/managers.h"

#include "game/core/ulvo.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/pvp/duel_stake.h"
#include "game/pvp/online_game_data.h"
#include "game/services/analytics/analytics_uploader.h"
#include "game/services/monetization/advertisements.h"
#include "game/services/monetization/purchaser.h"
#include "game/services/monetization/sandbox_store.h"
#include "game/services/online/auto_load_mail_to_local.h"
#include "game/services/online/b_main.h"
#include "game/services/online/fb_manager.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/sync_data_manager.h"
#include "game/session/check_live_time.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/save_warning.h"
#include "platform/base/random.h"

void LoadGameData() {
    if (GameData::Instance()) return;
    auto* data = Node::Create("GameData")->Add<GameData>();
    data->Init();
    data->LoadData();
    data->formulaType = FormulaType::LowInflation;
    data->upgradeType = FormulaType::ExHigh;
}

void LoadSave() {
    // GameData must exist by now, as its instance is used without a check.
    if (GameData::Instance()->dataKeeper()) return;
    GameData::Instance()->InitDataQuest();
    // Remembered because the refund may save and so move the time forward, which would make this
    // device's save look newer than its last real play.
    const int lastSaveTime = DataKeeper::LastSaveTime();
    DuelStake::RefundFee();                      // if the game was killed during a search
    DataKeeper::SetLastSaveTime(lastSaveTime);   // nobody has played since
}

void StartSession() {
    if (UIPlayerInfor::Instance()) return;
    // Comes first because its instance is what marks the session as started.
    Node::Create("UIPlayerInfor")->Add<UIPlayerInfor>()->Init();
    OnlineGameData::ResumeSettlement();
    CheckLiveTime::Instance();   // starts the periodic checks
    SaveWarning::Instance();
    Purchaser::Instance().Connect(std::make_unique<SandboxStore>());
    Advertisements::Instance().Connect(AdServices::Default());
}

void CreateManagers() {
    LoadGameData();
    LoadSave();
    StartSession();
}

// The results are ignored on purpose: the first call of Instance creates the client.
void StartOnline() {
    SyncDataManager::Instance();
    MyPlayFabManager::Instance();
    FBManager::Instance();
    BMain::Instance();
    AutoLoadMailToLocal::Instance();
    AnalyticsUploader::Instance();
}

// Consecutive seeds give each generator its own sequence: 7 becomes 7, 8, 9 and 10 in the listed
// order. Reordering the list changes what a given seed replays.
void SeedRandomGenerators(uint64_t seed) {
    for (Random* generator : {&Random::gameplay, &Random::cosmetic, &Static::rng, &Ulvo::rng})
        *generator = Random(seed++);
}
