#include <set>

#include "backend/calls.h"
#include "backend/service_fixture.h"
#include "platform/base/clock.h"
#include "platform/base/random.h"

using namespace protocol;

class ServiceTest : public DatabaseFixture {};
ON_EACH_DATABASE(ServiceTest)

TEST_P(ServiceTest, EveryCallNeedsItsRight) {
    // Whatever isn't listed needs a login.
    const std::set<std::string> forStrangers = {"hello"};
    const std::set<std::string> afterHello = {"hello", "deviceLogin", "pilotSignIn", "getRemoteSettings"};
    const std::set<std::string> needPilot = {"linkPilot", "pilotLogin"};

    for (const backend::CallDefinition& call : backend::AllCalls()) {
        SCOPED_TRACE(call.name);
        auto isRefused = [&](Client client) {
            const Json response = client.SendText(R"({"id": 1, "call": ")" + std::string(call.name) + "\"}");
            return response["message"].AsString().starts_with("this call needs") &&
                   Client::CodeOf(response) == ErrorCode::NotAllowed;
        };
        Client pilot = Greeted();
        pilot.Call(NewPilot(std::string(call.name).substr(0, 16)));
        EXPECT_EQ(isRefused(Stranger()), !forStrangers.contains(call.name));
        EXPECT_EQ(isRefused(Greeted()), !afterHello.contains(call.name));
        EXPECT_EQ(isRefused(pilot), !afterHello.contains(call.name) && call.name != std::string("pilotLogin"));
        EXPECT_EQ(isRefused(Player()), needPilot.contains(call.name));
    }
}

TEST_P(ServiceTest, EveryCallTooLargeOrTooOftenCostsTheConnection) {
    Client bystander = Player();
    for (const backend::CallDefinition& call : backend::AllCalls()) {
        SCOPED_TRACE(call.name);
        const std::string message = R"({"id": 1, "call": ")" + std::string(call.name) + "\"}";
        const bool isBulk = std::set<std::string>{"setUserData", "sendSupport", "sendEvents"}.contains(call.name);
        const size_t limit = isBulk ? 256 << 10 : 4 << 10;

        Client large = Player();
        EXPECT_FALSE(large.SendText(message + std::string(limit - message.size(), ' ')).IsNull());
        EXPECT_TRUE(large.SendText(message + std::string(limit - message.size() + 1, ' ')).IsNull());
        EXPECT_EQ(large.pipe->failure, "message too large");

        Client hasty = Player();
        for (int count = 0; count < 250 && !hasty.pipe->failure; ++count) hasty.SendText(message);
        EXPECT_EQ(hasty.pipe->failure, "too many calls");
    }
    EXPECT_EQ(bystander.Call(GetProfile{}).id, bystander.id);

    Client guest = Greeted();
    guest.ErrorOf(SendSupport{std::string(5000, 'x')});
    EXPECT_EQ(guest.pipe->failure, "message too large") << "bulk needs a login";
}

TEST_P(ServiceTest, TwentyCallsASecondLastForEver) {
    Client client = Player();
    for (int call = 0; call < 600; ++call) {
        Wait(0.05);
        ASSERT_EQ(client.ErrorOf(Unsubscribe{chatChannels[0]}), ErrorCode::None);
    }
}

TEST_P(ServiceTest, ArgumentsBeyondTheirLimitsAreRefused) {
    using enum ErrorCode;
    auto score = [&](int points, const std::string& id) {
        return CallText(RunFunction{"AddScorePvP", WriteRecord(ScoreChange{points, id})});
    };
    SetUserData manyKeys;
    for (int key = 0; key < 17; ++key) manyKeys.values[std::to_string(key)] = "x";
    const std::string avatar = AvatarName(1), world = chatChannels[0], computer = "483A50DD234AFE";

    const std::pair<std::string, ErrorCode> cases[] = {
        {CallText(Hello{oldestVersion - 1}), WrongVersion},
        {CallText(Hello{version + 1}), None},
        {CallText(DeviceLogin{"58390", true}), BadRequest},
        {CallText(LinkDevice{std::string(64, 'g')}), BadRequest},
        {CallText(PilotSignIn{"Al", "long enough", true, avatar}), BadRequest},
        {CallText(PilotSignIn{"Seventeen letters", "long enough", true, avatar}), BadRequest},
        {CallText(PilotSignIn{"<b>Ace</b>", "long enough", true, avatar}), BadRequest},
        {CallText(PilotSignIn{"Ace ", "long enough", true, avatar}), BadRequest},
        {CallText(PilotSignIn{"Ace\u202E", "long enough", true, avatar}), BadRequest},
        {CallText(PilotSignIn{"\u3164\u3164\u3164", "long enough", true, avatar}), BadRequest},
        {CallText(PilotSignIn{"Ace", "1234567", true, avatar}), BadRequest},
        {CallText(PilotSignIn{"Ace", std::string(129, 'x'), true, avatar}), BadRequest},
        {CallText(PilotSignIn{"Ace", "long enough", true, "https://example.com/me.png"}), BadRequest},
        {CallText(SetAvatar{"Menu/Avatars/avatar-13"}), BadRequest},
        {CallText(SetAvatar{avatar}), NotAllowed},
        {CallText(manyKeys), TooLarge},
        {CallText(SetUserData{{{std::string(65, 'k'), "x"}}}), BadRequest},
        {CallText(SendSupport{}), BadRequest},
        {CallText(SendEvents{}), BadRequest},
        {CallText(SendSupport{std::string(8 << 10, 'x')}), None},
        {CallText(SendSupport{std::string((8 << 10) + 1, 'x')}), TooLarge},
        {CallText(SendEvents{std::string(96 << 10, 'x')}), None},
        {CallText(SendEvents{std::string((96 << 10) + 1, 'x')}), TooLarge},
        {CallText(SetStatistic{"PvPLeague", 10}), NotAllowed},
        {CallText(SetStatistic{"Default'; DROP TABLE accounts; --", 1}), BadRequest},
        {CallText(SetStatistic{"Default", -1}), BadRequest},
        {CallText(SetStatistic{"Endless", 1'000'001}), BadRequest},
        {CallText(SetStatistic{"Default", 129}), BadRequest},
        {CallText(SetStatistic{"Hard", 129}), BadRequest},
        {CallText(SetStatistic{"Stars", 384}), None},
        {CallText(SetStatistic{"Stars", 385}), BadRequest},
        {CallText(BoardPage{"Default", -1, 10}), BadRequest},
        {CallText(BoardPage{"Default", 10'001, 10}), BadRequest},
        {CallText(BoardPage{"Default", 0, 101}), BadRequest},
        {CallText(BoardAround{"Default", 0}), BadRequest},
        {CallText(BoardAround{"Nonsense", 10}), BadRequest},
        {CallText(RunFunction{"GrantGold"}), BadRequest},
        {CallText(RunFunction{"AddScorePvP", 5}), BadRequest},
        {score(41, computer), TooLarge},
        {score(INT_MIN, computer), TooLarge},
        {score(-5, Player().id), NotAllowed},
        {CallText(Subscribe{"Secret"}), BadRequest},
        {CallText(SendChat{"Secret", "hi"}), BadRequest},
        {CallText(SendChat{world, ""}), BadRequest},
        {CallText(SendChat{world, std::string(1025, 'x')}), TooLarge},
        {CallText(SendChat{world, "bell\a"}), BadRequest},
        {R"({"id": 1, "call": "addedLater"})", BadRequest},
        {R"({"id": 1, "call": "boardAround", "board": "Default", "count": "ten"})", BadRequest},
        {R"({"id": 1, "call": "setStatistic", "name": "Default", "value": 4294967297})", BadRequest},
    };
    const int errors = ErrorCount();
    for (const auto& [message, code] : cases) EXPECT_EQ(Client::CodeOf(Player().SendText(message)), code) << message;
    EXPECT_EQ(ErrorCount(), errors) << "a client must not fill the log";
}

TEST_P(ServiceTest, MalformedMessagesCostTheConnection) {
    std::string manyValues = R"({"id": 1, "call": "deleteMail", "ids": ["a")";
    for (int value = 0; value < 500; ++value) manyValues += R"(,"a")";
    const std::string messages[] = {
        "",
        "[]",
        "null",
        R"({"id": 1})",
        R"({"id": "1", "call": "getProfile"})",
        R"({"id": 1, "call": "getProfile")",
        R"({"id": 1, "call": "getProfile"} // comment)",
        R"({"id": 1, "call": "sendSupport", "text": "a\u0000b"})",
        std::string(R"({"id": 1, "call": "getProfile"})") + '\0',
        "{\"id\": 1, \"call\": \"sendSupport\", \"text\": \"\xFF\"}",
        manyValues + "]}",
        std::string(400, '['),
    };
    for (const std::string& message : messages) {
        Client client = Player();
        EXPECT_TRUE(client.SendText(message).IsNull()) << message;
        EXPECT_EQ(client.pipe->failure, "malformed message") << message;
    }
}

TEST_P(ServiceTest, DamagedCopiesOfRealMessagesHarmNothing) {
    Client victim = PlayerWithPilot("Victim");
    victim.Call(SetUserData{{{"Data", "precious"}}});
    victim.Call(SetStatistic{"Default", 7});
    const std::string originals[] = {
        CallText(Hello{version, "de"}),
        CallText(DeviceLogin{backend::NewSecret(), true}),
        CallText(PilotSignIn{"Victim", "a wrong guess"}),
        CallText(SetUserData{{{"Data", "mine"}}}),
        CallText(GetUserData{"Data"}),
        CallText(DeleteMail{{"1", "2"}}),
        CallText(SetStatistic{"Default", 12}),
        CallText(BoardPage{"PvPLeague", 10, 20}),
        CallText(BoardAround{"Default", 50}),
        CallText(RunFunction{"AddScorePvP", WriteRecord(ScoreChange{-40, victim.id})}),
        CallText(SendChat{chatChannels[0], "hello"}),
    };
    const std::string fragments[] = {"",   "null", "-1", "1e400", "99999999999", "\"",
                                     "[]", "{}",   "'",  "\\",    "\xC3",        ","};

    const int errors = ErrorCount();
    Random random(26);
    Client attacker = Player();
    for (int round = 0; round < 1500; ++round) {
        std::string message = originals[random.Int(0, std::size(originals))];
        const size_t at = random.Int(0, static_cast<int>(message.size()));
        message.replace(at, random.Int(0, 4), fragments[random.Int(0, std::size(fragments))]);
        Wait(1);
        const ErrorCode code = Client::CodeOf(attacker.SendText(message));
        ASSERT_NE(code, ErrorCode::ServiceFailure) << message;
        if (attacker.pipe->failure) attacker = Player();
    }
    EXPECT_EQ(ErrorCount(), errors);
    EXPECT_EQ(victim.Call(GetUserData{}).values.at("Data"), "precious");
    EXPECT_EQ(victim.Call(GetProfile{}).statistics, (std::vector{7, 0, 0, 0, 0}));
}

TEST_P(ServiceTest, CallsRunInOrderEvenAfterTheClientHasGone) {
    const std::string key = backend::NewSecret();
    Client client = Stranger();
    client.pipe->incoming = {CallText(Hello{version}), CallText(DeviceLogin{key, true}),
                             CallText(SetUserData{{{"Data", std::string(9000, 'a')}}}),
                             CallText(Subscribe{chatChannels[0]}), CallText(SetUserData{{{"Data", "last"}}})};
    client.pipe->isClosed = true;
    Wait(0);

    Client later = Greeted();
    later.Call(DeviceLogin{key});
    EXPECT_EQ(later.Call(GetUserData{"Data"}).values["Data"], "last");
    later.Call(SendChat{chatChannels[0], "the closed session must not be a listener"});
    Wait(1);
    Wait(1);
}

TEST_P(ServiceTest, ConnectionsAreLimitedByAddressAndMustLogIn) {
    Client player = Player();
    std::vector<Client> crowd;
    for (int count = 0; count < 100; ++count) crowd.push_back(Greeted("crowd"));
    std::vector<Client> refused;
    for (int count = 0; count < 10; ++count) {
        refused.push_back(Stranger("crowd"));
        EXPECT_EQ(refused.back().ErrorOf(Hello{version}), ErrorCode::TooOften);
        EXPECT_EQ(refused.back().ErrorOf(DeviceLogin{backend::NewSecret()}), ErrorCode::NotAllowed);
    }
    EXPECT_EQ(Stranger("crowd").pipe->failure, "too many connections");
    EXPECT_FALSE(Stranger("elsewhere").pipe->failure);

    Wait(29);
    EXPECT_FALSE(crowd.back().pipe->failure);
    Wait(2);
    EXPECT_EQ(crowd.back().pipe->failure, "no login");
    EXPECT_FALSE(player.pipe->failure);
    Wait(0);
    EXPECT_FALSE(Stranger("crowd").pipe->failure);

    Restart({.connections = std::numeric_limits<int>::max()});
    EXPECT_EQ(Stranger("crowd").ErrorOf(Hello{version}), ErrorCode::None);
}

TEST_P(ServiceTest, HelloTellsARestartFromABrokenLine) {
    auto startTime = [this] { return Stranger().Call(Hello{version}).startTime; };
    const int64_t start = startTime();
    EXPECT_EQ(start, Clock::UtcSeconds());
    Clock::Advance(60);
    EXPECT_EQ(startTime(), start);
    Restart();
    EXPECT_EQ(startTime(), start + 60);
}

TEST_P(ServiceTest, ADatabaseFailureIsLoggedOnceButNotRevealed) {
    Client client = Player();
    service->GetDatabase().Run("DROP TABLE support");
    const int before = ErrorCount();
    const Json response = client.SendText(CallText(SendSupport{"my secret"}));
    Wait(59);
    client.SendText(CallText(SendSupport{"my secret"}));
    EXPECT_EQ(ErrorCount(), before + 1) << "it is the same outage";
    EXPECT_EQ(Client::CodeOf(response), ErrorCode::ServiceFailure);
    EXPECT_EQ(response["message"].AsString(), "the service has failed");
    EXPECT_TRUE(LastError().starts_with("sendSupport failed"));
    EXPECT_EQ(LastError().find("my secret"), std::string::npos);
    client.Call(SetUserData{{{"Data", "the transaction has ended"}}});
    Wait(61);
    client.SendText(CallText(SendSupport{"my secret"}));
    EXPECT_EQ(ErrorCount(), before + 2);
}
