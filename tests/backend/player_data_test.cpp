/*
 * Checks what the service keeps for a player and what it publishes to everybody: user data,
 * events, letters to support, mail, title data and gift codes. A typical test fills a limit
 * through calls, expects a refusal and then makes sure that the refused call changed nothing.
 * Limits belong to an account, an address or the whole table, and some tests replace them through
 * Restart to get round numbers. Old events are removed from time to time and not at once, so those
 * tests wait a little over ten minutes before they read the table.
 */
#include "backend/schema.h"
#include "backend/secrets.h"
#include "backend/service_fixture.h"
#include "platform/base/clock.h"

using namespace protocol;
using Map = std::map<std::string, std::string>;

class ServiceData : public DatabaseFixture {};
ON_EACH_DATABASE(ServiceData)

TEST_P(ServiceData, UserDataIsPrivateAndStoredWholeOrNotAtAll) {
    Client client = Player();
    // The value has what could break a query or the JSON around it: quotes, a parameter's name, a
    // backslash, a letter beyond ASCII and a line break. An empty value must stay different from
    // an absent one.
    const Map stored = {{"Data", "it's $1 \\ \"é\" \n"}, {"Empty", ""}};
    client.Call(SetUserData{{{"Data", "first"}}});
    client.Call(SetUserData{stored});
    EXPECT_EQ(client.Call(GetUserData{}).values, stored);
    EXPECT_EQ(client.Call(GetUserData{"Empty"}).values, (Map{{"Empty", ""}}));
    EXPECT_EQ(client.Call(GetUserData{"Absent"}).values, Map{});
    EXPECT_EQ(Player().Call(GetUserData{}).values, Map{});

    // The call has 16 keys, Data and 15 numbers, but Empty is stored already and makes 17. As the
    // call is refused whole, Data must not change either.
    SetUserData seventeenKeys{{{"Data", "changed"}}};
    for (int key = 0; key < 15; ++key) seventeenKeys.values[std::to_string(key)] = "x";
    EXPECT_EQ(client.ErrorOf(seventeenKeys), ErrorCode::TooLarge);
    EXPECT_EQ(client.Call(GetUserData{}).values, stored);

    const std::string large(40'000, 'x');
    client.Call(SetUserData{{{"Data", large}}});
    // Each value would fit, but together they would take 80,000 bytes, so the limit is on the sum
    // of what an account stores.
    EXPECT_EQ(client.ErrorOf(SetUserData{{{"More", large}}}), ErrorCode::TooLarge);
    EXPECT_EQ(client.Call(GetUserData{"Data"}).values["Data"], large);
}

TEST_P(ServiceData, DataFromBeforeALowerLimitCanBeReplacedButNotGrow) {
    Client client = Player();
    client.Call(SetUserData{{{"Data", ""}}});
    // Such a value can't be stored by a call any more, so it is written directly, along with the
    // size that the service goes by.
    service->GetDatabase().Run("UPDATE user_data SET size = 300000, value = $1", {std::string(300'000, 'x')});
    EXPECT_EQ(client.ErrorOf(SetUserData{{{"More", "y"}}}), ErrorCode::TooLarge);
    const std::string next(100'000, 'y');
    // 100,000 bytes are above what was refused in the test above, but less than the 300,000 they
    // replace. Otherwise these players could never save again.
    client.Call(SetUserData{{{"Data", next}}});
    EXPECT_EQ(client.Call(GetUserData{}).values, (Map{{"Data", next}}));
}

TEST_P(ServiceData, AValueReplacesOnlyTheVersionsItNames) {
    Client client = Player();
    client.Call(SetUserData{{{"Data", "first"}}, {""}});
    // The second list names the versions that may be replaced, by the hash of their text. The
    // stored value is first, not other, so a device with an old copy can't overwrite it.
    EXPECT_EQ(client.ErrorOf(SetUserData{{{"Data", "stale"}}, {"", backend::Hash("other")}}), ErrorCode::Changed);
    EXPECT_EQ(client.Call(GetUserData{}).values["Data"], "first");
    client.Call(SetUserData{{{"Data", "second"}}, {"", backend::Hash("first")}});
    EXPECT_EQ(client.Call(GetUserData{}).values["Data"], "second");
}

TEST_P(ServiceData, AnotherConnectionDoesNotRenewAnAccountsRates) {
    Restart({.chatTexts = {60, 1}, .supportMessages = {60, 1}, .eventBatches = {60, 1}});
    const std::string secret = backend::NewSecret();
    // Both rounds log in to the same account on a new connection. The second must find the limits
    // used up, or connecting again would get around them.
    for (ErrorCode expected : {ErrorCode::None, ErrorCode::TooOften}) {
        Client client = Greeted();
        client.Call(DeviceLogin{secret, true});
        EXPECT_EQ(client.ErrorOf(SendChat{std::string(chatChannels[0]), "hi"}), expected);
        EXPECT_EQ(client.ErrorOf(SendSupport{"help"}), expected);
        EXPECT_EQ(client.ErrorOf(SendEvents{"[]"}), expected);
    }
    // Another account has limits of its own.
    Player().Call(SendSupport{"help"});
}

TEST_P(ServiceData, LargeMessagesComeOneInTenSecondsAfterABurst) {
    Client client = Player();
    const SetUserData backup{{{"Data", std::string(5000, 'x')}}};
    for (int count = 0; count < 4; ++count) client.Call(backup);
    EXPECT_EQ(client.ErrorOf(backup), ErrorCode::TooOften);
    // Small messages don't count towards the limit on large ones and still pass.
    client.Call(SetUserData{{{"PlayfabDataGiftCode", "small"}}});
    Wait(10);
    client.Call(backup);
}

TEST_P(ServiceData, APublicationAppliesFromTheNextCall) {
    Client reader = Player(), other = Player();
    EXPECT_EQ(reader.Call(GetMail{}).values, Map{});
    // One mail goes to everybody and the other only to the reader, whose id is put in between the
    // two parts of the text.
    Publish(R"({"titleData": {"AndroidVersion": "61"}, "giftCodes": {"SPRING": "GOLD_SMALL_AMOUNT-5"},
                "remoteSettings": {"APIInfo": {"a": 1}, "Motto": "fly"},
                "mail": [{"id": "all", "text": "Hello"}, {"id": "own", "text": "Psst", "to": ")" +
            reader.id + "\"}]}");

    EXPECT_EQ(reader.Call(GetTitleData{}).values,
              (Map{{"AndroidVersion", "61"},
                   {"SPRING", R"({"status":0,"data":{"code":"SPRING","content":"GOLD_SMALL_AMOUNT-5"}})"}}));
    EXPECT_EQ(Greeted().Call(GetRemoteSettings{}).values, (Map{{"APIInfo", R"({"a":1})"}, {"Motto", "fly"}}));
    // Ids that are repeated or unknown do no harm. Mail is deleted only for the one who asks, so
    // the other player still gets it.
    reader.Call(DeleteMail{{"all", "all", "unknown"}});
    EXPECT_EQ(reader.Call(GetMail{}).values, (Map{{"own", "Psst"}}));
    EXPECT_EQ(other.Call(GetMail{}).values, (Map{{"all", "Hello"}}));
}

TEST_P(ServiceData, ABadPublicationNamesItsMistakeAndChangesNothing) {
    Client client = Player();
    // The two parts enclose the id of a real player, so that a computer pilot would share it. The
    // title data before it is valid and would show if a refused publication were applied in part.
    const std::string league =
        R"({"titleData": {"AndroidVersion": "99"}, "league": {"largestStake": 40, "computerPilots": [)";
    const std::string pilot = R"(", "name": "Rex", "avatar": "Menu/Avatars/avatar-01", "strength": 50})";
    // Pairs of a publication and the words its error must contain, so that whoever publishes finds
    // the place of the mistake.
    const std::pair<std::string, const char*> cases[] = {
        {R"({"titleData": {}})", "AndroidVersion"},
        {R"({"giftCode": {}})", "\"giftCode\" is unknown"},
        {R"({"giftCodes": {"SHORT": "GOLD-1"}})", "giftCodes.SHORT"},
        {R"({"giftCodes": {"NOCOUNT": "GOLD"}})", "giftCodes.NOCOUNT"},
        {R"({"giftCodes": {"TOOLONG": ")" + std::string(200'000, 'A') + "\"}}", "giftCodes.TOOLONG"},
        {R"({"giftCodes": {"AndroidVersion": "GOLD-1"}})", "titleData too"},
        {R"({"mail": [{"id": "a", "text": "x"}, {"id": "a", "text": "y"}]})", "mail.a"},
        {R"({"mail": [{"id": "a", "text": "\u0000"}]})", "zero byte"},
        {R"({"season": {"number": 1, "firstDay": "2026-02-30", "days": 28}})", "season.firstDay"},
        {R"({"season": {"number": 1, "firstDay": "2026-02-03", "days": 0}})", "season.days"},
        {league + R"({"id": ")" + client.id + pilot + "]}}", "a player's id"},
    };
    const Map before = client.Call(GetTitleData{}).values;
    for (const auto& [changes, mistake] : cases) {
        try {
            Publish(changes);
            ADD_FAILURE() << "accepted " << changes;
        } catch (const DataError& error) {
            EXPECT_NE(std::string(error.what()).find(mistake), std::string::npos) << error.what();
        }
    }
    EXPECT_EQ(client.Call(GetTitleData{}).values, before);
}

TEST_P(ServiceData, EventsAreKeptThirtyDaysAndSupportMessagesForGood) {
    Client client = Player();
    client.Call(SendEvents{"old"});
    client.Call(SendSupport{" "});
    // At the end the first batch is 2 + 29 = 31 days old and the second 29, on either side of the
    // limit.
    Clock::Advance(2 * Clock::secondsPerDay);
    client.Call(SendEvents{"new"});
    Clock::Advance(29 * Clock::secondsPerDay);
    Wait(601);
    const auto events = service->GetDatabase().Run("SELECT batch FROM events");
    ASSERT_EQ(events.size(), 1u);
    EXPECT_EQ(events[0].Text(0), "new");
    EXPECT_EQ(service->GetDatabase().Run("SELECT account FROM support").at(0).Text(0), client.id);
}

TEST_P(ServiceData, AnAddressStoresOnlySoManyBytes) {
    const std::string text(60, 'x');
    auto backup = [](size_t size) { return SetUserData{{{"Data", std::string(size, 'x')}}}; };
    // Each row counts as 100 bytes more than its text, and a batch of events as 1,000 more.
    Restart({.storedBytes = {1, 300}, .eventBytes = {0.01, 1500}});
    // With its text and row this takes over 1,000 of the 1,500 bytes, so a second batch from the
    // address doesn't fit, though another account sends it.
    Player("farm").Call(SendEvents{text});
    EXPECT_EQ(Player("farm").ErrorOf(SendEvents{text}), ErrorCode::TooOften);
    Player("elsewhere").Call(SendEvents{text});

    Client first = Player("farm"), second = Player("farm");
    // 60 + 100 = 160 of 300 bytes leave 140, too few for the other player's 160. User data and
    // letters to support are paid from the same budget.
    first.Call(backup(60));
    EXPECT_EQ(second.ErrorOf(backup(60)), ErrorCode::TooOften);
    EXPECT_EQ(second.ErrorOf(SendSupport{text}), ErrorCode::TooOften);
    EXPECT_EQ(second.Call(GetUserData{}).values, Map{});
    Player("elsewhere").Call(SendSupport{text});
    for (int count = 0; count < 10; ++count) {
        // Growing from 60 to 200 takes the 140 bytes left and shrinking gives them back; without
        // that, the second round would be refused.
        first.Call(backup(200));   // it pays for growth only
        first.Call(backup(60));
    }
    // At a byte a second the 140 left become 160, just what the letter takes. Events have their
    // own budget, which regains 100 bytes a second.
    Wait(20);
    second.Call(SendSupport{text});
    second.Call(SendEvents{text});

    Restart({.supportMessagesByAddress = {600, 2}});
    first = Player("farm"), second = Player("farm");
    for (Client* client : {&first, &second}) client->Call(SendSupport{text});
    // Each account has sent only one letter, so it is the address that has used up its two.
    EXPECT_EQ(second.ErrorOf(SendSupport{text}), ErrorCode::TooOften);
}

TEST_P(ServiceData, TheOldestEventsMakeRoomForNewOnes) {
    // Two batches of 10 characters at 1,000 more each take 2,020 and fit; a third would make
    // 3,030. So the two newest stay.
    Restart({.allEventsSize = 2025});   // with what their rows take
    Client client = Player();
    for (const char* batch : {"1st batch.", "2nd batch.", "3rd batch.", "4th batch."}) {
        // Different times make clear which batch is the oldest and give the query below its order.
        Clock::Advance(1);
        client.Call(SendEvents{batch});
    }
    Wait(601);
    const auto left = service->GetDatabase().Run("SELECT batch FROM events ORDER BY sent");
    ASSERT_EQ(left.size(), 2u);
    EXPECT_EQ(left[0].Text(0), "3rd batch.");
}

TEST_P(ServiceData, MigratingAgainKeepsTheIdentityAndANewerDatabaseIsRefused) {
    backend::Database& database = service->GetDatabase();
    const std::string identity = Greeted().Call(Hello{version}).identity;
    // Migrating a database that is up to date must neither replace the identity nor add a second
    // row, as clients are told this identity in answer to Hello.
    backend::Migrate(database);
    const auto rows = database.Run("SELECT identity FROM service");
    ASSERT_EQ(rows.size(), 1u);
    EXPECT_EQ(rows[0].Text(0), identity);
    // Stands for a step that only a newer program knows. Migrate has to stop rather than work on
    // tables it may misunderstand.
    database.Run("INSERT INTO migrations VALUES (1000)");
    EXPECT_THROW(backend::Migrate(database), backend::DatabaseError);
}
