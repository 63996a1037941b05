// A device that joins several servers. What belongs to the account on one of them must be safe from the others.

#include "game/services/online/account_preferences.h"

#include <gtest/gtest.h>

#include "game/app/managers.h"
#include "game/pvp/league.h"
#include "game/services/online/auto_load_mail_to_local.h"
#include "game/services/online/chat_wrapper.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"
#include "harness/test_service.h"
#include "harness/world.h"
#include "platform/io/files.h"
#include "platform/io/preferences.h"

namespace {

using Plumwing::Chat::ChatUserFilter;
using Status = MailGoogleInfo::Status;

// Both servers publish a letter with the id 1 but with different text, so the list of letters
// shows at once whose state is in use. The bodies run after all members are built, so the letters
// are published once `world` already exists.
struct AccountPreferencesTest : testing::Test {
    AccountPreferencesTest() {
        home.verifiedName = "home";
        home.Publish(R"({"mail": [{"id": "1", "text": "Welcome"}, {"id": "2", "text": "News"}]})");
        away.verifiedName = "away";
        away.Publish(R"({"mail": [{"id": "1", "text": "Mine"}]})");
    }

    // Starts the game anew, on that server.
    void Join(TestService& server) {
        // Saving before the scene is cleared and loading after it sends the state through the
        // file, as a real restart would. The endpoint is set before the managers and the
        // connection start, so that the new session begins on the right server.
        Preferences::Save();
        Scene::Clear();
        Preferences::Load();
        OnlineService::SetEndpoint(server.GameEndpoint());
        CreateManagers();
        StartOnline();
        ASSERT_TRUE(world.RunUntil(MyPlayFabManager::IsLoggedOnPlayFab, 1));
        // The login alone is not enough for the checks: this gives the work that follows it time
        // to finish.
        world.Run(0.3f);
    }

    // Puts the list into one comparable text, such as "1 deleted, 2 News, ". Read and unread
    // letters look the same here, so a test that cares about the difference has to ask
    // IsHasNewMail().
    static std::string Letters() {
        std::string list;
        for (const MailGoogleInfo& mail : AutoLoadMailToLocal::Instance().ListMailLocal().mails)
            list += mail.id + (mail.status == Status::Deleted ? " deleted, " : " " + mail.content + ", ");
        return list;
    }
    // Saves first, so that the size covers changes that were so far in memory.
    static size_t StoredSize() {
        Preferences::Save();
        return ReadFile(DataFolder() + "/preferences.json")->size();
    }

    // The services stand before `world`, which keeps a pointer to `home`: members are destroyed in
    // reverse order, so the world goes first.
    TestService home, away;
    World world{"", {.service = &home}};
};

}   // namespace

TEST_F(AccountPreferencesTest, AreSafeFromAServerThatPosesAsAnotherOne) {
    Join(home);
    AutoLoadMailToLocal::Instance().UpdateMail("1", Status::Deleted);
    AutoLoadMailToLocal::Instance().UpdateMail("2", Status::Read);
    PlumDataManager::SetPvPLeagueCacheValue(1, 50);
    PlumDataManager::SetSettled(1, 1);
    // The key holds the account's id but no server name. As the other server will claim the same
    // id, the key alone can't keep the two apart.
    const std::string gift = "UnconfirmedGiftCode/" + MyPlayFabManager::AccountId() + "/WELCOME";
    Preferences::Set(gift, 1);
    // This has to follow the login at home, which supplies both values. From here on the two
    // servers differ in their verified names but not in what they claim.
    away.PoseAs(OnlineService::Main().Info().identity, MyPlayFabManager::AccountId());

    Join(away);
    EXPECT_EQ(Letters(), "1 Mine, ");
    EXPECT_EQ(PlumDataManager::CachedPoints(), 0);
    EXPECT_FALSE(Preferences::Has(gift));
    PlumDataManager::SetSettled(INT_MAX, INT_MAX);   // as if no prizes were ever due again

    Join(home);
    EXPECT_EQ(Letters(), "1 deleted, 2 News, ");
    // Letter 2 was marked as read, which Letters() doesn't show.
    EXPECT_FALSE(AutoLoadMailToLocal::Instance().ListMailLocal().IsHasNewMail());
    EXPECT_EQ(PlumDataManager::CachedPoints(), 50);
    EXPECT_EQ(PlumDataManager::PvPLeagueLeaderBoardVersion(), 1);
    EXPECT_EQ(PlumDataManager::PvPLeaderBoardRewardIndex(), 1);
    EXPECT_TRUE(Preferences::Has(gift));
}

// Blocked chat names belong to the server and not to the account: they outlast a change of account
// at home, are hidden while away, and return with the server.
TEST_F(AccountPreferencesTest, SurviveAVisitToAnotherServer) {
    const auto pilot = home.NewPlayer("Juno");
    Join(home);
    ChatUserFilter::AddKey("TROLL");
    MyPlayFabManager::LogOnPlayFabFb({"Juno", TestService::password}, [](const auto& error) { EXPECT_FALSE(error); });
    world.Run(1);
    EXPECT_EQ(MyPlayFabManager::AccountId(), pilot->AccountId());
    EXPECT_TRUE(ChatUserFilter::Contains("TROLL")) << "the same players are on this server";

    AutoLoadMailToLocal& store = AutoLoadMailToLocal::Instance();
    store.UpdateMail("1", Status::Deleted);
    store.UpdateMail("2", Status::Read);
    // Two hundred deleted letters, 100 to 299, are put between the early ones and the unread 300,
    // so that a long history can't push out either end.
    for (int id = 100; id < 300; ++id) {
        store.AddNewMail(std::to_string(id), "Old news");
        store.UpdateMail(std::to_string(id), Status::Deleted);
    }
    store.AddNewMail("300", "Unread");
    const std::string letters = Letters();
    Join(away);
    EXPECT_FALSE(ChatUserFilter::Contains("TROLL")) << "may be another player here";

    // Letter 2 is no longer published and 300 never was, so both must come from the stored
    // preferences. Letter 1 is still published and must stay deleted.
    home.Publish(R"({"mail": [{"id": "1", "text": "Welcome"}]})");
    Join(home);
    EXPECT_TRUE(ChatUserFilter::Contains("TROLL"));
    EXPECT_EQ(Letters(), letters);
}

TEST_F(AccountPreferencesTest, AreBoundedHoweverManyAccountsAServerMakesUp) {
    Join(home);
    AutoLoadMailToLocal::Instance().UpdateMail("1", Status::Deleted);
    size_t sizeBefore = 0;
    for (int count = 0; count < 40; ++count) {
        away.PoseAs("away", "account " + std::to_string(count));
        Join(away);
        AutoLoadMailToLocal::Instance().UpdateMail("1", Status::Deleted);
        // By now 11 made-up accounts are stored. The other 29 may add less than 1000 bytes
        // together, so old accounts have to make room for new ones, yet not the account at home.
        if (count == 10) sizeBefore = StoredSize();
    }
    EXPECT_LT(StoredSize(), sizeBefore + 1000);
    Join(home);
    EXPECT_EQ(Letters(), "1 deleted, 2 News, ");
}

TEST_F(AccountPreferencesTest, OfOlderGamesAreTakenOver) {
    Join(home);
    const std::string key = OnlineService::Main().Info().identity + "/" + MyPlayFabManager::AccountId();
    // The older form of the key lacks the server's verified name. After the next login it is
    // expected with "home/" in front, and the values beside it are kept.
    Preferences::Set("PlayFabAccount", key);
    Preferences::Set("datasynced", 1);
    Preferences::Set("show_cross_ads", 1);   // by a server that it has left
    AutoLoadMailToLocal::Instance().UpdateMail("1", Status::Deleted);
    const std::string letters =
        R"({"mails": [{"id": "1", "content": ")" + std::string(5000, 'x') + R"(", "status": 2}]})";
    // These come to more than 2.5 million characters, which the takeover has to bring below
    // 100,000 bytes.
    for (int count = 0; count < 500; ++count)
        Preferences::Set("MailGoogleInfos/evil/" + std::to_string(count), letters);
    Preferences::Set("MailGoogleInfos/away/A1", letters);

    Join(home);
    EXPECT_EQ(Letters(), "1 deleted, 2 News, ");
    EXPECT_EQ(Preferences::Get("datasynced", 0), 1);
    EXPECT_FALSE(Preferences::Has("show_cross_ads"));
    EXPECT_EQ(MyPlayFabManager::StoredAccountKey(), "home/" + key);
    EXPECT_LT(StoredSize(), 100'000u);

    // Now the server's name and account match the old entry "away/A1". Its letter 1 has the status
    // 2, which must be understood as deleted although this server publishes a letter 1 too.
    away.PoseAs("away", "A1");
    Join(away);
    EXPECT_EQ(Letters(), "1 deleted, ");
}
