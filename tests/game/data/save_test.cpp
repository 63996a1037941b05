/*
 * Exercises saving and loading, from the text of single records up to the files on disk. Changes
 * made through the keeper reach Preferences, Preferences::Save puts them into preferences.json,
 * and Restart or LoadData brings them back, so many tests follow the order change, save, reload,
 * compare. RestoreSnapshot is a second way in: it takes the same records under short keys and has
 * to apply the same repairs. Several tests damage a file, block a write or kill a process on
 * purpose, then check both the surviving values and the problem that SaveFiles::TakeProblem
 * reports.
 */
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "game/data/static.h"
#include "harness/player.h"
#include "platform/base/clock.h"
#include "platform/base/log.h"
#include "platform/io/files.h"
#include "platform/io/save_files.h"
#include "platform/io/text_container.h"

namespace {

using SaveTest = PlayerTest;

// Hand-written records in the stored format. Every field is present, with a distinct value.
const std::map<std::string, std::string> storedRecords{
    {"00",
     R"({"gold":1250,"crystal":31,"totalStar":7,"firstReviveFree":true,"booster":{"shieldBoosterCount":1,)"
     R"("overloadBoosterCount":2,"gunBoosterCount":3},"numberFreeRevive":4,"numberFreeSupplyBox":5,)"
     R"("buffInfos":[{"buffName":"GOLD_BOOST","expireTime":1700050000,"startTime":1700040000,"totalBuffTime":10000}],)"
     R"("itemInfos":[{"itemName":"FALCON_PART","quantity":6}],"stackPurchaseBonusDamage":2.0})"},
    {"01", R"({"ships":[{"shipId":2,"shipName":2,"power":420,"evolve":1,"level":5}],)"
           R"("drones":[{"droneName":4,"power":70,"evolve":2,"level":3}]})"},
    {"02",
     R"({"levelProgress":[{"level":1,"totalPlayedTimes":9,"winTimes":8,"star":3,"oneStarCount":2,"twoStarCount":4,)"
     R"("threeStarCount":1,"totalRevive":0,"conditionOne":7,"conditionTwo":6,"conditionThree":5}],)"
     R"("hardLevelProgress":[],"usedLootBoxIds":[7],"lastPlayedLevel":1,"lastPlayedHardLevel":2,)"
     R"("maxEndlessPassedWave":31,"sessionCount":12,"currentSelectedShipId":2,"weeklyPassedEndlessWaves":14,)"
     R"("drone1Selected":4,"drone2Selected":100})"},
    {"03", R"({"totalPayment":4.99,"totalValues":100000.0,"inappDatas":[{"productId":"pack1","productValue":300.0,)"
           R"("productCost":4.99,"purchaseTimes":1,"expireTime":-1}],"dailyGiftPacks":[{"productId":"daily",)"
           R"("remainDays":3,"recieveCrystalTime":1700006400}]})"},
    {"04",
     R"({"questCounts":[{"questMode":"KILLER","quest":"ANY_ENEMY","count":3}],"dailyQuestCreateTime":1,)"
     R"("weeklyQuestCreateTime":2,"supplyShopCreateTime":3,"subscriptionStartTime":4,"subscriptionEndTime":5,)"
     R"("sumBoughtStarterPack":6,"sumPurchasedIAP":7,"StarterPackCreateTime":8,"SurvivalKitPackCreateTime":9,)"
     R"("EnhancementPackCreateTime":10,"BravePackCreateTime":11,"EvolveRareShipPackCreateTime":12,)"
     R"("EvolveEpicShipPackCreateTime":13,"CanOfferStarterPack":14,"CanOfferBravePack":15,"CanOfferSurvivalKit":16,)"
     R"("CanOfferEnhancement":17,"CanOfferEvolveRare":18,"CanOfferEvolveEpic":19,"staterPack1stWinLevel":true,)"
     R"("levelShowRating":20,"shipIdCurrentEvolveRarePack":2,"shipIdCurrentEvolveEpicPack":5,)"
     R"("offersReviveCreateTime":21,"sumRevivePerHour":22,"lastWatchAdsTime":23,"firstWatchAdsQuestTime":24,)"
     R"("numWatchAdsQuest":25,"lastWatchAdsTimeGacha":26,"firstWatchAdsQuestTimeGacha":27,"listNewShipUnlock":[3],)"
     R"("currentLevelUnlockProgression":28,"currentHardLevelUnlockProgression":29,)"
     R"("progressionCounts":[{"progressionName":"UNLOCK_SHOP","state":1}],)"
     R"("dailyGiftProgress":{"curDay":4,"receiveGiftTime":30},)"
     R"("endlessRewardTracking":{"rewards":[1,2,0,0,0,0],"receivedRewardTime":1700006400},"sumShipCanEvolve":31,)"
     R"("isViewedNotiAdsSupplyBox":true,"playerFbName":"Zoë \"Ace\"","countSendGiftCode":32,)"
     R"("listGiftCodeReceved":"A1,B2,","__FB_FRIENDS__":["44"],"tutorialQueue":[4],"tutorialSuccess":[0,1],)"
     R"("tutorialStep":33,"enableTutorial":true,"adsSupplyShopCreateTime":34,"listGiftCodeClaimed":["A1"],)"
     R"("dayOfReceiveNotify":19676,"map4BoxFocus":{"REDTAIL_BOX":3},"maxResetSupplyShop":35,)"
     R"("dayResetSupplyShop":19676})"},
    {"05", R"({"gunUpgrade":[1,1,0],"overload":[1,0,0],"shield":[0,0,0],"missile":null,"wealth":[1,1,1],)"
           R"("drones":[0,0,0],"trainingCard":17})"},
    {"06", R"({"failScores":[{"level":8,"score":40,"lastUpdate":1700049000}],"failScoresHardMode":[]})"},
};

TEST_F(SaveTest, RecordsRoundTrip) {
    for (const auto& [slot, text] : storedRecords) Preferences::Set(slot, text);
    Preferences::Save();
    // Reads the file back, so the comparison covers the trip through the disk and not just the
    // values in memory.
    Preferences::Load();
    DataKeeper().SaveAllData();   // a full start would also renew the daily quests
    // The text must match exactly, which pins the key order, number forms such as 2.0 and the null
    // in "missile".
    for (const auto& [slot, text] : storedRecords) EXPECT_EQ(Preferences::Get(slot, ""), text);
}

// A field missing from an existing record has its own default, which can differ from a new
// player's value: gold becomes 500 here but 100 in NewSaveDefaults, and the unlock progression 0
// instead of 1. Unknown keys are skipped, and ships and drones may be stored by name instead of by
// number.
TEST_F(SaveTest, ReadsOlderRecords) {
    Preferences::Set("00", R"({"crystal":3,"unknown":[1]})");
    Preferences::Set("01", R"({"drones":[{"droneName":"Kestrel"}],"ships":[{"shipName":"REDTAIL","shipId":2}]})");
    for (const char* slot : {"02", "04", "05"}) Preferences::Set(slot, "{}");
    Preferences::Save();
    Restart();
    EXPECT_EQ(keeper->Gold(), 500);
    EXPECT_EQ(keeper->Crystal(), 3);
    EXPECT_EQ(keeper->GetShipInfo(SHIP_NAME::REDTAIL)->shipId, 2);
    EXPECT_TRUE(keeper->GetDroneI(DRONE_NAME::Kestrel));
    EXPECT_EQ(keeper->SelectedDrone(0), DRONE_NAME::Empty);
    EXPECT_EQ(keeper->GetSetShipIdCurrentEvolveRarePack(1000), -1);
    EXPECT_EQ(keeper->GetCurrentLevelUnlockProgression(), 0);
    EXPECT_EQ(keeper->GetMissileLevel(), 0);
}

TEST_F(SaveTest, NewSaveDefaults) {
    EXPECT_EQ(keeper->Gold(), 100);
    EXPECT_EQ(keeper->Crystal(), 8);
    EXPECT_EQ(keeper->GetNumberSupplyBox(), 1);
    EXPECT_EQ(keeper->GetItemQuantity("SPITFIRE_PIECES"), 2);
    ASSERT_TRUE(keeper->GetShipInfo(0));
    // The configured power is cut to a whole number, as the ship stores it.
    EXPECT_EQ(keeper->GetShipInfo(0)->power, static_cast<int>(data->difficultScaling.baseShipPower));
    EXPECT_EQ(keeper->GetShipLevel(0), 1);
    EXPECT_EQ(keeper->GetMaxLevel(), 1);
    EXPECT_EQ(keeper->GetCurrentLevelUnlockProgression(), 1);
    EXPECT_EQ(keeper->GetPilotTrainingJson(),
              R"({"gunUpgrade":[0,0,0],"overload":[0,0,0],"shield":[0,0,0],"missile":[0,0,0],"wealth":[0,0,0],)"
              R"("drones":[0,0,0],"trainingCard":0})");
}

// A record that can't be read is copied to "<slot>.damaged" and replaced with defaults, while
// intact records load as usual. Both kinds of damage are covered: "00" is cut off in the middle,
// and "02" is valid JSON with a number where a list belongs.
TEST_F(SaveTest, BacksUpCorruptRecords) {
    Preferences::Set("00", R"({"gold":99)");
    Preferences::Set("02", R"({"levelProgress":7})");
    Preferences::Set("03", "Null");
    Preferences::Set("01", storedRecords.at("01"));
    Preferences::Save();
    Restart();
    EXPECT_EQ(keeper->Gold(), 100);
    EXPECT_EQ(Preferences::Get("00.damaged", ""), R"({"gold":99)");
    EXPECT_EQ(Preferences::Get("02.damaged", ""), R"({"levelProgress":7})");
    // The text "Null" counts as an absent record, so there is nothing to keep a copy of.
    EXPECT_FALSE(Preferences::Has("03.damaged"));
    EXPECT_EQ(keeper->GetShipLevel(2), 5);
    EXPECT_EQ(SaveFiles::TakeProblem(), SaveProblem::Lost);

    Preferences::Set("02", 7);
    Preferences::Save();
    Restart();
    EXPECT_EQ(Preferences::Get("02.damaged", ""), R"({"levelProgress":7})");
    // The first copy is left alone and the second damaged record gets a name of its own, so
    // neither overwrites the other.
    EXPECT_EQ(Preferences::Get("02.damaged2", ""), "7");
}

// Needs two saves. The newest file holds 101 gold and the one before it 100, both with level 9, so
// finding 100 gold proves that the earlier save was used. Even a changed byte that leaves valid
// JSON must be noticed.
TEST_F(SaveTest, AnyDamagedByteKeepsProgress) {
    keeper->PlayLevel(9);
    Preferences::Save();
    keeper->AddGold(1);
    Preferences::Save();
    std::string file = DataFolder() + "/preferences.json", good = *ReadFile(file);
    for (size_t offset = 0; offset < good.size(); offset += 97) {
        std::string damaged = good;
        // Flips the lowest bit of one byte. Each pass starts from the intact text, so the damage
        // doesn't add up.
        damaged[offset] ^= 1;
        WriteFile(file, damaged);
        SaveFiles::Reset();
        Preferences::Load();
        keeper->LoadData();
        ASSERT_EQ(keeper->LastPlayedLevel(), 9) << offset;
        ASSERT_EQ(keeper->Gold(), 100) << offset;
        ASSERT_EQ(SaveFiles::TakeProblem(), SaveProblem::Recovered) << offset;
    }
}

// A folder in place of the temporary file stands in for a full disk.
TEST_F(SaveTest, RecoveryOnFullDiskSurvivesRestart) {
    const std::string file = DataFolder() + "/record.json";
    SaveFiles::Write(file, "[1]");
    // The second write makes "[1]" the fallback copy and leaves unfinished JSON as the current
    // file.
    SaveFiles::Write(file, "[1,");
    // The folder isn't empty, so it can be neither opened as a file nor replaced by a simple
    // rename or remove.
    std::filesystem::create_directories(file + ".new/blocked");
    // The second pass matters: the first recovery can't write its result, so it must leave the
    // fallback copy in place for the next start.
    for (int start = 0; start < 2; ++start) {
        SaveFiles::Reset();
        // The callback decides whether a text is usable. It returns nothing, so an exception from
        // Json::Parse is its way to refuse one.
        EXPECT_EQ(SaveFiles::Read(file, [](const std::string& text) { Json::Parse(text); }), SaveFiles::Result::Read)
            << "start " << start;
    }
}

// A limit on the file size kills the child process while it writes the recovered file.
TEST_F(SaveTest, RecoverySurvivesAKill) {
    // Trailing spaces keep the JSON valid while making the file 20,003 bytes long, so the limit of
    // half that size strikes in the middle of the write.
    const std::string file = DataFolder() + "/record.json", good = "[1]" + std::string(20'000, ' ');
    auto read = [&] { return SaveFiles::Read(file, [](const std::string& text) { Json::Parse(text); }); };
    SaveFiles::Write(file, good);
    SaveFiles::Write(file, "[1,");
    pid_t game = fork();
    if (game == 0) {
        close(STDOUT_FILENO);   // the log may be a file too
        close(STDERR_FILENO);
        // SIGKILL can't be caught, so the child gets no chance to tidy up, as in a real kill.
        std::signal(SIGXFSZ, [](int) { raise(SIGKILL); });
        const rlimit limit{good.size() / 2, good.size() / 2};
        setrlimit(RLIMIT_FSIZE, &limit);
        read();
        // Leaves without running the test framework's exit code in the child. Getting here means
        // that no signal came, which the WIFSIGNALED check below reports as a failure.
        _exit(0);
    }
    int status = 0;
    // The parent must not read before the child is gone, or both would work on the same files.
    waitpid(game, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status));
    // The interrupted recovery has left enough behind for a second one to finish, with the good
    // text back in place and the damaged one kept beside it.
    EXPECT_EQ(read(), SaveFiles::Result::Read);
    EXPECT_EQ(ReadFile(file), good);
    EXPECT_EQ(ReadFile(file + ".damaged"), "[1,");
}

// Permissions don't stop root, so a dangling link stands in for a file that cannot be opened.
TEST_F(SaveTest, NeverOverwritesUnreadableSave) {
    data->AddValue("skill", 7);
    data->SaveUserData();
    std::string file = DataFolder() + "/preferences.json", userData = Static::strPathSavedDataNew() + "ud.txt";
    std::string before = *ReadFile(userData);
    std::filesystem::remove(file);
    // The link's target doesn't exist, so opening it fails although the name is there. This must
    // not be taken for a first start with no save.
    std::filesystem::create_symlink("unmounted/preferences.json", file);
    Restart();
    // From here on, three things would normally lead to a write: changed gold, changed user data
    // and quitting.
    keeper->AddGold(5);
    data->SaveUserData();
    Scene::NotifyQuit();
    // Replacing the file would turn the link into an ordinary file, so a link that is still there
    // shows that nothing was written over it.
    EXPECT_TRUE(std::filesystem::is_symlink(file));
    // The user data has its own, readable file, yet it must stay as it was too. Otherwise the
    // defaults loaded in this session would replace it.
    EXPECT_EQ(ReadFile(userData), before);
    EXPECT_EQ(SaveFiles::TakeProblem(), SaveProblem::NotSaving);
}

// Two saves fail in a row, but the problem is handed out once and then cleared.
TEST_F(SaveTest, ReportsFailedWritesOnceAndRecovers) {
    std::string obstacle = DataFolder() + "/preferences.json.new";
    std::filesystem::create_directories(obstacle + "/child");
    keeper->AddGold(5);
    Preferences::Save();
    Preferences::Save();
    EXPECT_EQ(SaveFiles::TakeProblem(), SaveProblem::NotSaving);
    EXPECT_FALSE(SaveFiles::TakeProblem());
    std::filesystem::remove_all(obstacle);
    // Nothing has changed since the failed attempts, so the earlier change must still count as
    // unsaved for this call to write the 105 gold.
    Preferences::Save();
    Restart();
    EXPECT_EQ(keeper->Gold(), 105);
}

TEST_F(SaveTest, DataFolderIsLocked) {
    EXPECT_TRUE(SaveFiles::LockDataFolder());
    // The lock isn't shared within a process: a second request fails even for the holder.
    EXPECT_FALSE(SaveFiles::LockDataFolder());
}

// Values that parse but make no sense are pulled into range, and entries with unknown ids are
// dropped. Gold -5 becomes 0, evolve 4 becomes 3 for a ship, and evolve 0 becomes 1 for a drone.
// Ship 40 and drone 77 disappear, which leaves two ships and one drone.
TEST_F(SaveTest, RepairsValuesOutOfRange) {
    Json snapshot = Json::MakeObject();
    snapshot.Set("pd", R"({"gold":-5,"crystal":1e30,"booster":null,"numberFreeRevive":2147483647})");
    snapshot.Set("ps", R"({"ships":[{"shipId":40},{"shipId":1,"evolve":4,"level":3},{"shipId":0,"evolve":-1}],)"
                       R"("drones":[{"droneName":0,"evolve":0},{"droneName":77}]})");
    snapshot.Set("pp", R"({"currentSelectedShipId":40,"drone1Selected":77})");
    // Shared by both ways in, LoadData and RestoreSnapshot, so that they can't come to differ in
    // what they repair.
    auto expectRepaired = [this] {
        EXPECT_EQ(keeper->Gold(), 0);
        EXPECT_GT(keeper->Crystal(), 1'000'000);
        // The stored count is already the largest int, so a plain addition would wrap around to a
        // negative number.
        keeper->AddFreeRevive(INT_MAX);
        EXPECT_GT(keeper->FreeRevive(), 0);
        // The time is given in hours: 600,000 hours are 2,160,000,000 seconds, more than an int
        // can hold, and the second gift doubles that.
        for (int gift = 0; gift < 2; ++gift) keeper->AddBuffTime("GOLD_BOOST", 600'000);
        EXPECT_GT(keeper->GetBuffRemainTime("GOLD_BOOST"), 365 * Clock::secondsPerDay);
        EXPECT_EQ(keeper->GetShipCount(), 2);
        EXPECT_EQ(keeper->GetShipEvolve(1), 3);
        EXPECT_EQ(keeper->GetShipLevel(1), 3);
        EXPECT_EQ(keeper->GetShipEvolve(0), 0);
        EXPECT_EQ(keeper->DroneCount(), 1);
        EXPECT_EQ(keeper->GetDroneEvolve(DRONE_NAME::Falcon), 1);
        // Ship 40 was selected but no longer exists, so the selection moves to ship 1, the first
        // one left in the list.
        EXPECT_EQ(keeper->CurrentSelectedShipId(), 1);
        EXPECT_EQ(keeper->SelectedDrone(0), DRONE_NAME::Empty);
    };
    for (auto [key, slot] : {std::pair{"pd", "00"}, {"ps", "01"}, {"pp", "02"}}) {
        Preferences::Set(slot, snapshot[key].AsString());
    }
    keeper->LoadData();
    expectRepaired();
    // Clears the repaired values, so that the second check can't pass on what LoadData left
    // behind.
    keeper->NewData();
    ASSERT_TRUE(keeper->RestoreSnapshot(snapshot));
    expectRepaired();
}

// "NOVA_BOX" is from a newer version.
TEST_F(SaveTest, AnUnknownBoxCostsOnlyItsOwnCounter) {
    const char* tracking = R"({"sumPurchasedIAP":7,"map4BoxFocus":{"NOVA_BOX":2,"REDTAIL_BOX":3}})";
    const std::map<BOX_TYPE, int> expected{{BOX_TYPE::REDTAIL_BOX, 3}};
    Preferences::Set("04", tracking);
    keeper->LoadData();
    // The counter next to the map shows that the rest of the record was kept and not reset to
    // defaults.
    EXPECT_EQ(keeper->GetSumPurchasedIAP(), 7);
    EXPECT_EQ(keeper->GetMap4Focus(), expected);

    Json snapshot = Json::MakeObject();
    snapshot.Set("pd", storedRecords.at("00"));
    snapshot.Set("t", tracking);
    ASSERT_TRUE(keeper->RestoreSnapshot(snapshot));
    EXPECT_EQ(keeper->GetMap4Focus(), expected);
}

TEST_F(SaveTest, PaymentAndGoodsAreSavedTogether) {
    keeper->AddCrystal(-3);
    keeper->CountPurchasedIAP();   // doesn't request a save by itself
    Scene::AdvanceFrame();
    // One save at the end of the frame covers both changes. If the payment were left out of it, a
    // kill afterwards would lose the count while the crystals, 8 - 3 = 5, stayed spent.
    Scene::EndFrame();
    Restart();
    EXPECT_EQ(keeper->Crystal(), 5);
    EXPECT_EQ(keeper->GetSumPurchasedIAP(), 1);
}

// Slot "01" exists in both legacy folders. The newer folder wins, as ship level 5 shows, and slot
// "00" is still taken from the older one. Encrypted and plain records are both accepted.
TEST_F(SaveTest, MigratesLegacyFiles) {
    Preferences::DeleteAll();
    Preferences::Save();
    SaveLoad::SaveText(Static::strPathSavedRData(), "00", Static::Encrypt(storedRecords.at("00")));
    SaveLoad::SaveText(Static::strPathSavedRData(), "01", "{}");
    SaveLoad::SaveText(Static::strPathSavedRDataNew(), "01", storedRecords.at("01"));
    SaveLoad::SaveText(Static::strPathSavedData(), "ud.txt", Static::Encrypt(R"({"skill":7})"));
    Restart();
    EXPECT_EQ(keeper->Gold(), 1250);
    EXPECT_EQ(keeper->GetShipLevel(2), 5);
    EXPECT_EQ(data->GetNodeIntValue("skill", 0), 7);
    // After migration the preferences take precedence.
    keeper->AddGold(1);
    Preferences::Save();
    Restart();
    // Importing the legacy record a second time would bring back 1250.
    EXPECT_EQ(keeper->Gold(), 1251);
}

// A child process trades gold for pieces within one frame. Whenever it is killed, the total is preserved.
TEST_F(SaveTest, SaveIsAtomic) {
    // Gold and pieces add up to 1,000,000 from here on, because each trade moves exactly one unit.
    // A save holding only half of a trade would break the sum.
    keeper->AddGold(1'000'000 - keeper->Gold());
    keeper->SetItemQuantity("CRYO_PIECES", 0);
    Preferences::Save();
    for (int round = 0; round < 20; ++round) {
        int pipeEnds[2];
        ASSERT_EQ(pipe(pipeEnds), 0);
        pid_t game = fork();
        if (game == 0) {
            while (true) {
                keeper->AddGold(-1);
                keeper->AddItem("CRYO_PIECES", 1);
                Scene::AdvanceFrame();
                Scene::EndFrame();
                // Sent after the frame has ended, so once the parent receives a byte, at least one
                // trade has been saved. The byte is the terminating zero of the empty literal.
                if (write(pipeEnds[1], "", 1) != 1) _exit(1);
            }
        }
        char signal;
        ASSERT_EQ(read(pipeEnds[0], &signal, 1), 1);
        // Waits between 0 and 1,843 microseconds, so the kills land at different points of the
        // child's work.
        usleep(static_cast<useconds_t>(round * 97));
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
        close(pipeEnds[0]);
        close(pipeEnds[1]);
        // The child's trades happened in its own memory, so this is still the amount from before
        // the fork. It has to be read before LoadData replaces it.
        int gold = keeper->Gold();
        Preferences::Load();
        keeper->LoadData();
        ASSERT_EQ(keeper->Gold() + keeper->GetItemQuantity("CRYO_PIECES"), 1'000'000);
        // Shows that the child's trades did reach the disk. Without this, the check of the sum
        // would also pass if nothing had been saved.
        ASSERT_LT(keeper->Gold(), gold);
    }
}

TEST_F(SaveTest, CloudRestoreIsAllOrNothing) {
    keeper->UpdateFailScore(8, 40, false);
    keeper->AddGold(11);
    Json snapshot = Json::MakeObject();
    for (auto [key, slot] : {std::pair{"pd", "00"}, {"ps", "01"}, {"pi", "03"}, {"t", "04"}, {"pt", "05"}}) {
        snapshot.Set(key, storedRecords.at(slot));
    }
    Json corrupt = snapshot;
    // "pt" is the only bad part. Gold staying at 111 below shows that the intact "pd" part wasn't
    // applied either.
    corrupt.Set("pt", "{\"trainingCard\":");
    EXPECT_FALSE(keeper->RestoreSnapshot(corrupt));
    corrupt.Set("pt", 7);
    EXPECT_FALSE(keeper->RestoreSnapshot(corrupt));
    EXPECT_FALSE(keeper->RestoreSnapshot(Json()));
    EXPECT_EQ(keeper->Gold(), 111);

    keeper->PlayLevel(3);
    // A snapshot may mix encrypted and plain parts.
    snapshot.Set("ps", Static::Encrypt(storedRecords.at("01")));
    EXPECT_TRUE(keeper->RestoreSnapshot(snapshot));
    EXPECT_EQ(keeper->GetPlayerDataJson(), storedRecords.at("00"));
    EXPECT_EQ(keeper->GetPlayerShipJson(), storedRecords.at("01"));
    EXPECT_EQ(keeper->LastPlayedLevel(), 0);   // the snapshot holds no progress
    // Fail scores aren't part of the snapshot, and unlike the level progress they survive a
    // restore.
    EXPECT_EQ(keeper->GetLevelFailScore(8, false), 40);
}

// The player's clock was a month ahead for a while.
TEST_F(SaveTest, HandlesClockSetBack) {
    Clock::Advance(30 * Clock::secondsPerDay);
    keeper->AddBuffTime("GOLD_BOOST", 2);
    keeper->CreateNewDailyQuestTime();
    keeper->NumEndlessRewardReceived();
    keeper->SaveEndlessRewardTimeReceived(2);
    keeper->UpdateFailScore(1, 100, false);
    keeper->SetTimeWatchAdsQuest();
    keeper->CreateNewSupplyShopTime(false);
    // Saves the timestamps, which lie 30 days in the future once the clock is set back.
    Scene::NotifyQuit();
    Clock::Set(FreshProfile::noon);
    Restart();
    // The buff gets its two hours counted from the present, not the 30 extra days. The time since
    // the last ad is 0 and not negative.
    EXPECT_EQ(keeper->GetBuffRemainTime("GOLD_BOOST"), 7200);
    EXPECT_EQ(keeper->TimesSinceLastWatchAdsQuest(), 0);
    EXPECT_TRUE(keeper->IsRefreshSupplyShop());
    // The quests aren't renewed at once, but they must not stay stuck for a month either: one day
    // later they are due, and the counts of the day before are gone.
    EXPECT_FALSE(keeper->IsRefreshDailyQuest());
    EXPECT_EQ(keeper->NumEndlessRewardReceived(), 2);
    Clock::Advance(Clock::secondsPerDay);
    EXPECT_TRUE(keeper->IsRefreshDailyQuest());
    EXPECT_EQ(keeper->NumEndlessRewardReceived(), 0);
    EXPECT_EQ(keeper->GetLevelFailScore(1, false), 0);
}

TEST_F(SaveTest, SavesOnPause) {
    keeper->SetTutorialStep(5);   // doesn't save by itself
    // Writes what Preferences already holds. The keeper hasn't passed the new step on yet, so the
    // restart loses it.
    Preferences::Save();
    Restart();
    EXPECT_EQ(keeper->GetTutorialStep(), 0);
    keeper->SetTutorialStep(5);
    Scene::NotifyPause(true);
    Clock::Advance(60);
    Restart();
    EXPECT_EQ(keeper->GetTutorialStep(), 5);
    // The time is that of the pause, not that of the restart a minute later.
    EXPECT_EQ(DataKeeper::LastSaveTime(), FreshProfile::noon);
}

// The save chooser shows it, and the game may have been killed or never been paused.
TEST_F(SaveTest, DatesTheSaveByItsLastChange) {
    Scene::NotifyPause(true);
    Clock::Advance(3600);
    keeper->AddGold(1);
    Preferences::Save();
    Clock::Advance(60);
    Restart();
    // The date follows the gold change at one hour past noon, neither the earlier pause nor the
    // later restart.
    EXPECT_EQ(DataKeeper::LastSaveTime(), FreshProfile::noon + 3600);
    Preferences::Set("lastsaveoffset", -3 * 3600);
    // The offset is subtracted from the stored time: one hour past noon, minus -3 hours, gives
    // four hours past noon.
    EXPECT_EQ(DataKeeper::LastSaveTime(), FreshProfile::noon + 4 * 3600) << "made three time zones to the west";
}

TEST_F(SaveTest, ClearUserData) {
    keeper->AddGold(900);
    data->AddValue("skill", 7);
    data->SaveUserData();
    Preferences::Set("SoundOn", 0);
    data->ClearUserData();
    EXPECT_EQ(data->dataKeeper()->Gold(), 100);
    Preferences::Save();
    // 24 bytes is the size of a packed empty text, as BinaryFormat checks below: 22 bytes of head,
    // one of length and one at the end.
    EXPECT_EQ(ReadFile(Static::strPathSavedDataNew() + "ud.txt")->size(), 24u);
    Restart();
    EXPECT_EQ(keeper->Gold(), 100);
    EXPECT_FALSE(data->NodeHasKey("skill"));
    EXPECT_FALSE(Preferences::Has("SoundOn"));
}

TEST_F(SaveTest, CheatData) {
    Static::flags.useCheatData = true;
    int errors = ErrorCount();
    data->ClearUserData();
    Restart();
    // The flag is shared by the whole process, so it is switched off before the checks and can't
    // reach later tests.
    Static::flags.useCheatData = false;
    EXPECT_EQ(ErrorCount(), errors);
    EXPECT_GT(keeper->GetMaxLevel(), 50);
    EXPECT_EQ(keeper->GetConditionCountByLevel(1, 3, false), 1);
    EXPECT_GT(keeper->GetShipInfo(0)->power, 1000);
    EXPECT_GT(keeper->Gold(), 100'000);
}

TEST_F(SaveTest, UserDataPersists) {
    // The fallback of 5 tells a missing key from a stored 0 or 1.
    EXPECT_EQ(data->GetNodeIntValue("isfirsttimeinit", 5), 1);
    keeper->UpgradeShip(0);
    data->SaveUserData();
    Restart();
    EXPECT_EQ(data->GetNodeIntValue("isfirsttimeinit", 5), 0);
    EXPECT_EQ(data->GetNodeIntValue("ship_VALIANT_level", 0), 2);
    std::string file = Static::strPathSavedDataNew() + "ud.txt";
    // The three texts fail at different stages: the first isn't packed at all, the second unpacks
    // to unfinished JSON, and the third to a list where an object is needed.
    for (const std::string& corrupt : {std::string("rubbish"), PackText("{\"a\":"), PackText("[1]")}) {
        WriteFile(file, corrupt);
        Restart();
        EXPECT_EQ(data->GetNodeIntValue("isfirsttimeinit", 5), 1);
        EXPECT_FALSE(ReadFile(file));
    }
    // Three damaged files have been set aside by now, and the first copy still has its name.
    EXPECT_EQ(ReadFile(file + ".damaged"), "rubbish");
}

TEST(SaveFile, BinaryFormat) {
    using namespace std::string_literals;
    // The s suffix keeps the zero bytes. As a plain C string, the text would end at the first of
    // them.
    std::string head = "\x00\x01\x00\x00\x00\xFF\xFF\xFF\xFF\x01\x00\x00\x00\x00\x00\x00\x00\x06\x01\x00\x00\x00"s;
    // The literal is split after \x03, because a, b and c are hex digits and would be read as part
    // of the escape.
    std::string abc = head +
                      "\x03"
                      "abc\x0B";
    EXPECT_EQ(PackText("abc"), abc);
    EXPECT_EQ(PackText("").size(), 24u);
    // The length is stored seven bits at a time, lowest first, with the top bit set while more
    // follow: 200 = 128 + 72, which gives 0x80 + 72 = 0xC8 and then 0x01.
    EXPECT_EQ(PackText(std::string(200, 'a')).substr(22, 2), "\xC8\x01");
    // 127 is the longest text with a one-byte length and 128 the shortest with two.
    for (size_t size : {0u, 3u, 127u, 128u, 200u, 20000u}) {
        std::string text(size, 'a');
        EXPECT_EQ(UnpackText(PackText(text)), text);
    }
    for (size_t length = 0; length < abc.size(); ++length) EXPECT_FALSE(UnpackText(abc.substr(0, length)));
    // Three ways to be wrong: a byte after the end, a length that never finishes within its
    // allowed bytes, and a length of 127 with just a few bytes left.
    for (const std::string& corrupt : {abc + "x",
                                       head + "\xFF\xFF\xFF\xFF\xFF\xFF"
                                              "abc\x0B",
                                       head + "\x7F"
                                              "abc\x0B"}) {
        EXPECT_FALSE(UnpackText(corrupt));
    }
}

}   // namespace
