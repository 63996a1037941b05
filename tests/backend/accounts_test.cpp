/*
 * Drives the backend service through test clients and checks how devices, accounts and pilots are
 * tied together and how sign-ins are limited. The fixture's tests run on the databases that
 * ON_EACH_DATABASE provides; a client is greeted first, then logs in by device key or pilot, and
 * only then links one to the other. Where an answer can't show the effect, a test reads or changes
 * the tables with SQL. The limits depend on a clock that Wait moves, on the address given to
 * Greeted or Player, and on earlier calls, so the order of calls within a test matters. Two tests
 * do without the fixture, to hold back a worker's result and to make two PostgreSQL connections
 * collide.
 */
#include <thread>

#include "backend/accounts.h"
#include "backend/schema.h"
#include "backend/service_fixture.h"
#include "harness/process.h"
#include "platform/base/clock.h"
#include "server/postgres_database.h"

using namespace protocol;

class ServiceAccounts : public DatabaseFixture {};
ON_EACH_DATABASE(ServiceAccounts)

TEST_P(ServiceAccounts, ADeviceGetsOneAccountAndItsKeyIsNotStored) {
    // The client makes up the key. DeviceLogin with the key alone only looks for an account; with
    // true it also creates one if there is none, which is why the first try fails and the next one
    // says isNew.
    const std::string key = backend::NewSecret();
    Client client = Greeted();
    EXPECT_EQ(client.ErrorOf(DeviceLogin{key}), ErrorCode::AccountNotFound);
    const Login first = client.Call(DeviceLogin{key, true}), second = Greeted().Call(DeviceLogin{key, true});
    EXPECT_TRUE(first.isNew);
    EXPECT_FALSE(second.isNew);
    EXPECT_EQ(first.profile.id, second.profile.id);
    EXPECT_EQ(first.profile.country, "VN");
    EXPECT_EQ(first.profile.statistics, std::vector(5, 0));

    // What the table holds must not work as a key: a login hashes what it is given, so the stored
    // hash would be hashed once more and match no row.
    const std::string stored = service->GetDatabase().Run("SELECT key_hash FROM devices").at(0).Text(0);
    EXPECT_EQ(Greeted().ErrorOf(DeviceLogin{stored}), ErrorCode::AccountNotFound);
    // Three digits are no country of two letters such as VN, so the service leaves the country
    // empty.
    EXPECT_EQ(client.Call(Hello{version, "419"}).country, "");
}

TEST_P(ServiceAccounts, APilotKeepsItsAccountAndBringsNewDevicesToIt) {
    // The Cyrillic name is written in three ways below, since names have to match regardless of
    // case beyond ASCII too, while the first spelling is the one that is kept.
    Client phone = PlayerWithPilot("Ёжик 7");
    phone.Call(SetUserData{{{"Data", "old save"}}});
    phone.Call(SetAvatar{AvatarName(12)});

    const std::string key = backend::NewSecret();
    Client tablet = Greeted();
    // The tablet first gets an account of its own and writes to support from it, so that there is
    // something to carry over when the device moves.
    tablet.Call(DeviceLogin{key, true});
    tablet.Call(SendSupport{"Where are my ships?"});
    // The password has to differ, because creating a pilot again with its own password can count
    // as signing in.
    EXPECT_EQ(tablet.ErrorOf(NewPilot("ёЖИК 7", "another password")), ErrorCode::NameTaken);
    const Pilot pilot = tablet.Call(PilotSignIn{"ёжик 7", TestService::password});
    EXPECT_EQ(pilot.account, phone.id);
    EXPECT_EQ(pilot.avatar, AvatarName(12));
    // Signing in as a pilot doesn't change the connection's account: the tablet still has its own,
    // and the pilot can't be linked to a second one. PilotLogin is what switches to the pilot's
    // account.
    EXPECT_EQ(tablet.ErrorOf(LinkPilot{}), ErrorCode::PilotHasAccount);
    EXPECT_EQ(tablet.Call(PilotLogin{}).profile.name, "Ёжик 7");
    // Moves the key from the tablet's first account to the phone's. That account had no pilot, so
    // nobody could get back into it, and its letter to support moves along.
    tablet.Call(LinkDevice{key});
    EXPECT_EQ(service->GetDatabase().Run("SELECT account FROM support").at(0).Text(0), phone.id) << "for the answer";

    Client nextDay = Greeted();
    EXPECT_EQ(nextDay.Call(DeviceLogin{key}).profile.id, phone.id);
    EXPECT_EQ(nextDay.Call(GetUserData{}).values["Data"], "old save");

    // An account keeps its pilot, too; a pilot without an account gets a new one.
    EXPECT_EQ(phone.ErrorOf(LinkPilot{}), ErrorCode::None);
    // The connection now acts for the pilot Second, but its account still belongs to the first
    // pilot, hence AccountHasPilot.
    phone.Call(NewPilot("Second"));
    EXPECT_EQ(phone.ErrorOf(LinkPilot{}), ErrorCode::AccountHasPilot);
    const Login other = phone.Call(PilotLogin{});
    EXPECT_TRUE(other.isNew);
    EXPECT_NE(other.profile.id, phone.id);
    EXPECT_EQ(other.profile.name, "Second");
}

TEST_P(ServiceAccounts, APilotsLetterToSupportStaysWhenTheDeviceTurnsToAnother) {
    const std::string key = backend::NewSecret();
    Client tablet = Greeted();
    const std::string first = tablet.Call(DeviceLogin{key, true}).profile.id;
    tablet.Call(NewPilot("Ann"));
    // This link makes the difference to the test above: Ann can still reach the first account, so
    // its letter must stay there when the key goes to Bob's.
    tablet.Call(LinkPilot{});
    tablet.Call(SendSupport{"Where are my ships?"});
    tablet.Call(NewPilot("Bob"));
    tablet.Call(PilotLogin{});
    tablet.Call(LinkDevice{key});
    EXPECT_EQ(service->GetDatabase().Run("SELECT account FROM support").at(0).Text(0), first);
}

TEST_P(ServiceAccounts, LinkingTooManyDevicesUnlinksTheOldest) {
    Restart({.devices = 2});
    Client client = Player();
    const std::string keys[] = {backend::NewSecret(), backend::NewSecret(), backend::NewSecret()};
    for (const std::string& key : keys) {
        // Gives the links different times; with equal ones it would be open which device is the
        // oldest.
        Clock::Advance(1);
        client.Call(LinkDevice{key});
    }
    // With room for two, the third link pushes out keys[0] and leaves the other two.
    EXPECT_EQ(Greeted().ErrorOf(DeviceLogin{keys[0]}), ErrorCode::AccountNotFound);
    EXPECT_EQ(Greeted().ErrorOf(DeviceLogin{keys[1]}), ErrorCode::None);
    EXPECT_EQ(Greeted().ErrorOf(DeviceLogin{keys[2]}), ErrorCode::None);
}

TEST_P(ServiceAccounts, LinkingUnknownDevicesCountsAsNewAccounts) {
    // A limit is written as the seconds until one more is allowed and the number allowed at once.
    // Player() takes the first of the two here and the first LinkDevice the second, so another
    // unknown key is refused.
    Restart({.newAccounts = {120, 2}});
    Client client = Player();
    const std::string key = backend::NewSecret();
    client.Call(LinkDevice{key});
    EXPECT_EQ(client.ErrorOf(LinkDevice{backend::NewSecret()}), ErrorCode::TooOften);
    // The key is known by now, so linking it again costs nothing even though the limit is used up.
    client.Call(LinkDevice{key});
}

TEST_P(ServiceAccounts, PasswordGuessesAreLimitedWithoutKeepingThePilotOut) {
    PlayerWithPilot("Ace");
    PlayerWithPilot("Bee");
    // The guess spells the name in lower case, so other spellings must not bring fresh tries.
    const PilotSignIn right{"Ace", TestService::password}, guess{"ace", "guess"};
    // Eight is more than the five wrong tries allowed below, which shows that right passwords
    // don't count as guesses.
    for (int count = 0; count < 8; ++count) EXPECT_EQ(Greeted("home").ErrorOf(right), ErrorCode::None);
    for (int count = 0; count < 5; ++count) EXPECT_EQ(Greeted("thief").ErrorOf(guess), ErrorCode::WrongPassword);
    // After five wrong tries even the right password is refused, but only for this pilot from this
    // address: Bee from here and Ace from elsewhere still sign in.
    EXPECT_EQ(Greeted("thief").ErrorOf(right), ErrorCode::TooOften);
    EXPECT_EQ(Greeted("thief").ErrorOf(PilotSignIn{"Bee", TestService::password}), ErrorCode::None);
    EXPECT_EQ(Greeted("new phone").ErrorOf(right), ErrorCode::None);

    // Returns how many sign-ins gave the expected code before another one came. Each try has its
    // own connection, closed afterwards so that open ones don't pile up, and the stop at 1000 ends
    // the loop if no limit applies.
    auto countUntilRefused = [&](ErrorCode expected, const std::string& address, auto signIn) {
        for (int count = 0;; ++count) {
            Client player = Greeted(address);
            const ErrorCode error = player.ErrorOf(signIn(count));
            player.pipe->isClosed = true;
            if (error != expected || count == 1000) return count;
        }
    };
    // No pilots have these names, yet the answer is WrongPassword, which doesn't tell whether a
    // name exists. As each name is tried once, only the address's limit of 100 can stop this.
    auto spray = [](int count) { return PilotSignIn{"Pilot " + std::to_string(count), "guess"}; };
    EXPECT_EQ(countUntilRefused(ErrorCode::WrongPassword, "sprayer", spray), 100);
    // All addresses together have 300 wrong guesses at one pilot, and the thief has used 5 of
    // them: 300 - 5 = 295.
    EXPECT_EQ(countUntilRefused(ErrorCode::WrongPassword, "", [&](int) { return guess; }), 295)
        << "from a crowd of addresses, five guesses after the thief's";
    const PilotSignIn other{"Bee", TestService::password};
    // Right passwords have a limit by address as well, 200 here, since checking them costs work
    // too.
    EXPECT_EQ(countUntilRefused(ErrorCode::None, "busy", [&](int) { return other; }), 200);
    Wait(60);
    EXPECT_EQ(Greeted("thief").ErrorOf(right), ErrorCode::None);
    EXPECT_TRUE(service->GetDatabase().Run("SELECT password_hash FROM pilots")[0].Text(0).starts_with("$argon2id$"));
}

TEST_P(ServiceAccounts, WhoCreatesTheirPilotAgainSignsInAndOthersGuessItsPasswordNoFaster) {
    Client first = Greeted("home"), second = Greeted("home");
    // Puts the call into the pipe by hand, as Call would also read the answer, and the answer has
    // to get lost here.
    first.pipe->incoming.push_back(CallText(NewPilot("Ace")));
    service->Update(0);
    first.pipe->isClosed = true;   // before the answer was read
    // The same name and password count as a repeated try, so the player gets the existing pilot,
    // in its first spelling, instead of NameTaken.
    EXPECT_EQ(second.Call(NewPilot("ace")).name, "Ace");
    second.Call(DeviceLogin{backend::NewSecret(), true});
    EXPECT_EQ(second.Call(LinkPilot{}).name, "Ace");

    // Once it has an account, others learn nothing by creating it.
    for (int count = 0; count < 250; ++count) {
        Client pupil = Greeted("school");
        EXPECT_EQ(pupil.ErrorOf(NewPilot("Ace")), ErrorCode::NameTaken) << "isn't told that this is the password";
        pupil.pipe->isClosed = true;
    }
    EXPECT_EQ(Greeted("school").ErrorOf(PilotSignIn{"Ace", TestService::password}), ErrorCode::None)
        << "has used up no sign-ins";

    Greeted("home").Call(NewPilot("Bee"));
    // Bee has no account yet, so creating it compares passwords. These five tries must therefore
    // count as guesses, and the sixth, with the right password, is refused.
    for (int count = 0; count < 5; ++count)
        EXPECT_EQ(Greeted("thief").ErrorOf(NewPilot("Bee", "a wrong guess")), ErrorCode::NameTaken);
    EXPECT_EQ(Greeted("thief").ErrorOf(PilotSignIn{"Bee", TestService::password}), ErrorCode::TooOften);
}

TEST_P(ServiceAccounts, APilotWithAnInvisibleNameStillSignsIn) {
    // Consists of characters that show nothing. It is written straight into the table, with the
    // key derived from it, in place of a name that was accepted before.
    const std::string name = "\u3164\u3164\u3164";
    PlayerWithPilot("Old");
    service->GetDatabase().Run("UPDATE pilots SET name = $1, name_key = $2", {name, PilotNameKey(name)});
    EXPECT_EQ(Greeted().Call(PilotSignIn{name, TestService::password}).name, name);
}

TEST_P(ServiceAccounts, NobodyTakesAComputerPilotsName) {
    Client early = PlayerWithPilot("Nova");
    Publish(R"({"league": {"largestStake": 40, "computerPilots": [
        {"id": "1", "name": "Nova", "avatar": "Menu/Avatars/avatar-01", "country": "US", "strength": 30},
        {"id": "2", "name": "Zoë Sky", "avatar": "Menu/Avatars/avatar-02", "country": "US", "strength": 35}]}})");
    // Nova also belongs to a player, so only the spellings of Zoë Sky prove that published names
    // are reserved, again regardless of case.
    for (const char* name : {"Nova", "Zoë Sky", "zoË sky"})
        EXPECT_EQ(Greeted().ErrorOf(NewPilot(name, "another password")), ErrorCode::NameTaken) << name;
    EXPECT_EQ(Greeted().ErrorOf(NewPilot("Linh")), ErrorCode::None) << "is no longer published";
    // The player had the name before it was published and has to keep access to it.
    EXPECT_EQ(Greeted().Call(PilotSignIn{"nova", TestService::password}).account, early.id);
}

TEST_P(ServiceAccounts, SignInsAreRefusedWhenTooManyOfAnAddressWaitAndDroppedWhenTheirPlayersLeave) {
    Restart({.signInsAtOnce = 2});
    Client clients[] = {Greeted("crowd"), Greeted("crowd"), Greeted("crowd"), Greeted()};
    // The names run from Pilot 101 to Pilot 104. Nothing is handled before Update, so the three
    // calls from the crowd wait at the same time.
    for (int number = 100; Client & client : clients)
        client.pipe->incoming.push_back(CallText(NewPilot("Pilot " + std::to_string(++number))));
    // The first client leaves with its call still in the pipe. It takes one of the two places all
    // the same, so the third is refused; the fourth comes from another address.
    clients[0].pipe->isClosed = true;
    service->Update(0);
    EXPECT_EQ(Client::CodeOf(clients[1].Collect()), ErrorCode::None);
    EXPECT_EQ(Client::CodeOf(clients[2].Collect()), ErrorCode::TooOften);
    EXPECT_EQ(Client::CodeOf(clients[3].Collect()), ErrorCode::None);
    // Another password is needed here: with the same one an existing pilot would be returned, and
    // a name in use would look free.
    auto tryToTake = [&](const char* name) { return clients[2].ErrorOf(NewPilot(name, "another password")); };
    EXPECT_EQ(tryToTake("Pilot 101"), ErrorCode::None) << "was registered for a player who had left";
    EXPECT_EQ(tryToTake("Pilot 102"), ErrorCode::NameTaken);
}

// Or after a rush the next tries would wait for passwords that nobody needs any more, and be given up as well.
TEST(ServiceSignIns, AreDroppedOnceTheGameHasGivenUp) {
    // Keeps the work instead of running it, so that the test decides how much time passes before a
    // worker gets to it.
    struct BusyHost : backend::Host {
        double Now() const override { return now; }
        int64_t UtcTime() const override { return 0; }
        void RunOnWorker(Worker, const std::string&, Work newWork, Done newDone) override {
            work = std::move(newWork);
            done = std::move(newDone);
        }
        double now = 0;
        Work work;
        Done done;
    } host;
    struct : backend::Link {
        void Send(std::string_view message, Cause) override { latest = Json::Parse(message); }
        void Disconnect(const char*) override {}
        void Resume() override {}
        Json latest;
    } link;
    const auto database = OpenTestDatabase(DatabaseKind::SQLite);
    backend::Migrate(*database);
    backend::Publish(*database, TestPublication());
    backend::Service service(host, *database, {.limits = WithCheapPasswords({})});
    const auto session = service.Open(link, "home");
    service.Receive(*session, CallText(Hello{version}));
    // The case of 11 seconds has to come first, as it expects an empty table, and the case of 9
    // seconds leaves a pilot behind. The bool serves as the number of rows, 0 or 1.
    for (const auto& [wait, isAnswered] : {std::pair{11, false}, {9, true}}) {
        service.Receive(*session, CallText(PilotSignIn{"Ace", TestService::password, true, AvatarName(1)}));
        host.now += wait;
        // Does the worker's part and then hands over the outcome. After 11 seconds no pilot may
        // have been created, or the player would find the name taken without having had an answer.
        host.done(backend::Try(host.work, *database));
        EXPECT_EQ(link.latest.Has("result"), isAnswered) << wait << " s";
        EXPECT_EQ(database->Run("SELECT id FROM pilots").size(), isAnswered);
    }
}

TEST_P(ServiceAccounts, AnAddressCreatesThirtyAccountsAndPilotsAnHour) {
    PlayerWithPilot("Max");
    // Tries that end with NameTaken don't use up pilots, so all thirty are still left for the loop
    // below.
    for (int count = 0; count < 10; ++count)
        EXPECT_EQ(Greeted("farm").ErrorOf(NewPilot("Max", "another password")), ErrorCode::NameTaken) << "and no less";
    // Creates thirty accounts and thirty pilots, which only works if the two are counted apart.
    for (int count = 0; count < 30; ++count) {
        Client client = Greeted("farm");
        client.Call(DeviceLogin{backend::NewSecret(), true});
        client.Call(NewPilot("Pilot " + std::to_string(count)));
    }
    const std::string key = backend::NewSecret();
    EXPECT_EQ(Greeted("farm").ErrorOf(NewPilot("One more")), ErrorCode::TooOften);
    // With the limit used up, calls that create nothing still get their usual answers: a taken
    // name, a repeated creation and an unknown device.
    EXPECT_EQ(Greeted("farm").ErrorOf(NewPilot("Pilot 7", "another password")), ErrorCode::NameTaken);
    EXPECT_EQ(Greeted("farm").ErrorOf(NewPilot("Pilot 7")), ErrorCode::None) << "exists";
    EXPECT_EQ(Greeted("farm").ErrorOf(DeviceLogin{key, true}), ErrorCode::TooOften);
    EXPECT_EQ(Greeted("farm").ErrorOf(DeviceLogin{key}), ErrorCode::AccountNotFound);
    // Thirty an hour are one in 3600 / 30 = 120 seconds.
    Wait(120);
    EXPECT_EQ(Greeted("farm").ErrorOf(DeviceLogin{key, true}), ErrorCode::None);
}

// The account own may have one device, so linking the key takes it from other and unlinks old.
// Another transaction holds the row of old and then wants the key's row. If LinkDevice held that
// row while it waits, each side would wait for the other, and PostgreSQL would end one of them
// with a deadlock error.
TEST(AccountsOnPostgreSQL, LinkingADeviceHoldsUpNobodyWhileItWaits) {
    if (!HasPostgreSQL()) GTEST_SKIP() << "needs tools/with_postgresql.sh";
    const std::string address = NewPostgresAddress();
    // Two connections, since a transaction can only be held up by another session. Once the thread
    // runs, it alone uses database, and the test goes on with other.
    const auto database = server::OpenPostgres(address), other = server::OpenPostgres(address);
    Migrate(*database);
    database->Run("INSERT INTO accounts (id) VALUES ('own'), ('other')");
    const std::string key = backend::NewSecret();
    database->Run("INSERT INTO devices VALUES ('old', 'own', 0), ($1, 'other', 0)", {backend::Hash(key)});

    // Declared outside the transaction because its destructor joins: inside, it would wait for a
    // thread that itself waits for the commit.
    std::jthread linking;
    EXPECT_NO_THROW(other->Transaction([&] {
        other->Run("UPDATE devices SET linked = 1 WHERE key_hash = 'old'");
        linking = std::jthread([&] {
            backend::SharedState shared({.devices = 1});
            backend::Caller caller{.account = "own"};
            backend::Request request{*database, shared, caller, 0, 0};
            EXPECT_NO_THROW(backend::LinkDevice(request, {key}));
        });
        // Goes on only when a session of this database really waits for a lock; otherwise the next
        // update might run before LinkDevice has begun and prove nothing.
        EXPECT_TRUE(WaitUntil([&] {
            return !other
                        ->Run(R"(SELECT 1 FROM pg_stat_activity
                                 WHERE datname = current_database() AND wait_event_type = 'Lock')")
                        .empty();
        }));
        other->Run("UPDATE devices SET linked = 2 WHERE key_hash = $1", {backend::Hash(key)});
    }));
}
