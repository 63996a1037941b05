// Real start-ups of several phones against one service.

#include <gtest/gtest.h>

#include "backend/database.h"
#include "game/app/asset_loader.h"
#include "game/app/managers.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/data/save/supply_keeper.h"
#include "game/data/static.h"
#include "game/pvp/duel_stake.h"
#include "game/screens/home/ui_home_controller.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"
#include "game/services/online/reply.h"
#include "game/services/online/snapshot.h"
#include "game/services/online/sync_data_manager.h"
#include "game/session/check_live_time.h"
#include "game/session/quests/quest_keeper.h"
#include "game/ui/popup_manager.h"
#include "harness/slow_disk.h"
#include "harness/test_service.h"
#include "harness/world.h"
#include "platform/base/clock.h"
#include "platform/base/random.h"
#include "platform/graphics/text.h"
#include "platform/io/files.h"
#include "platform/io/preferences.h"

namespace {

// What the player is expected to be asked at a start or a link, and the save chosen. NotAsked also
// asserts that no question appears.
enum class Answer { NotAsked, Local, Online };
using enum Answer;

int LevelsWon() { return Save().GetLevelMaxCurrent(false); }

// Plays several phones in one process. A phone is a data folder of its own under the common root,
// so switching phones means quitting, changing the folder and loading what it holds. The methods
// return the object, so a scenario reads as one chain of steps, and they check their own outcome
// as they go.
class Phones {
public:
    // Quits the game and turns to a phone, new or used before.
    Phones& Use(const std::string& phone) {
        // Before the first start there is no save to write.
        if (LoadedSave()) Save().SaveAllData();
        // Has to come before the folder changes, or the old phone's preferences would end up on
        // the new phone.
        Preferences::Save();
        Scene::Clear();
        // Passing the current phone is allowed and amounts to closing the game on it, which
        // several methods below rely on.
        SetDataFolder(root + "/" + (current = phone));
        Preferences::Load();
        return *this;
    }

    // Starts the game and expects that question, or none.
    Phones& Launch(Answer answer = NotAsked, Network network = Network::Online) {
        Use(current);
        // Applies to this start and stays until something changes it, so a plain Launch brings the
        // phone back online.
        service->SetNetwork(network);
        world.LoadScene("StartingScene");
        // Either the game gets through on its own or it stops at a question. Seven seconds must
        // suffice even if the service fails or stays silent.
        world.RunUntil([] { return AssetLoader::Instance()->isLoaded || PopupManager::IsShowing(); }, 7);
        Choose(answer);
        EXPECT_TRUE(world.RunUntil([] { return AssetLoader::Instance()->isLoaded; }, 2));
        StartSession();
        world.LoadScene("HomeScene");
        return *this;
    }

    Phones& Choose(Answer answer) {
        // Works both ways: an unexpected question fails, and so does one that never came.
        EXPECT_EQ(PopupManager::IsShowing(), answer != NotAsked);
        if (!PopupManager::IsShowing()) return *this;
        // There are two dialogs, one with summaries of both saves and a plain one with two
        // buttons, and their handlers have different names.
        const bool hasSummaries = Scene::Find("LocalSave") != nullptr;
        if (hasSummaries) PopupManager::Instance().Call(answer == Online ? "ServerSaveOnClick" : "LocalSaveOnClick");
        else PopupManager::Instance().Call(answer == Online ? "OkOnClick" : "CancelOnClick");
        world.Run(1.7f);
        return *this;
    }

    // Wins the levels up to that one, and puts the game in the background, which backs it up if it may.
    Phones& Win(int level) {
        // Goes through all levels from the first, so Win(6) after Win(5) wins the first five again
        // and adds one.
        for (int won = 1; won <= level; ++won) Save().UpdateLevelProgress(won, true, true, true, true, false);
        return Pause();
    }
    Phones& Pause() {
        // Both going to the background and coming back can start a backup. The short run lets it
        // reach the service.
        for (bool isPaused : {true, false}) SyncDataManager::Instance().OnPause(isPaused);
        world.Run(0.1f);
        return *this;
    }

    // Create registers the pilot; without it, the phone logs in to an existing one. The reply must
    // arrive within half a second and hold no error.
    Phones& Link(bool create, Answer answer = NotAsked) {
        Reply<std::optional<protocol::Error>> link;
        MyPlayFabManager::LogOnPlayFabFb({"Juno", TestService::password, create, "Menu/Avatars/avatar-03"},
                                         link.Callback());
        world.Run(0.5f);
        EXPECT_FALSE(link.IsRunning() || link->has_value());
        if (answer != NotAsked) Pause();   // must not back up while the player is choosing
        return Choose(answer);
    }

    // Leaves the question open.
    Phones& StartLinking() {
        // The reply is ignored, since the scenario goes on while the player is still choosing.
        MyPlayFabManager::LogOnPlayFabFb({"Juno", TestService::password}, [](auto) {});
        world.Run(1);
        return *this;
    }

    Phones& LoseSave() {
        // The game is closed first. With a save still loaded, the next Launch would write it back
        // and undo the loss.
        Use(current);
        Preferences::DeleteAll();
        return *this;
    }

    Phones& DamageRecord(const char* slot) {
        Use(current);
        // A JSON text that breaks off after its first character, so the record is there but can't
        // be read.
        Preferences::Set(slot, "{");
        world.ExpectError("save record");
        return *this;
    }

    // As if the pilot had played on another phone while this one keeps running.
    Phones& BackUpElsewhere(int level) {
        return EditBackup([level](Json& backup) {
            backup.Set("mcl", level);
            // With a different device named in it, the backup no longer looks like this phone's
            // own.
            backup.Set("di", "another phone");
        });
    }

    Phones& SwitchService(TestService& other) {
        // The game is closed before the address changes, so the next Launch is the first to meet
        // the other service.
        Use(current);
        service = &other;
        OnlineService::SetEndpoint(other.GameEndpoint());
        return *this;
    }

    // Changes the stored backup behind the game's back. The snapshot is stored as text inside a
    // wrapper record, so it is written twice. Needs a readable backup to start from.
    Phones& EditBackup(const std::function<void(Json& snapshot)>& edit) {
        Json snapshot = Backup();
        edit(snapshot);
        return Store(WriteRecord(SyncData::SaveData{"id", snapshot.Write()}).Write());
    }
    Phones& Store(const std::string& text) {
        // Goes through the game's own login, so it writes the data of the player who is logged in
        // now.
        MyPlayFabManager::UpdateUserData(false, "Data", text, [](bool isStored) { EXPECT_TRUE(isStored); });
        world.Run(0.1f);
        return *this;
    }

    // Null if there is none or it is damaged.
    Json Backup() {
        Reply<MyPlayFabManager::UserValue> value;
        MyPlayFabManager::GetUserData(false, "Data", value.Callback());
        EXPECT_TRUE(world.RunUntil([&] { return !value.IsRunning(); }, 1));
        SyncData::SaveData wrapper;
        // The reply is looked at only once it has arrived. A value that doesn't parse as a wrapper
        // yields null.
        bool isValid = !value.IsRunning() && protocol::ReadText(value->text.value_or(""), wrapper);
        return isValid ? Json::Parse(wrapper.data) : Json();
    }

    // The network returns while the game runs.
    Phones& Reconnect() {
        service->SetNetwork(Network::Online);
        // Closing and opening makes the game connect now instead of at its next attempt.
        OnlineService::Main().Close();
        OnlineService::Main().Open();
        world.Run(0.3f);
        EXPECT_TRUE(MyPlayFabManager::IsLoggedOnPlayFab());
        return *this;
    }

    static constexpr backend::Limits limits{.bulkMessages = {0.001, 100}};
    TestService home{limits}, other{limits};
    // Declared after the services, because it is given one of them and has to be destroyed before
    // them.
    World world{"", {.service = &home}};

private:
    // Read once the World above exists, and kept, because Use changes the folder.
    const std::string root = DataFolder();
    std::string current = "A";
    TestService* service = &home;
};

struct RestoreCase {
    const char* name;
    // A plain function pointer, so a scenario can't capture anything and gets all it needs from
    // the phones.
    void (*play)(Phones&);
    int local, online;   // levels won in the end, on the last phone and in its backup; -1: no readable backup
};

// Phone A has won five levels and has a pilot.
Phones& WithPilot(Phones& phones) { return phones.Launch().Win(5).Link(true); }
// Phone B shares that pilot and has gone on to level 8.
Phones& WithTwoPhones(Phones& phones) { return WithPilot(phones).Use("B").Launch().Link(false, Online).Win(8); }

// The two numbers show who won. Equal ones mean the saves were brought together; 5 and 8 mean that
// neither was overwritten. The common rule is that a phone which hasn't yet decided about an
// online save must not back up over it: after a lost save and an offline start, one new win ends
// as 1 and 5. A phone that had decided before going offline sends its 6 levels as soon as it
// reconnects.
const RestoreCase restoreCases[] = {
    {"NewPlayerIsNeverAsked", [](Phones& p) { p.Launch().Win(3).Launch().Win(4); }, 4, 4},
    {"SaveBegunOfflineIsBackedUpLater", [](Phones& p) { p.Launch(NotAsked, Network::Offline).Win(3).Launch(); }, 3, 3},
    {"DecidedPhoneBacksUpOnceOnline",
     [](Phones& p) { p.Launch().Win(3).Launch(NotAsked, Network::Offline).Win(6).Reconnect(); }, 6, 6},
    {"LostSaveIsRestored", [](Phones& p) { p.Launch().Win(5).LoseSave().Launch(Online); }, 5, 5},
    {"LostSaveMayBeGivenUp", [](Phones& p) { p.Launch().Win(5).LoseSave().Launch(Local); }, 0, 0},
    {"DamagedProgressIsRestored", [](Phones& p) { p.Launch().Win(5).DamageRecord("02").Launch(Online); }, 5, 5},
    {"DamagedWalletIsAskedAboutOnce",
     [](Phones& p) { p.Launch().Win(5).DamageRecord("00").Launch(NotAsked, Network::Offline).Launch(Online).Launch(); },
     5, 5},
    {"DamagedProgressOfflineKeepsTheBackup",
     [](Phones& p) { p.Launch().Win(5).DamageRecord("02").Launch(NotAsked, Network::Offline).Reconnect(); }, 0, 5},
    {"RestartOfflineKeepsTheBackup",
     [](Phones& p) { p.Launch().Win(5).LoseSave().Launch(NotAsked, Network::Offline).Win(1).Reconnect(); }, 1, 5},
    {"RestartOnAFailingServiceKeepsTheBackup",
     [](Phones& p) { p.Launch().Win(5).LoseSave().Launch(NotAsked, Network::Failing).Win(1).Reconnect(); }, 1, 5},
    {"RestartOnASilentServiceIsAskedLater",
     [](Phones& p) { p.Launch().Win(5).LoseSave().Launch(NotAsked, Network::Silent).Win(1).Launch(Online); }, 5, 5},
    {"LateBackupIsNeitherOfferedNorOverwritten",
     [](Phones& p) {
         // Started by hand instead of with Launch, because the service has to fall silent between
         // the login and the answer about the backup.
         p.Launch().Win(5).LoseSave().Use("A").world.LoadScene("StartingScene");
         p.world.RunUntil(MyPlayFabManager::IsLoggedOnPlayFab, 1);
         p.home.SetNetwork(Network::Silent);
         // A request without an answer must not hold up the start for good.
         EXPECT_TRUE(p.world.RunUntil([] { return AssetLoader::Instance()->isLoaded; }, 12.5f));
         // The backup turns up in the middle of a game. No question may interrupt it, and the new
         // save must stay off the service.
         p.Reconnect().Choose(NotAsked);
     },
     0, 5},
    {"OwnBackupNeedsNoQuestion", [](Phones& p) { WithPilot(p).Launch().Win(6).Launch(); }, 6, 6},
    {"SaveMovesByPilot", [](Phones& p) { WithPilot(p).Use("B").Launch().Win(1).Link(false, Online).Launch(); }, 5, 5},
    {"NewPhoneMayKeepItsSave", [](Phones& p) { WithPilot(p).Use("B").Launch().Win(7).Link(false, Local); }, 7, 7},
    {"NobodyJoinsAnotherPlayerByCreatingTheSamePilot",
     [](Phones& p) {
         // This phone has more levels than the pilot's backup, so a mix-up would show as 7.
         WithPilot(p).Use("B").Launch().Win(7);
         Reply<std::optional<protocol::Error>> link;
         MyPlayFabManager::LogOnPlayFabFb({"Juno", TestService::password, true, "Menu/Avatars/avatar-03"},
                                          link.Callback());
         EXPECT_TRUE(p.world.RunUntil([&] { return !link.IsRunning(); }, 1));
         EXPECT_EQ((*link)->code, protocol::ErrorCode::NameTaken);
         // Back on the first phone, nothing may have changed: it starts without a question and
         // with its 5 levels.
         p.Choose(NotAsked).Use("A").Launch();
     },
     5, 5},
    {"KilledWhileChoosingIsAskedAgain",
     [](Phones& p) { WithPilot(p).Use("B").Launch().Win(1).StartLinking().Launch(Online); }, 5, 5},
    {"FirstPhoneGetsTheNewerSave", [](Phones& p) { WithTwoPhones(p).Use("A").Launch(Online); }, 8, 8},
    {"FirstPhoneOfflineKeepsTheNewerSave",
     [](Phones& p) { WithTwoPhones(p).Use("A").Launch(NotAsked, Network::Offline).Reconnect(); }, 5, 8},
    {"PausedPhoneKeepsTheNewerSave", [](Phones& p) { WithPilot(p).BackUpElsewhere(8); }, 5, 8},
    {"ResumedPhoneKeepsTheNewerSave",
     [](Phones& p) {
         // The comma makes the phone start and link before the manager is fetched.
         SyncDataManager& sync = (WithPilot(p), SyncDataManager::Instance());
         sync.OnPause(true);
         p.world.Run(0.1f);
         // Arrives between the pause, which has just backed up 5 levels, and the return, which
         // would back up again. The return must notice the change.
         p.BackUpElsewhere(8);
         sync.OnPause(false);
     },
     5, 8},
    {"IdlePhoneKeepsTheNewerSave",
     [](Phones& p) {
         WithPilot(p).BackUpElsewhere(8);
         // At this scale 2.1 seconds count as 210 of game time, enough for a periodic backup to
         // fall due.
         Time::SetScale(100);
         p.world.Run(2.1f);
         // The scale is global and would otherwise speed up the tests that follow.
         Time::SetScale(1);
     },
     5, 8},
    {"OtherServiceGetsTheSave", [](Phones& p) { WithPilot(p).SwitchService(p.other).Launch(); }, 5, 5},
    {"ReturningToAServiceDecidesAnew",
     [](Phones& p) { WithTwoPhones(p).Use("A").SwitchService(p.other).Launch().SwitchService(p.home).Launch(Online); },
     8, 8},
    {"FeeOfAKilledSearchGoesBackToItsOwnSave",
     [](Phones& p) {
         // The phone has 5 levels and a search that took all its gold; online there are 8 levels
         // and the same amount of gold.
         WithTwoPhones(p).Use("A").Launch(NotAsked, Network::Offline);
         const int gold = Save().Gold();
         EXPECT_TRUE(DuelStake().ChargeFee({.type = PvPFeeType::COIN, .cost = gold}));
         const int lastSaveTime = DataKeeper::LastSaveTime();
         // An hour passes, so a save stamped anew would show a different time.
         Clock::Advance(3600);
         p.home.SetNetwork(Network::Online);
         // Kills the search. Started by hand, because the checks below need the question to stay
         // open.
         p.Use("A").world.LoadScene("StartingScene");
         EXPECT_TRUE(p.world.RunUntil(PopupManager::IsShowing, 7));
         // Switching away while the question is open must not make the old save look freshly
         // played.
         for (bool isPaused : {true, false}) Scene::NotifyPause(isPaused);
         EXPECT_EQ(DataKeeper::LastSaveTime(), lastSaveTime) << "nobody has played since";
         p.Choose(Online);
         // The fee belongs to the save that paid it. Paid into the restored one, it would double
         // the gold.
         EXPECT_EQ(Save().Gold(), gold);
     },
     8, 8},
    {"FeeOfASearchIsNotMissingOnAnotherPhone",
     [](Phones& p) {
         WithPilot(p);
         const int gold = Save().Gold();
         // Stakes all the gold, and the backup made during the search must still count it as the
         // player's.
         EXPECT_TRUE(DuelStake().ChargeFee({.type = PvPFeeType::COIN, .cost = gold}));
         p.Pause().Use("B").Launch().Link(false, Online);
         EXPECT_EQ(Save().Gold(), gold);
     },
     5, 5},
    {"OldBackupCanBeRestored",
     [](Phones& p) { p.Launch().Win(5).EditBackup([](Json& old) { old.Remove("mcl"); }).LoseSave().Launch(Online); }, 5,
     5},
    {"OldBackupIsComparedWithWhatWasWonMeanwhile",
     [](Phones& p) {
         // Without this key the backup doesn't say how many levels it holds, so the game has to
         // compare by other means.
         WithPilot(p).EditBackup([](Json& old) { old.Remove("mcl"); });
         p.Use("B").Launch(NotAsked, Network::Offline).Win(7).Reconnect().StartLinking();
         // The dialog with the summaries has to appear, although the local save was made offline.
         EXPECT_TRUE(Scene::Find("LocalSave"));
         p.Choose(Local);
     },
     7, 7},
    {"OldBackupIsComparedWithWhatWasEarnedWithoutWinning",
     [](Phones& p) {
         WithPilot(p).EditBackup([](Json& old) {
             // Neither the levels nor the time of the backup are known now.
             for (const char* key : {"mcl", "st"}) old.Remove(key);
         });
         p.Use("B").Launch();
         // No level is won on this phone, so the gold alone has to make the save worth asking
         // about.
         Save().AddGold(640'000);
         p.StartLinking();
         const Node* online = Scene::Find("ServerSave");
         ASSERT_TRUE(online);
         // A time that isn't known must be left blank, not shown as second zero of the clock.
         EXPECT_EQ(online->Child("Time")->Get<Text>()->text, "") << "not 1970";
         p.Choose(Local);
     },
     0, 0},
    {"DamagedValueIsLeftAlone", [](Phones& p) { WithPilot(p).Store("{\"data\": 5").Launch().Win(6); }, 6, -1},
    {"DamagedPartChangesNeitherSave",
     [](Phones& p) {
         // One unreadable part makes the whole restore fail. The phone keeps its 5 levels rather
         // than taking the readable rest, the backup keeps its 8, and the player is told.
         p.world.ExpectError("cloud record");
         WithTwoPhones(p).EditBackup([](Json& backup) { backup.Set("uq", "{"); }).Use("A").Launch(Online);
         EXPECT_TRUE(PopupManager::IsShowing());
     },
     5, 8},
    {"ChooserShowsWhatTheOnlineSaveHolds",
     [](Phones& p) {
         WithPilot(p).EditBackup([](Json& backup) {
             // The header fields claim 100 of everything, but the rows must show what the records
             // inside really hold.
             for (const char* promised : {"mcl", "mchl", "g", "c", "usc", "tsul"}) backup.Set(promised, 100);
             // The time is stored as local time along with its offset. Both are moved by eight
             // hours, so taking the offset from the time gives the same moment as before.
             backup.Set("st", backup["st"].AsInt() - 8 * 3600);
             backup.Set("so", -8 * 3600);
         });
         p.Use("B").Launch().Win(7).StartLinking();
         const Node* online = Scene::Find("ServerSave");
         EXPECT_EQ(snapshot::GetOldSaveCompare(p.Backup())->syncTime, Clock::Seconds()) << "in another time zone";
         for (auto [row, held] : {std::pair{"Level", "5"}, {"Ships", "1"}, {"Upgrades", "1"}, {"Crystals", "8"}})
             EXPECT_EQ(online->Child("Rows")->Child(row)->Child("Value")->Get<Text>()->text, held) << row;
         p.Choose(Local);
     },
     7, 7},
    {"StrangersHistoryIsCutShort",
     [](Phones& p) {
         WithPilot(p).EditBackup([](Json& backup) {
             Json records = Json::MakeArray();
             // These records come to more than 70,000 characters. Taken over whole, they would
             // break the limit on the preferences file that is checked after each scenario.
             for (int device = 0; device < 4000; ++device)
                 records.Add(R"({"deviceID": ")" + std::to_string(device) + "\"}");
             backup.Set("syncedfbid", records);
         });
         p.Use("B").Launch().Win(7).Link(false, Local).Launch();
     },
     7, 7},
    {"StrangersHistoryKeepsNoPilotOutForGood",
     [](Phones& p) {
         WithPilot(p).EditBackup([](Json& backup) {
             // Claims that this very device has used three other pilots, at times that never pass.
             // Taken at face value, they would fill its three places for ever.
             const SyncedFBID record{Static::GetDeviceId(), {"a", "b", "c"}, {INT_MAX, INT_MAX, INT_MAX}};
             backup.Set("syncedfbid", Json::MakeArray()).Add(WriteRecord(record).Write());
         });
         p.Launch();
         // One day more than the thirty for which a pilot takes up a place.
         Clock::Advance(31 * Clock::secondsPerDay);
         EXPECT_TRUE(SyncDataManager::Instance().AbleToLoginFB("own"));
     },
     5, 5},
    {"PaddedSaveIsCutDown",
     [](Phones& p) {
         WithPilot(p).EditBackup([](Json& backup) {
             std::string items;
             // The empty items alone make about 60,000 characters, and the quest record gets
             // 20,000 spaces. The gold has to survive the cutting.
             for (int item = 0; item < 20'000; ++item) items += item == 0 ? "{}" : ",{}";
             backup.Set("pd", R"({"gold": 1000000, "itemInfos": [)" + items + "]}");
             backup.Set("uq", R"({"padding": ")" + std::string(20'000, ' ') + "\"}");
         });
         p.Use("B").Launch().Win(7).Link(false, Online);
         EXPECT_EQ(Save().Gold(), 1'000'000);
     },
     5, 5},
    {"PaddedSaveThatGrowsCanStillMove",
     [](Phones& p) {
         WithPilot(p).EditBackup([](Json& backup) {
             Json tracking = Json::Parse(backup["t"].AsString());
             size_t size = tracking.Write().size();
             for (const char* record : {"pd", "ps", "pp", "pi", "pt"}) size += backup[record].AsString().size();
             // Fills the tracking record until the records together are about 300 characters short
             // of 96 << 10. The wins on the second phone then make the save grow, and a third
             // phone must still be able to take it over.
             tracking.Set("listGiftCodeReceved", std::string((96 << 10) - 300 - size, 'x'));
             backup.Set("t", tracking.Write());
         });
         p.Use("B").Launch().Link(false, Online).Win(20);
         p.Use("C").Launch().Link(false, Online);
     },
     20, 20},
};

struct LongRestoreDecision : testing::TestWithParam<RestoreCase> {};

// Plays one scenario and then pauses once more, which gives a phone that must not back up a last
// chance to do so.
TEST_P(LongRestoreDecision, LosesNoProgress) {
    Phones phones;
    GetParam().play(phones);
    phones.Pause();
    Preferences::Save();
    EXPECT_LT(ReadFile(DataFolder() + "/preferences.json")->size(), 30'000u) << "every save writes it";
    EXPECT_EQ(LevelsWon(), GetParam().local);
    // Falls back to -1 if the backup can't be read, as the table expects for a damaged one.
    EXPECT_EQ(phones.Backup()["mcl"].AsInt(-1), GetParam().online);
}

// The names end up in the names of the tests, so they have to be unique and free of spaces.
INSTANTIATE_TEST_SUITE_P(, LongRestoreDecision, testing::ValuesIn(restoreCases),
                         [](const auto& info) { return info.param.name; });

TEST(CloudSave, CarriesQuestsShopAndNameToAnotherPhone) {
    Phones phones;
    phones.Launch().Win(24);
    GameData::Instance()->questKeeper()->Count(EventID::NOTI_ENEMY_KILLED, 7);
    SupplyKeeper::Instance().CreateNewSupplyShop(false);
    SupplyKeeper::Instance().SaveSupplyShopData();
    Save().AddGold(12345);
    Save().EarnTrainingCard(5);
    EXPECT_TRUE(Save().ShieldLevelUp(2));
    phones.Link(true);
    const Json sent = phones.Backup();
    ASSERT_TRUE(sent.Has("sd"));

    // The second start on phone B makes the check read what was written to its disk, not what the
    // restore left in memory.
    phones.Use("B").Launch().Link(false, Online).Use("B").Launch();
    Json restored = Json::MakeObject();
    // Builds the snapshot that this phone would send, so both sides can be compared key by key.
    snapshot::Write(restored);
    for (const char* key : {"ps", "pt", "uq", "sd", "g"}) EXPECT_EQ(restored[key], sent[key]) << key;
    EXPECT_EQ(Static::GetNickName(), "Juno");
    // Both phones are on the list.
    EXPECT_EQ(phones.Backup()["syncedids"].Size(), 2u);
}

// A refusal must not be the end of it: the game has to try again by itself, without a new win or
// pause.
TEST(CloudSave, RefusedBackupFollowsLater) {
    TestService crowded({.bulkMessages = {0.001, 100}, .storedBytes = {0.01, 3500}});
    Phones phones;
    phones.SwitchService(crowded);
    auto neighbour = crowded.NewDevice({}, "game");
    TestDevice::Await(neighbour->connection.LogInDevice(true));
    // The neighbour uses up most of what this service is willing to store, which leaves too little
    // for the phone's first backup.
    EXPECT_FALSE(neighbour->Call(protocol::SetUserData{{{"Data", std::string(3000, 'x')}}}).error);
    EXPECT_TRUE(phones.Launch().Win(3).Backup().IsNull());
    Time::SetScale(20);
    // That is 620 seconds of game time, in which several periodic backups fall due.
    phones.world.Run(31);
    Time::SetScale(1);
    EXPECT_EQ(phones.Backup()["mcl"].AsInt(), 3);
}

TEST(CloudSave, HostileServerCannotAskForBackupsWithoutEnd) {
    TestService hostile;
    Phones phones;
    // Started before the answers are tampered with, so that the reads of a normal start aren't
    // counted.
    phones.SwitchService(hostile).Launch();
    int reads = 0;
    hostile.forge = [&reads](Json& message) {
        // Counts the answers that carry a backup, one for each time the game has read it.
        reads += message["result"]["values"].Has("Data");
        // An empty result is the plain success of a write. It is turned into the claim that the
        // backup has changed, which invites the game to read it and try again. It may follow that
        // once.
        if (message["result"] == Json::MakeObject()) {
            message.Remove("result");
            message.Set("error", static_cast<int>(protocol::ErrorCode::Changed));
        }
    };
    phones.Win(1).world.Run(2);
    EXPECT_EQ(reads, 1);
}

// Beyond its limit, the service would refuse a player's backups for good.
TEST(CloudSave, LargestSaveFillsAQuarterOfItsSpaceAtMost) {
    // Raises the counters to three digits, since longer numbers make a larger save.
    constexpr int tries = 200;   // of each level
    Phones phones;
    phones.Launch();
    for (int count = 0; count < tries; ++count) {
        for (int level = 1; level <= Static::maxLevel; ++level) {
            Save().PlayLevel(level);
            Save().UpdateLevelProgress(level, true, true, true, true, false);
            // Hard mode ends at an earlier level.
            if (level > Static::maxHardModeLevel) continue;
            Save().PlayHardLevel(level);
            Save().UpdateLevelProgress(level, true, true, true, true, true);
        }
    }
    for (int item = 0; item < static_cast<int>(ITEM_NAME::NONE_ITEM); ++item)
        Save().AddItem(EnumName(static_cast<ITEM_NAME>(item)), 100);
    for (int ship = 0; ship <= static_cast<int>(SHIP_NAME::CRYO); ++ship)
        Save().AddUnlockShip(ship, static_cast<SHIP_NAME>(ship));
    for (int drone = 0; drone <= static_cast<int>(DRONE_NAME::Hornet); ++drone)
        Save().UnlockDrone(static_cast<DRONE_NAME>(drone));
    for (const ProductConfig& product : UIConfig::Instance().GetIAPConfig().GetListProduct())
        Save().Purchase(product.nameProduct, 100, 9.99f, 30);
    SupplyKeeper::Instance().CreateNewSupplyShop(false);
    SupplyKeeper::Instance().SaveSupplyShopData();
    phones.Link(true);
    // A save cut down or refused for its size would make the measurement below worthless.
    EXPECT_TRUE(snapshot::GetOldSaveCompare(phones.Backup())) << "can't be restored";

    // Numbers that all differ compress worst.
    Random random(1);
    std::string save = WriteRecord(SyncData::SaveData{"id", phones.Backup().Write()}).Write();
    for (char& character : save) {
        // The upper bound is exclusive, hence the one added to include the digit nine. The fixed
        // seed gives the same save on each run.
        if (character >= '0' && character <= '9') character = static_cast<char>(random.Int('0', '9' + 1));
    }
    phones.Store(save);
    // One player has stored data here, so the sum over the table is the size of that player's.
    const auto stored = phones.home.GetDatabase().Run("SELECT SUM(size) FROM user_data");
    // Multiplied instead of dividing the limit, so nothing is lost to rounding.
    EXPECT_LE(stored[0].Int(0) * 4, static_cast<int64_t>(Phones::limits.userDataSize));
}

// A phone backs up straight after it has restored a save.
TEST(CloudSave, BackupHasAShopThatIsStillBeingWritten) {
    Phones phones;
    phones.Launch();
    Json restored = Json::MakeObject(), sent = Json::MakeObject();
    snapshot::Write(restored);
    // A new save has no shop yet, so the one found at the end can only come from the restore.
    ASSERT_FALSE(restored.Has("sd"));
    restored.Set("sd", "{}");
    // Holds up the writing of files while it exists. The snapshot must not rely on the shop's file
    // being there already.
    const SlowDisk disk;
    ASSERT_TRUE(snapshot::Restore(restored));
    snapshot::Write(sent);
    EXPECT_EQ(sent["sd"].AsString(), "{}");
}

// While the question is open, the new save with its one level must not replace the 5 levels in the
// player's statistics.
TEST(CloudSave, FreshSaveIsNotRankedBeforeTheChoice) {
    Phones phones;
    WithPilot(phones).Launch().world.Run(0.1f);
    phones.Use("B").Launch().Win(1).StartLinking();
    // Sent before the choice. The reply comes in while Choose runs the world, so it shows the
    // state from before.
    auto profile = OnlineService::Main().Call(protocol::GetProfile{});
    phones.Choose(Online);
    EXPECT_EQ(profile->result.statistics.at(0), 5);
}

// Periodic backups come about every 200 seconds of game time. Ten seconds at scale 0 add nothing
// and 9.7 at scale 20 add 194, so the extra coin isn't online yet. Seven more make 201, and it is.
TEST(CloudSave, BacksUpByGameTime) {
    Phones phones;
    phones.Launch().world.Run(0.1f);
    Save().AddGold(1);
    const int gold = Save().Gold();
    Time::SetScale(0);
    phones.world.Run(10);
    Time::SetScale(20);
    phones.world.Run(9.7f);
    Time::SetScale(1);
    EXPECT_EQ(phones.Backup()["g"].AsInt(), gold - 1);
    phones.world.Run(7);
    EXPECT_EQ(phones.Backup()["g"].AsInt(), gold);
}

// Quitting must send the last changes itself, since no pause comes before it.
TEST(CloudSave, ClosingTheGameBacksUpOnceTheSaveIsDecided) {
    Phones phones;
    phones.Launch().Win(5);
    Save().AddGold(1);
    const int gold = Save().Gold();
    Scene::NotifyQuit();
    EXPECT_EQ(phones.Backup()["g"].AsInt(), gold);

    // The other half of the rule: this phone starts anew without having learned of its backup, so
    // quitting must leave the 5 levels there.
    phones.LoseSave().Launch(NotAsked, Network::Failing).Reconnect();
    Scene::NotifyQuit();
    EXPECT_EQ(phones.Backup()["mcl"].AsInt(), 5);
}

// A device has room for three pilots at a time, and a place becomes free once more than thirty
// days have passed. The limit is exact: after thirty days to the second a fourth pilot is still
// refused, and one second later admitted.
TEST(CloudSave, AdmitsThreePilotsWithinThirtyDays) {
    World world;
    SyncDataManager& sync = SyncDataManager::Instance();
    for (const char* pilot : {"a", "b", "c"}) EXPECT_TRUE(sync.AbleToLoginFB(pilot));
    Clock::Advance(30 * Clock::secondsPerDay);
    EXPECT_FALSE(sync.AbleToLoginFB("d"));
    EXPECT_TRUE(PopupManager::IsShowing());
    // A pilot already on the list gets in although the places are taken.
    EXPECT_TRUE(sync.AbleToLoginFB("a"));
    Clock::Advance(1);
    EXPECT_TRUE(sync.AbleToLoginFB("d"));
}

}   // namespace
