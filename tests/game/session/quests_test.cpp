/*
 * Drives quests through battles, screens and direct calls, and checks their progress, their
 * rewards and what is left after a restart. Kill reports progress, Get reads the shared quest
 * data, and Reload replaces what is in memory by what was written. Quest progress has its own file
 * while gold is kept in the preferences, so several tests roll back, block or damage the quest
 * file and then claim again: the reward must not be paid twice. The journal tests cover the means
 * for this, a text that stays pending in the preferences until its file holds it.
 */
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/data/save/journal.h"
#include "game/data/static.h"
#include "game/screens/hangar/craft_page.h"
#include "game/screens/hangar/evolve_eff_controller.h"
#include "game/screens/hangar/ui_upgrade_controller.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/quests/legacy/quest_mng.h"
#include "game/screens/quests/popup_quest_progress.h"
#include "game/screens/quests/quest_screen.h"
#include "game/screens/results/popup_defeat.h"
#include "game/screens/results/popup_victory.h"
#include "game/screens/shop/popup_daily_gift.h"
#include "game/session/quests/quest_data_collection.h"
#include "game/session/quests/quest_in_game.h"
#include "game/session/shop/daily_gift.h"
#include "harness/arena.h"
#include "harness/bot.h"
#include "harness/player.h"
#include "harness/shopper.h"
#include "platform/base/clock.h"
#include "platform/input/keys.h"
#include "platform/io/files.h"
#include "platform/io/save_files.h"

namespace {

// The result is dereferenced without a check, so the quest must be in a list; call Ensure first
// for a daily one that may be absent. Do not keep the reference across a Reload, which sets the
// quests up anew.
IQuest& Get(std::string_view condition) { return *Quests().GetQuest(condition); }

// Adds a quest that today's draw may have left out.
void Ensure(std::string_view condition) {
    // A quest that was drawn already is left alone, which keeps its progress and avoids a second
    // entry with the same condition.
    if (!Quests().GetQuest(condition))
        Quests().listDailyQuest.push_back(IQuest::Create(*QuestCondition::Find(condition)));
}

// Reports kills directly to the quest collector, so no battle or enemy is needed. Kill(0) reports
// nothing.
void Kill(int enemies) {
    while (enemies-- > 0) QuestDataCollection::Instance().KilledEnemy();
}

// Reloads the save as after a kill: only what is on disk survives.
void Reload() {
    // The preferences are read first, so that the quests are set up against the records on disk
    // and not against values that were only in memory.
    Preferences::Load();
    GameData::Instance()->InitDataQuest();
}

// Tests append .new, .bak or .damaged to this path to reach the files that are kept beside it.
std::string QuestFile() { return Static::strPathSavedDataNew() + "uq.txt"; }

// Plays one level with the bot until the victory popup appears. The limit of 240 seconds of game
// time keeps a battle that is not won from running forever; the caller then fails on the progress
// that is lacking. The booster, the power-up and the overloads are there for the quests that count
// them.
void WinLevel(World& world) {
    Preferences::Set("ShowTutorial", 0);   // it holds boosters back
    UIPlayerInfor::Instance()->SetActiveBoost(BOOSTER_TYPE::OVERLOAD, true);
    world.LoadScene("SceneInGame");
    world.Run(4);
    GameController::Instance()->playerShip->PowerUp();
    Bot bot(world);
    while (!Scene::Find<PopupVictory>() && Time::Now() < 240) {
        // Called again before each round of play, so that kills also happen under an overload, as
        // KILL_ENEMY_OVERLOAD needs.
        GameController::Instance()->playerShip->OverLoad();
        bot.Play();
    }
    world.Release();
}

// Destroys enemies as they appear.
void ClearWaves(World& world, bool (*isDone)()) {
    // The condition is a plain function pointer, so a lambda passed here cannot capture anything.
    // The time limit ends the loop if the condition is not met.
    while (!isDone() && Time::Now() < 400) {
        // The ship has to outlast the waves without a bot to steer it, so its hit boxes are
        // switched off in each round, before any enemy is destroyed.
        GameController::Instance()->playerShip->DisableAllHitBox();
        for (BaseEnemy* enemy : Scene::FindAll<BaseEnemy>()) enemy->TakeDamage(1e9f);
        world.Run(0.5f);
    }
}

// The level and the progression mark are set before the home scene loads, so that the scene starts
// with them. The short run at the end gives the rows time to appear before a test taps them.
void OpenDailyQuests(World& world) {
    Save().SetCurrentLevelUnlock(20);
    Save().SetFirstTimeProgression("UNLOCK_UPGRADESHIP");
    world.LoadScene("HomeScene");
    UINavigatorController::Instance()->SwitchTab(TAB_TYPE::TAB_QUEST);
    IQuestMNG::Instance()->ShowDaily();
    world.Run(0.4f);
}

// Taps the button of the quest's row twice, if the row shows one that calls this method.
void TapQuest(World& world, std::string_view condition, std::string_view method) {
    for (ItemQuest* row : Scene::FindAll<ItemQuest>()) {
        if (row->ConditionName() != condition) continue;
        for (Button* button : row->GetNode()->GetAllInChildren<Button>(Node::Filter::Active)) {
            // The method is compared again before the second tap. If the first tap has changed
            // what the button calls, the second one is not sent; otherwise it checks that a quick
            // double tap does not act twice.
            for (int tap = 0; tap < 2 && button->calls == method; ++tap) world.Tap(button->GetNode());
        }
    }
    world.Run(0.3f);
}

void CollectGift(World& world) {
    // A failed ASSERT leaves only this function, so the caller goes on and its own expectations
    // are still checked.
    ASSERT_TRUE(PopupDailyGift::IsOpen());
    world.Tap(PopupDailyGift::Instance()->GetNode()->Child("Frame/Claim"));
}

// Fights one boss in an arena with a world of its own, so call it when no other World is alive.
// The quest is added before the boss spawns, since one added after the fight would miss the kill.
void Beat(const std::string& boss, const char* condition) {
    Arena arena;
    Ensure(condition);
    arena.Fight(*arena.Spawn(boss), 1e5f, 60);
    arena.world.Run(8);
    EXPECT_EQ(Get(condition).curProgress, 1) << condition;
}

}   // namespace

// Runs each way of playing in a fresh World and compares the quests before and after it. The
// listed conditions must move; where isAll is true, a quest that is not listed must stand still,
// so a new side effect on another quest fails too. The comparison uses reloaded data, which makes
// it a test of saving as well.
TEST(LongQuests, PlayingAndSpendingMoveTheConditions) {
    const struct {
        void (*play)(World&);
        std::vector<const char*> moved;
        bool isAll = true;   // nothing else moves
    } cases[] = {
        {WinLevel,
         {"ANY_ENEMY", "ANY_ENEMY_ACHIEVEMENTS", "KILL_ENEMY_OVERLOAD", "PICK_GOLD", "POWER_UP_COLLECTED",
          "PASS_WAVE_WITH_TIME", "USE_BOOSTER_ACHIEVEMENTS", "GET_STAR_ACHIEVEMENTS", "PASS_X_CAMPAIGN_ACHIEVEMENTS"}},
        {[](World& world) {
             // Gold and pieces are given directly so that unlocking and levelling up cannot fail
             // for lack of them. The same steps then run once for a ship and once for a drone.
             UIPlayerInfor::Instance()->AddGold(50'000);
             for (const char* piece : {"SPITFIRE_PIECES", "GROSBEAK_PART"}) Save().SetItemQuantity(piece, 100);
             Save().SetCurrentLevelUnlock(20);
             for (auto tab : {TAB_UPGRADE_SWITCH::TAB_SHIP, TAB_UPGRADE_SWITCH::TAB_DRONE}) {
                 world.LoadScene("HomeScene");
                 UINavigatorController::Instance()->SwitchTab(TAB_TYPE::TAB_UPGRADE);
                 UIUpgradeController::GetInstance()->ShowPage(tab);
                 world.Run(0.3f);
                 auto* page = Scene::Find<CraftPage>();
                 page->Select(1);
                 page->EvolveOnClick();   // unlocks it
                 EvolveEffController::Close();
                 page->LevelUpOnClick();
             }
             // The claim is what should move COMPLETE_A_DAILY_QUEST in this row.
             Quests().Claim("UPGRADE");
         },
         {"SPEND_GOLD", "UPGRADE", "COMPLETE_A_DAILY_QUEST", "TOTAL_LEVEL_SHIP_ACHIEVEMENTS",
          "TOTAL_LEVEL_DRONE_ACHIEVEMENTS", "COLLECTION_SHIP_ACHIEVEMENTS", "COLLECTION_DRONE_ACHIEVEMENTS"}},
        {[](World& world) {
             world.LoadScene("SceneEndless");
             world.Run(3);
             // Clearing waves also kills enemies and so moves other quests, which is why this row
             // has isAll set to false.
             ClearWaves(world, [] { return Get("PASS_WAVE_X_ENDLESS").curProgress >= 2; });
             GameController::Instance()->LoseBattle(true);
             world.Run(3);
         },
         {"PASS_WAVE_X_ENDLESS", "PASS_WAVE_X_ENDLESS_ACHIEVEMENTS"},
         false},
        {[](World& world) {
             world.LoadScene("SceneHardMode");
             ClearWaves(world, [] { return Scene::Find<PopupVictory>() != nullptr; });
         },
         {"PASS_X_CAMPAIGN_HARD_ACHIEVEMENTS"},
         false},
        {[](World& world) {
             OpenDailyQuests(world);
             TapQuest(world, "VIDEO_ADS", "Watch_OnClick");
             WatchVideo(world, true);
         },
         {"VIDEO_ADS"}},
        {[](World& world) {
             OpenDailyQuests(world);
             TapQuest(world, "LOGIN", "Open_OnClick");
             CollectGift(world);
         },
         {"LOGIN", "COMPLETE_A_DAILY_QUEST"}},
        {[](World& world) {   // the test flight
             world.LoadScene("SceneTestShip");
             Bot bot(world);
             while (Time::Now() < 20) bot.Play();
             // Guarantees at least one reported kill even if the bot hit nothing. With an empty
             // list and isAll true, not even this kill may move a quest.
             Kill(1);
         },
         {}},
    };
    for (const auto& [play, moved, isAll] : cases) {
        World world;
        for (const char* condition : moved) Ensure(condition);
        // A copy, taken after Ensure so that it contains the added quests, and before play so that
        // it keeps the old progress.
        QuestKeeper before = Quests();
        play(world);
        world.Run(1.1f);
        Reload();   // the progress must be on disk by now
        for (const auto* list : {&before.listDailyQuest, &before.listAchievementsQuest}) {
            for (const IQuest& quest : *list) {
                bool isMoved = std::ranges::find(moved, quest.strCondition) != moved.end();
                if (!isMoved && !isAll) continue;
                const IQuest* after = Quests().GetQuest(quest.strCondition);   // the login quest is removed when done
                // A quest counts as moved if it is gone, if its progress grew or if isFinish
                // changed. The last case is needed because a claim can change the state without
                // raising the progress. A quest that should stand still therefore must not vanish
                // either.
                EXPECT_EQ(!after || after->curProgress > quest.curProgress || after->isFinish != quest.isFinish,
                          isMoved)
                    << quest.strCondition;
            }
        }
    }
    Beat("Diptera", "KILLER_BOSS");
    Beat("SuperShooter", "KILLER_MINIBOSS");
}

// The first level needs 120 kills and pays 200 gold, the second needs 300 and pays 300. Progress
// is not reset by a claim: 119 kills are too few, 130 pay the first level once, and 130 + 170 =
// 300 pay the second. Both claims belong to one quest, so COMPLETE_A_DAILY_QUEST rises by 1 only.
TEST(Quests, LevelsPayOnceAndCountOnce) {
    World world;
    int gold = Save().Gold();
    Kill(119);
    EXPECT_FALSE(Quests().Claim("ANY_ENEMY"));
    Kill(11);
    EXPECT_TRUE(Quests().Claim("ANY_ENEMY"));
    EXPECT_FALSE(Quests().Claim("ANY_ENEMY"));
    Kill(170);
    EXPECT_EQ(Get("ANY_ENEMY").curProgress, 300);
    EXPECT_TRUE(Quests().Claim("ANY_ENEMY"));
    Reload();
    EXPECT_FALSE(Quests().Claim("ANY_ENEMY"));
    EXPECT_EQ(Save().Gold(), gold + 500);
    EXPECT_EQ(Get("COMPLETE_A_DAILY_QUEST").curProgress, 1);

    Quests().ClaimDailyGiftQuest();
    Reload();
    // The second claim, after a reload, must add nothing: the total rises by 100 once, from 500 to
    // 600.
    Quests().ClaimDailyGiftQuest();
    EXPECT_FALSE(Quests().isHasDailyGift);
    EXPECT_EQ(Save().Gold(), gold + 600);
}

// The first write's result arrives when the journal already holds a text that the file lacks.
TEST(Journal, KeepsANewerTextWhenAnOlderWriteEnds) {
    World world;
    const SaveFiles::BackgroundWriter writer;
    const Journal journal{"test_journal", "test.txt"};
    journal.Save("{older}");
    // Puts the newer text under the journal's key without starting a write for it, so the file can
    // only receive the older one so far.
    Preferences::Set(journal.key, "{newer}");
    EXPECT_EQ(journal.Pending(), "{newer}");
    std::string loaded;
    // Load has to prefer the pending text to the file. It also brings the file up to date, after
    // which nothing is pending any more.
    EXPECT_TRUE(journal.Load([&](const std::string& text) { loaded = text; }));
    EXPECT_EQ(loaded, "{newer}");
    EXPECT_EQ(journal.Pending(), std::nullopt);
    EXPECT_EQ(SaveLoad::LoadText("", journal.Path()), "{newer}");
}

TEST(Journal, KeepsTheNewestTextWhenTheGameCloses) {
    World world;
    const Journal journal{"test_journal", "test.txt"};
    {
        // The inner scope ends the writer before the checks. Its destructor has to finish the
        // writes that are still waiting, or the file would lack the newest text.
        const SaveFiles::BackgroundWriter writer;
        for (const char* text : {"{older}", "{newer}"}) journal.Save(text);
    }
    EXPECT_EQ(journal.Pending(), std::nullopt);
    EXPECT_EQ(SaveLoad::LoadText("", journal.Path()), "{newer}");
}

TEST(Journal, DoesNotBringBackAClearedSave) {
    World world;
    const SaveFiles::BackgroundWriter writer;
    Kill(7);
    // This write may still be under way in the background when the save is cleared. Neither it nor
    // its pending text may restore the 7 kills.
    Quests().SaveQuest();
    GameData::Instance()->ClearUserData();
    EXPECT_EQ(Get("ANY_ENEMY_ACHIEVEMENTS").curProgress, 0);
}

// A child process keeps adding gold and noting the total in a journal, until it is killed.
TEST(Journal, AgreesWithTheRecordsAfterAKill) {
    World world;
    const Journal journal{"test_journal", "test.txt"};
    const int firstGold = Save().Gold();
    // Gives the journal a matching text from the start, so the comparison also holds if the first
    // child is killed before it saves anything.
    journal.Save(std::to_string(firstGold));
    // Runs at least 16 rounds. On a slow machine it goes on, up to 100 rounds, until some child
    // has managed to save gold.
    for (int round = 0; round < 16 || (round < 100 && Save().Gold() == firstGold); ++round) {
        const pid_t game = fork();
        ASSERT_GE(game, 0);
        if (game == 0) {
            // Created in the child, because fork carries over only the calling thread. The parent
            // has no writer that could touch the same files.
            const SaveFiles::BackgroundWriter writer;
            // The loop has no end of its own; the alarm stops the child after 10 seconds if the
            // parent does not. The pause of 0 to 3 ms, depending on the round, varies how closely
            // the saves follow each other.
            for (alarm(10);; usleep(1000 * (round % 4))) {
                Save().AddGold(1);
                journal.Save(std::to_string(Save().Gold()));
                // Comes after both changes, so that the gold and the journal's text belong to the
                // same frame when they are written.
                Preferences::OnFrameEnd();
            }
        }
        // The child lives a little longer in each round, from 5 ms in round 0 to 51.5 ms in round
        // 15, so the kills hit different moments of a save.
        usleep(5000 + 3100 * round);
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
        Reload();
        // The pending text counts if there is one, otherwise the file. Whichever it is must name
        // the same gold as the preferences.
        ASSERT_EQ(journal.Pending().value_or(SaveLoad::LoadText("", journal.Path())), std::to_string(Save().Gold()));
    }
    // Without any saved gold, the rounds above would have compared only the starting state.
    EXPECT_GT(Save().Gold(), firstGold);
}

TEST(Quests, AKillBetweenTheTwoFilesDoesNotPayTwice) {
    World world;
    int gold = Save().Gold();
    Kill(120);
    Quests().SaveQuest();
    std::string beforeClaim = *ReadFile(QuestFile());
    Quests().Claim("ANY_ENEMY");
    // Puts the quest file back to the state before the claim, while the preferences keep the 200
    // gold, as if the game had died between the two writes. After the reload the quest must still
    // be known as claimed.
    WriteFile(QuestFile(), beforeClaim);
    Reload();
    EXPECT_FALSE(Quests().Claim("ANY_ENEMY"));
    EXPECT_EQ(Save().Gold(), gold + 200);
}

TEST(Quests, AFailedWriteOfTheQuestFileDoesNotPayTwice) {
    World world;
    int gold = Save().Gold();
    Kill(120);
    Quests().SaveQuest();
    std::string obstacle = QuestFile() + ".new";
    // A directory that is not empty occupies the place of the new file, so the quest file can be
    // neither written there nor replaced.
    std::filesystem::create_directories(obstacle + "/full");
    world.ExpectError("cannot write");
    Quests().Claim("ANY_ENEMY");
    // The preferences can still be written, so the gold reaches the disk while the quest file
    // keeps its old text. The obstacle goes away before the reload, so that later writes work
    // again.
    Preferences::Save();
    std::filesystem::remove_all(obstacle);
    Reload();
    EXPECT_FALSE(Quests().Claim("ANY_ENEMY"));
    EXPECT_EQ(Save().Gold(), gold + 200);
}

// Setting the clock back three days must not bring a new set. The next midnight must, even though
// that date is still earlier than the day on which the test began.
TEST(Quests, TheDailySetChangesAfterMidnightOnly) {
    World world;
    Kill(5);
    Scene::NotifyQuit();
    Clock::Set(FreshProfile::noon - 3600 * 24 * 3);
    Reload();
    world.Run(1.1f);
    EXPECT_EQ(Get("ANY_ENEMY").curProgress, 5);
    // The last second of the current day, when the progress still has to be there.
    Clock::Set(Clock::Midnight() + Clock::secondsPerDay - 1);
    world.Run(1.1f);
    EXPECT_EQ(Get("ANY_ENEMY").curProgress, 5);
    Clock::Advance(2);
    world.Run(1.1f);
    Kill(1);
    EXPECT_EQ(Get("ANY_ENEMY").curProgress, 1);
    // The achievement keeps its count across the change of day, 5 + 1 = 6, while the daily quest
    // starts again from 0.
    EXPECT_EQ(Get("ANY_ENEMY_ACHIEVEMENTS").curProgress, 6);
}

TEST(Quests, DamagedFilesAndUnknownQuests) {
    World world;
    auto load = [](const char* text) {
        Preferences::Save();
        SaveLoad::SaveText(Static::strPathSavedDataNew(), "uq.txt", text);
        // Without this the loader could fall back on the backup instead of facing the given text.
        std::filesystem::remove(QuestFile() + ".bak");
        Reload();
    };
    world.ExpectError("unknown quest");
    load(R"({"listDailyQuest": [{"strTypeQuest": "PETS", "strCondition": "FEED"},
             {"strTypeQuest": "KILLER", "strCondition": "RANDOM_SHIP", "valTarget": 3, "sumValQuest": 9}]})");
    // The unknown quest is dropped and the known one beside it stays, so one bad entry does not
    // cost the whole list. The achievements are absent from the text and are filled in.
    ASSERT_EQ(Quests().listDailyQuest.size(), 1u);
    EXPECT_EQ(Quests().listAchievementsQuest.size(), 11u);
    Kill(1);
    // An ordinary kill does not count for this condition.
    EXPECT_EQ(Get("RANDOM_SHIP").curProgress, 0);

    world.ExpectError("uq.txt");
    // A number in place of the list makes the whole file unusable. A full daily set is drawn
    // instead, and the bad file is kept under another name.
    load(R"({"listDailyQuest": 7})");
    EXPECT_EQ(Quests().listDailyQuest.size(), 8u);
    EXPECT_FALSE(IsFileMissing(QuestFile() + ".damaged"));
}

TEST(Quests, TheBackupOfADamagedFileDoesNotPayTwice) {
    World world;
    auto damageAndReload = [&] {
        Preferences::Save();
        std::filesystem::remove(QuestFile());   // the backup may be a link to it
        WriteFile(QuestFile(), "{ damaged");
        world.ExpectError("uq.txt");
        Reload();
    };
    Kill(120);
    // Writes the 120 kills before the claim, so that the backup left behind by the claim's own
    // write still shows the quest as unclaimed.
    Quests().SaveQuest();
    ASSERT_TRUE(Quests().Claim("ANY_ENEMY"));
    damageAndReload();
    // The progress comes back from the backup, but the claim must be remembered from elsewhere, so
    // the next line is refused.
    EXPECT_EQ(Get("ANY_ENEMY").curProgress, 120);
    EXPECT_FALSE(Quests().Claim("ANY_ENEMY"));

    ASSERT_TRUE(DailyGift::Claim());
    damageAndReload();
    EXPECT_FALSE(DailyGift::CanClaim());
}

TEST(Quests, TapsAndTabChangesDuringTheEffectPayOnce) {
    World world;
    Save().SetCurrentLevelUnlock(20);
    world.LoadScene("HomeScene");
    Kill(120);
    int gold = Save().Gold();
    UINavigatorController& navigator = *UINavigatorController::Instance();
    navigator.SwitchTab(TAB_TYPE::TAB_QUEST);
    IQuestMNG::Instance()->ShowDaily();
    world.Run(0.5f);
    auto* top = IQuestMNG::Instance()->GetNode()->GetInChildren<ItemQuest>();
    ASSERT_EQ(top->ConditionName(), "ANY_ENEMY");
    world.Tap(top->GetNode()->Child("ClaimFirst"));
    world.Run(0.2f);
    EXPECT_EQ(Save().Gold(), gold + 200);
    world.SaveScreenshot("quest-claim");
    // The button is locked while the effect runs, and the reward is already in the purse by then.
    EXPECT_FALSE(top->GetNode()->Child("ClaimFirst")->Get<Button>()->IsInteractable());
    world.Tap(top->GetNode()->Child("ClaimFirst"));
    navigator.SwitchTab(TAB_TYPE::TAB_PLAY);
    navigator.SwitchTab(TAB_TYPE::TAB_QUEST);
    // Calls the handlers directly and so passes by the locked buttons: the rows themselves must
    // refuse a second payment, also after the tab was left and opened again.
    for (ItemQuest* row : IQuestMNG::Instance()->GetNode()->GetAllInChildren<ItemQuest>()) row->CLaim_OnClick();
    world.Run(1);
    EXPECT_EQ(Save().Gold(), gold + 200);

    Quests().RemoveDailyGiftQuest();
    IQuestMNG::Instance()->ShowDaily();
    world.Run(0.1f);
    // The full set has 8 daily quests, and the gift quest has just been removed.
    EXPECT_EQ(IQuestMNG::Instance()->GetNode()->GetAllInChildren<ItemQuest>().size(), 7u);
}

TEST(Quests, MidnightAndTheBackKeyDuringTheEffect) {
    World world;
    Save().SetCurrentLevelUnlock(20);
    world.LoadScene("HomeScene");
    // With both levels reached, a second claim would have something to pay. The second click must
    // still be ignored while the first one's effect runs, so only the 200 gold of the first level
    // arrive.
    Kill(300);   // both levels
    int gold = Save().Gold();
    UINavigatorController::Instance()->SwitchTab(TAB_TYPE::TAB_QUEST);
    IQuestMNG::Instance()->ShowDaily();
    world.Run(0.5f);
    auto* top = IQuestMNG::Instance()->GetNode()->GetInChildren<ItemQuest>();
    top->CLaim_OnClick();
    top->CLaim_OnClick();
    EXPECT_EQ(Save().Gold(), gold + 200);

    Clock::Advance(Clock::secondsPerDay);
    // The new day replaces the quests while the rows on screen still belong to the old ones.
    // Clicking those must not pay the second level of yesterday's quest.
    Quests().CheckRefeshDailyQuest();
    for (ItemQuest* row : IQuestMNG::Instance()->GetNode()->GetAllInChildren<ItemQuest>()) row->CLaim_OnClick();
    Keys::Press(Key::Back);
    world.Run(0.05f);
    // Gives what is left of the effect time to end after the screen has been closed.
    world.Run(1);
    EXPECT_FALSE(IQuestMNG::IsOpen());
    EXPECT_EQ(Get("ANY_ENEMY").curProgress, 0);
    EXPECT_EQ(Save().Gold(), gold + 200);
}

TEST(Quests, TheGiftIsGivenOnceADayFromTheRowOrAtStartUp) {
    World world;
    // Imitates a new start of the game within the same process. The static flag outlives the kill
    // and has to be reset by hand, or the gift would not open by itself again.
    auto startUp = [&] {
        ShopperTest::Kill();
        CheckLiveTime::isDailyGiftShowed = false;
        OpenDailyQuests(world);
        world.Run(0.6f);
    };
    int gold = Save().Gold();
    OpenDailyQuests(world);
    TapQuest(world, "LOGIN", "Open_OnClick");
    CollectGift(world);
    startUp();
    EXPECT_FALSE(PopupDailyGift::IsOpen() || Quests().GetQuest("LOGIN"));
    EXPECT_EQ(Save().Gold(), gold + 300 + 100);   // the gift and the quest's own reward

    Clock::Advance(Clock::secondsPerDay);
    // On the next day the gift opens at start-up, without a tap on the row. Collecting it there
    // has to finish the login quest too.
    startUp();
    CollectGift(world);
    PopupDailyGift::Instance()->Dismiss();
    world.Run(0.3f);
    TapQuest(world, "LOGIN", "Open_OnClick");   // the row is gone
    EXPECT_FALSE(PopupDailyGift::IsOpen());

    // Going back a day must not offer another gift. Day stays at 2 after the two gifts, as it
    // counts from 0.
    Clock::Advance(-Clock::secondsPerDay);
    startUp();
    EXPECT_FALSE(PopupDailyGift::IsOpen());
    EXPECT_EQ(DailyGift::Day(), 2);
}

TEST(Quests, EachVideoLevelNeedsItsOwnVideoAndWait) {
    World world;
    int gold = Save().Gold(), crystals = Save().Crystal();
    OpenDailyQuests(world);
    TapQuest(world, "VIDEO_ADS", "Watch_OnClick");
    WatchVideo(world, false);
    // A video that was not watched to the end earns nothing.
    EXPECT_FALSE(Get("VIDEO_ADS").CanClaim());

    for (int level = 0; level < 3; ++level) {
        SCOPED_TRACE(level);
        TapQuest(world, "VIDEO_ADS", "Watch_OnClick");
        WatchVideo(world, true);
        const int watched = Clock::Seconds();
        // The game is killed once between the video and the claim and once after the claim, so
        // both the earned claim and the paid reward must have been saved at once.
        ShopperTest::Kill();
        OpenDailyQuests(world);
        TapQuest(world, "VIDEO_ADS", "CLaim_OnClick");
        ShopperTest::Kill();
        EXPECT_EQ(Save().Gold(), gold + 400);
        // The first level pays 400 gold and each later one 1 crystal, so the crystals are 0, 1 and
        // 2 above the start in the three rounds.
        EXPECT_EQ(Save().Crystal(), crystals + level);

        // The wait of 3 hours counts from the video and not from the claim. Five seconds before
        // its end a tap must open nothing; the 6 seconds added below pass the limit.
        Clock::Set(watched + 3 * 3600 - 5);
        OpenDailyQuests(world);
        TapQuest(world, "VIDEO_ADS", "Watch_OnClick");
        EXPECT_FALSE(Scene::Find("Screen(Clone)"));
        Clock::Advance(6);
        world.Run(0.1f);
    }
    EXPECT_TRUE(Get("VIDEO_ADS").isFinishAll);
    EXPECT_EQ(Get("COMPLETE_A_DAILY_QUEST").curProgress, 1);
}

TEST(LongQuests, BattlesShowTheHintAndTheProgress) {
    World world("SceneInGame", {.level = 2});
    world.Run(3);
    // Reaches the first level of ANY_ENEMY exactly, so that the hint has a quest to show after the
    // win.
    Kill(120);
    GameController::Instance()->GameWin();
    world.Run(0.5f);
    ASSERT_TRUE(Scene::Find<QuestInGame>());
    EXPECT_EQ(Scene::Find<QuestInGame>()->GetNode()->GetInChildren<Text>()->text, "Destroy enemies: 120");
    world.SaveScreenshot("quest-hint");

    world.LoadScene("SceneInGame");
    world.Run(3);
    Kill(3);
    GameController::Instance()->LoseBattle(true);
    world.Run(3);
    world.Tap(Scene::Find<PopupDefeat>()->GetNode()->FindDescendant("Quests"));
    world.Run(1);
    EXPECT_TRUE(PopupQuestProgress::IsOpen());
    world.SaveScreenshot("quest-progress");
    float kills = Get("ANY_ENEMY").curProgress;
    Reload();
    // Nothing saves explicitly here: the lost battle and the popup must have left the progress on
    // disk.
    EXPECT_EQ(Get("ANY_ENEMY").curProgress, kills);
}

TEST(Quests, TheOldModelStillCounts) {
    World world;
    QuestMNG& manager = QuestMNG::Instance();
    IQuestInfor& kills = *manager.listDailyQuest.emplace_back(QuestMNG::CreatePropertyQuest(QUEST_PROPER::INGAME));
    IQuestInfor& boxes = *manager.listWeekyQuest.emplace_back(QuestMNG::CreatePropertyQuest(QUEST_PROPER::OUTGAME));
    boxes.questType = QUEST_TYPE::WEEKLY_QUEST;
    boxes.levelQuest = 2;
    kills.InitQuest(0);
    boxes.InitQuest(2);
    for (int kill = 0; kill < 15; ++kill) manager.ListenerUserKillEnemy();
    manager.ListenerQuestOutGame(ACTION_OUTGAME::GACHA);
    // Only the gacha action counts for this quest, so the progress below is 1 and not 2.
    manager.ListenerQuestOutGame(ACTION_OUTGAME::SHARE);
    EXPECT_TRUE(kills.isDone);
    EXPECT_EQ(boxes.desc + " " + boxes.GetCurrentProgress(), "Play gacha 20 time 1/20");

    const char* noon = "638356464000000000";
    Clock::Advance(23 * 3600);
    // Despite its name, the function returns true while the period still runs: a daily quest from
    // noon is valid after 23 hours and no longer after 24.
    EXPECT_TRUE(QuestMNG::CheckExpireQuest(QUEST_TYPE::DAILY_QUEST, noon));
    Clock::Advance(3600);
    EXPECT_FALSE(QuestMNG::CheckExpireQuest(QUEST_TYPE::DAILY_QUEST, noon));
}
