#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>

#include <csignal>
#include <cstring>
#include <list>
#include <set>
#include <thread>

#include "backend/secrets.h"
#include "game/services/online/connection.h"
#include "game/services/online/server_endpoint.h"
#include "harness/raw_socket.h"
#include "harness/world.h"
#include "platform/io/files.h"
#include "platform/io/resources.h"
#include "server/postgres_database.h"
#include "server/server_process.h"

using namespace protocol;

namespace {

Connection::Options Device(const backend::ServerAddress& server) {
    return {.endpoint = std::make_shared<ServerEndpoint>(server.Text()), .deviceSecret = "secret"};
}

template <class Result>
Response<Result> Await(const PendingCall<Result>& call) {
    if (!PlayUntil([&] { return !call.IsRunning(); })) throw std::runtime_error("a call was never answered");
    return *call.operator->();
}

bool Contains(const std::string& text, std::string_view part) { return text.find(part) != std::string::npos; }

// On a busy machine, sign-ins can wait for longer than a game would.
bool IsTooOften(const Json& response) { return response["error"].AsInt() == static_cast<int>(ErrorCode::TooOften); }

// Copies a certificate, for `host` and 13 days and signed with another key, as an authority would.
void WriteSignedByAnother(const std::string& from, const std::string& keyFile, const char* host,
                          const std::string& to) {
    auto open = [](const std::string& file, const char* mode) {
        return std::shared_ptr<BIO>(BIO_new_file(file.c_str(), mode), BIO_free);
    };
    const std::shared_ptr<X509> certificate(PEM_read_bio_X509(open(from, "r").get(), {}, {}, {}), X509_free);
    const std::shared_ptr<EVP_PKEY> key(PEM_read_bio_PrivateKey(open(keyFile, "r").get(), {}, {}, {}), EVP_PKEY_free);
    X509_NAME_add_entry_by_txt(X509_get_subject_name(certificate.get()), "CN", MBSTRING_ASC,
                               reinterpret_cast<const unsigned char*>(host), -1, -1, 0);
    X509_time_adj_ex(X509_getm_notAfter(certificate.get()), 13, 0, nullptr);
    X509_sign(certificate.get(), key.get(), EVP_sha256());
    PEM_write_bio_X509(open(to, "w").get(), certificate.get());
}

}   // namespace

class ServerOnDatabase : public testing::TestWithParam<DatabaseKind> {
protected:
    Deployment deployment{GetParam()};
};
ON_EACH_DATABASE(ServerOnDatabase)

TEST_P(ServerOnDatabase, KilledInMidTrafficItLosesNoConfirmedBackupAndItsPlayersReturn) {
    World world;
    std::optional<ServerProcess> server(std::in_place, deployment);
    const backend::ServerAddress address = server->address;
    Connection game(Device(address));
    std::vector<Connection::State> states;
    game.OnStateChange([&](Connection::State state) { states.push_back(state); });
    game.Open();
    const std::string account = Await(game.LogInDevice(true)).result.profile.id;
    ASSERT_NE(account, "") << game.LastFailure();
    const std::string large(50'000, 'x');
    EXPECT_FALSE(Await(game.Call(SetUserData{{{"Large", large}}})).error);

    // Some backups are always in flight.
    int sent = 0, confirmed = 0;
    auto backUp = [&] {
        const int number = ++sent;
        game.Call(SetUserData{{{"Data", std::to_string(number)}}}, [&, number](const auto& response) {
            if (!response.error) confirmed = number;
        });
    };
    ASSERT_TRUE(PlayUntil([&] {
        while (sent < confirmed + 5) backUp();
        return confirmed >= 15;
    }));
    server.reset();   // SIGKILL
    ASSERT_TRUE(PlayUntil([&] { return states.back() == Connection::State::Offline; }));

    server.emplace(deployment, std::vector<std::string>{"--port", std::to_string(address.port)});
    EXPECT_EQ(server->address.Text(), address.Text());
    ASSERT_TRUE(PlayUntil([&] { return game.IsConnected(); }));
    EXPECT_EQ(game.AccountId(), account);
    Values stored = Await(game.Call(GetUserData{})).result;
    EXPECT_GE(std::atoi(stored.values["Data"].c_str()), confirmed);
    EXPECT_EQ(stored.values["Large"], large);

    // What is sent just before the game quits arrives too.
    game.Post(SetUserData{{{"Data", "last"}}});
    game.Close();
    game.Open();
    EXPECT_TRUE(WaitUntil([&] { return Await(game.Call(GetUserData{"Data"})).result.values["Data"] == "last"; }, 5));
    server->Stop();
}

TEST_P(ServerOnDatabase, TwoServersAgreeUnderSimultaneousCalls) {
    constexpr int playerCount = 12, rounds = 10;
    ServerProcess first(deployment), second(deployment);
    std::list<RawSocket> players;
    for (int index = 0; index < playerCount; ++index)
        players.emplace_back(index % 2 ? first.address : second.address).Call(Hello{version});
    // Each sends its call before any waits for its response.
    auto atOnce = [&](const std::function<std::string(int player)>& call) {
        for (int index = 0; RawSocket & player : players) player.Send(call(index++));
        std::vector<Json> responses;
        for (RawSocket& player : players) responses.push_back(player.Response());
        return responses;
    };
    auto successes = [](const std::vector<Json>& responses) {
        return std::ranges::count_if(responses, [](const Json& response) { return response.Has("result"); });
    };

    const std::string sharedKey = backend::NewSecret();
    std::set<std::string> accounts;
    for (const Json& login : atOnce([&](int) { return CallText(DeviceLogin{sharedKey, true}); }))
        accounts.insert(login["result"]["profile"]["id"].AsString());
    EXPECT_EQ(accounts.size(), 1u);
    EXPECT_FALSE(accounts.contains(""));

    EXPECT_EQ(successes(atOnce([](int) { return CallText(DeviceLogin{backend::NewSecret(), true}); })), playerCount);
    for (int round = 0; round < rounds; ++round)   // neighbours swap values
        EXPECT_EQ(successes(atOnce([&](int player) {
                      return CallText(SetStatistic{"Stars", (player + round) % 2});
                  })),
                  playerCount);
    std::set<int64_t> positions;
    for (const Json& board : atOnce([](int) { return CallText(BoardAround{"Stars", 1}); }))
        positions.insert(board["result"]["entries"][0]["position"].AsInt(-1));
    EXPECT_EQ(std::ssize(positions), playerCount);
    EXPECT_EQ(*positions.rbegin(), playerCount - 1);
    for (const Json& board : atOnce([](int) { return CallText(BoardAround{"PvPLeague", 1}); }))
        EXPECT_EQ(board["result"]["entries"][0]["position"].AsInt(), 20) << "each computer pilot counts once";

    std::set<std::string> pilots;
    for (const Json& signIn : atOnce([](int) {
             return CallText(PilotSignIn{"Ace", "correct horse", true, AvatarName(1)});
         }))
        if (!IsTooOften(signIn)) pilots.insert(signIn["result"]["id"].AsString());
    EXPECT_EQ(pilots.size(), 1u) << "it is created once, and the others sign in";

    RawSocket listener(first.address);
    listener.LogIn();
    listener.Call(Subscribe{chatChannels[0]});
    EXPECT_EQ(successes(atOnce([](int) { return CallText(SendChat{chatChannels[0], "hi"}); })), playerCount);
    for (int expected = 1; expected <= playerCount;) {
        const Json batch = Json::Parse(listener.Receive().value());
        for (const Json& message : batch["messages"].Items()) ASSERT_EQ(message["number"].AsInt(), expected++);
    }
    first.Stop();
    second.Stop();
}

TEST_P(ServerOnDatabase, TheOperatorPublishesAndReadsSupportWhileItRuns) {
    ServerProcess server(deployment);
    RawSocket player(server.address);
    const std::string account = player.LogIn();
    player.Call(SendSupport{"My ship is gone\n\x1B[2Jand my gold"});
    const std::string line(76, 'x'), forged = "2026-01-01 10:00 UTC  1000000000000001  Admin";
    player.Call(SendSupport{line + forged});
    Process support("server", deployment.Arguments({"support"}));
    EXPECT_EQ(support.ExitCode(), 0);
    EXPECT_TRUE(Contains(support.Output(), account + "  \n    My ship is gone\n    \uFFFD[2Jand my gold"))
        << support.Output();
    EXPECT_TRUE(Contains(support.Output(), "\n    " + line + "\n    " + forged)) << "a terminal breaks lines too";

    const std::string file = deployment.folder + "/new.json";
    auto publish = [&](const char* version, int days, const Json& bonusLimit = 10) {
        Json document = Json::Load(FindResource("Service/published.json"));
        document.Set("remoteSettings", Json::MakeObject()).Set("dynamicbonusmax", bonusLimit);
        document.Set("titleData", Json::MakeObject()).Set("AndroidVersion", version);
        document.Set("mail", Json::Parse(R"([{"id": "answer", "text": "Hi", "to": "Ace"}])"));
        Json& season = document.Set("season", document["season"]);
        season.Set("number", days);
        season.Set("days", days);
        WriteFile(file, document.Write());
        Process process("server", deployment.Arguments({"publish", file}));
        return std::to_string(process.ExitCode()) + ": " + process.Output();
    };
    const std::string published = publish("77", 7);
    EXPECT_TRUE(published.starts_with("0: Published " + file + " to ")) << published;
    EXPECT_TRUE(published.ends_with("\nWarning: " + file + ": mail.answer: nobody has the account Ace\n")) << published;
    EXPECT_EQ(publish("88", 0), "1: Error: " + file + ": season.number: should be from 1 to 10000\n" +
                                    "Error: " + file + ": season.days: should be from 1 to 10000\n");
    for (const Json& value : {Json(11), Json("ten"), Json(true)})
        EXPECT_EQ(publish("88", 7, value),
                  "1: Error: " + file + ": remoteSettings.dynamicbonusmax: should be from 1 to 10\n");
    EXPECT_EQ(player.Call(GetTitleData{})["result"]["values"]["AndroidVersion"].AsString(), "77");
    server.Stop();
}

TEST_P(ServerOnDatabase, MigratesOnlyADatabaseThatNobodyElseUses) {
    ServerProcess(deployment).Stop();
    auto connect = [this] {
        return deployment.database.empty()
                   ? OpenSqlite(deployment.folder + "/service.sqlite", backend::Durability::Relaxed)
                   : server::OpenPostgres(deployment.database);
    };
    std::unique_ptr<backend::Database> olderServer = connect();
    UndoMigrations(*olderServer);
    Process refused("server", deployment.Arguments({"--listen", "127.0.0.1", "--port", "0"}));
    EXPECT_EQ(refused.ExitCode(), 1);
    EXPECT_TRUE(Contains(refused.Output(), "stop all servers first")) << refused.Output();
    olderServer.reset();
    ServerProcess(deployment).Stop();
}

TEST(Server, OutlivesItsDatabaseConnection) {
    if (!HasPostgreSQL()) GTEST_SKIP() << "needs tools/with_postgresql.sh";
    Deployment deployment(DatabaseKind::PostgreSQL);
    ServerProcess server(deployment);
    RawSocket player(server.address);
    const std::string account = player.LogIn();
    server::OpenPostgres(deployment.database)->Run(R"(SELECT pg_terminate_backend(pid, 30000) FROM pg_stat_activity
            WHERE datname = current_database() AND pid <> pg_backend_pid())");
    // Each worker has lost its connection, and a call may come to any of them.
    for (int count = 0; count < 20; ++count) {
        EXPECT_EQ(player.Call(GetProfile{})["result"]["id"].AsString(), account);
        EXPECT_TRUE(player.Call(SetUserData{{{"Data", std::to_string(count)}}}).Has("result"));
    }
    EXPECT_TRUE(player.Call(PilotSignIn{"Ace", "correct horse", true, AvatarName(1)}).Has("result"));
    server.Stop();
}

TEST(Server, IsRefusedWithoutTheRightFingerprint) {
    World world;
    Deployment deployment;
    ServerProcess server(deployment);
    const std::pair<std::string, const char*> cases[] = {{backend::NewSecret(), "fingerprint"}, {"", "cannot connect"}};
    for (const auto& [fingerprint, failure] : cases) {
        Connection game(Device({server.address.host, server.address.port, fingerprint}));
        game.Open();
        EXPECT_EQ(Await(game.LogInDevice(true)).error.value_or(Error{}).code, ErrorCode::Offline);
        EXPECT_TRUE(Contains(game.LastFailure(), failure)) << game.LastFailure();
    }
    server.Stop();
}

TEST(Server, AbuseCostsOnlyItsSenderTheConnection) {
    Deployment deployment;
    ServerProcess server(deployment);
    RawSocket bystander(server.address);
    const std::string key = backend::NewSecret(), account = bystander.LogIn(key);

    auto repeat = [](const std::string& bytes, int count) {
        std::string repeated;
        while (count-- > 0) repeated += bytes;
        return repeated;
    };
    const std::string piece(100'000, ' ');
    const std::pair<std::string, const char*> cases[] = {
        {RawSocket::Frame(std::string(1 << 20, ' ')).substr(0, 5000), "message too large"},
        {RawSocket::Frame(piece, RawSocket::Text, false) +
             repeat(RawSocket::Frame(piece, RawSocket::Continuation, false), 2),
         "message too large"},
        {RawSocket::Frame("{"), "malformed message"},
        {RawSocket::Frame(CallText(GetProfile{}), RawSocket::Binary), "binary message"},
        {repeat(RawSocket::Frame(CallText(Hello{version})), 1000), "too many calls"},
        {RawSocket::Frame("}", RawSocket::Continuation), "malformed frame"},
        {std::string(50, '\xFF'), "malformed frame"},
    };
    for (const auto& [bytes, reason] : cases) {
        const size_t logged = server.Output().size();
        RawSocket abuser(server.address);
        abuser.LogIn(key);
        abuser.SendBytes(bytes);
        EXPECT_TRUE(WaitUntil([&] { return !reason || Contains(server.Output().substr(logged), reason); }, 30))
            << reason;
        while (abuser.Receive(30)) {
        }
        EXPECT_TRUE(WaitUntil([&] { return abuser.IsClosed(); }, 30)) << (reason ? reason : "garbage");
        EXPECT_EQ(bystander.Call(GetProfile{})["result"]["id"].AsString(), account);
    }

    for (const char* request : {"GET / HTTP/1.1\r\nHost: test\r\n\r\n", "CONNECT test:1 HTTP/1.1\r\n\r\n",
                                "GET / HTTP/1.1\r\nHost: test\r\nConnection: Upgrade\r\nUpgrade: h2c\r\n"
                                "HTTP2-Settings: AAMAAABk\r\n\r\n"}) {
        RawSocket stranger(server.address, RawSocket::Stage::Tls);
        stranger.SendBytes(request);
        EXPECT_TRUE(WaitUntil([&] { return stranger.IsClosed(); }, 4)) << request;
    }

    EXPECT_FALSE(Contains(server.Output(), "Error")) << server.Output();

    // Connections count from before their handshake.
    std::list<RawSocket> idlers;
    while (idlers.size() < 115) idlers.emplace_back(server.address, RawSocket::Stage::Tcp);
    EXPECT_TRUE(WaitUntil([&] { return idlers.back().IsClosed(); }, 15));
    EXPECT_FALSE(idlers.front().IsClosed());
    idlers.clear();
    EXPECT_TRUE(WaitUntil([&] { return RawSocket(server.address).LogIn(key) == account; }));
    server.Stop("--connections");   // the first logins may have come before the idlers' connections had ended
}

TEST(Server, HashingPasswordsDelaysNoOtherCall) {
    Deployment deployment;
    ServerProcess server(deployment, {"--workers", "1"});
    RawSocket bystander(server.address);
    const std::string account = bystander.LogIn();
    std::list<RawSocket> newcomers;
    while (newcomers.size() < 10) newcomers.emplace_back(server.address).Call(Hello{version});
    for (int number = 100; RawSocket & newcomer : newcomers)
        newcomer.Send(CallText(PilotSignIn{"Pilot " + std::to_string(++number), "correct horse", true, AvatarName(1)}));
    EXPECT_EQ(bystander.Call(GetProfile{})["result"]["id"].AsString(), account);
    EXPECT_FALSE(newcomers.back().Receive(0)) << "the profile came after all the passwords";
    for (RawSocket& newcomer : newcomers) {
        const Json response = newcomer.Response();
        EXPECT_TRUE(response.Has("result") || IsTooOften(response));
    }
    server.Stop();
}

// Such as a game that quits. The answers to the first calls then break its connection.
TEST(Server, RunsAllThatHasArrivedFromAClientThatVanishes) {
    Deployment deployment;
    ServerProcess server(deployment);
    const std::string key = backend::NewSecret();
    {
        RawSocket quitter(server.address);
        quitter.LogIn(key);
        std::string frames;
        for (int count = 0; count < 5; ++count) frames += RawSocket::Frame(CallText(GetProfile{}));
        quitter.SendBytes(frames + RawSocket::Frame(CallText(SetUserData{{{"Data", "last"}}})));
    }
    RawSocket returned(server.address);
    returned.LogIn(key);
    EXPECT_TRUE(WaitUntil([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(200));   // within its limit
        return returned.Call(GetUserData{"Data"})["result"]["values"]["Data"].AsString() == "last";
    }));
    server.Stop();
}

TEST(Server, SurvivesBadFramesBehindUnreadAnswers) {
    Deployment deployment;
    ServerProcess server(deployment);
    RawSocket bystander(server.address);
    const std::string key = backend::NewSecret(), account = bystander.LogIn(key);
    deployment.PublishMuchTitleData();

    const std::string call = CallText(GetProfile{}), overlong(200, 'x');
    std::string badOpcode = RawSocket::Frame(call), reservedBits = badOpcode;
    badOpcode[0] = '\x83';
    reservedBits[0] = '\xF1';
    const std::pair<const char*, std::string> cases[] = {
        {"malformed JSON", RawSocket::Frame("{")},
        {"a binary frame", RawSocket::Frame(call, RawSocket::Binary)},
        {"a bad opcode", badOpcode},
        {"reserved bits", reservedBits},
        {"an overlong ping", RawSocket::Frame(overlong, RawSocket::Ping)},
        {"an overlong close", RawSocket::Frame(overlong, RawSocket::Close)},
    };
    for (const auto& [fault, frame] : cases) {
        std::list<RawSocket> abusers;
        for (const int answers : {0, 1, 3}) {
            RawSocket& abuser = abusers.emplace_back(server.address);
            abuser.LogIn(key);
            for (int count = 0; count < answers; ++count) abuser.Send(CallText(GetTitleData{}));
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        for (RawSocket& abuser : abusers) abuser.SendBytes(frame + RawSocket::Frame(std::string(8000, ' ')));
        EXPECT_EQ(bystander.Call(GetProfile{})["result"]["id"].AsString(), account) << fault;
        if (HasFailure()) return;
        for (RawSocket& abuser : abusers) {
            while (abuser.Receive(30)) {
            }
            EXPECT_TRUE(WaitUntil([&] { return abuser.IsClosed(); })) << fault;
        }
    }
    server.Stop();
}

TEST(Server, AFloodOfTlsHellosIsCheapAndKeepsNobodyOut) {
    Deployment deployment;
    ServerProcess server(deployment);
    const std::shared_ptr<SSL_CTX> context(SSL_CTX_new(TLS_client_method()), SSL_CTX_free);
    for (const auto& [curve, isAccepted] : {std::pair{"X25519", true}, {"P-256", true}, {"P-384", false}}) {
        SSL_CTX_set1_groups_list(context.get(), curve);
        RawSocket tcp(server.address, RawSocket::Stage::Tcp);
        const std::shared_ptr<SSL> tls(SSL_new(context.get()), SSL_free);
        SSL_set_fd(tls.get(), tcp.Descriptor());
        EXPECT_EQ(SSL_connect(tls.get()) == 1, isAccepted) << curve;
    }
    constexpr int flooder = 1;
    for (int count = 0; count < 200; ++count) RawSocket(server.address, RawSocket::Stage::Tcp, flooder);
    auto canLogIn = [&] { return !RawSocket(server.address, RawSocket::Stage::WebSocket, flooder).LogIn().empty(); };
    EXPECT_TRUE(WaitUntil(canLogIn, 10));
    server.Stop("--connections");   // the first logins may have come before the flood's connections had ended
}

TEST(Server, EndsCleanlyOnEachSignalAndOutlivesItsTerminalUnderNohup) {
    for (const int signal : {SIGTERM, SIGINT, SIGHUP}) {
        Deployment deployment;
        ServerProcess server(deployment);
        server.Signal(signal);
        EXPECT_EQ(server.ExitCode(), 0) << strsignal(signal);
        EXPECT_TRUE(Contains(server.Output(), "UTC  The server has stopped.\n")) << server.Output();
    }
    Deployment deployment;
    const auto previous = std::signal(SIGHUP, SIG_IGN);   // the server inherits it
    ServerProcess server(deployment);
    std::signal(SIGHUP, previous);
    server.Signal(SIGHUP);
    EXPECT_NE(RawSocket(server.address).LogIn(), "");
    server.Stop();
}

TEST(Server, ASecondSignalEndsItAtOnce) {
    Deployment deployment;
    ServerProcess server(deployment);
    std::list<RawSocket> newcomers;
    while (newcomers.size() < 30) newcomers.emplace_back(server.address).Call(Hello{version});
    for (int number = 100; RawSocket & newcomer : newcomers)
        newcomer.Send(CallText(PilotSignIn{"Pilot " + std::to_string(++number), "correct horse", true, AvatarName(1)}));
    EXPECT_TRUE(WaitUntil([&] {
        server.Signal(SIGTERM);
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        return server.HasEnded();
    }));
    EXPECT_EQ(server.ExitCode(), 0);
    const auto database = OpenSqlite(deployment.folder + "/service.sqlite", backend::Durability::Relaxed);
    EXPECT_LT(database->Run("SELECT id FROM pilots").size(), newcomers.size() / 2) << "it went on hashing passwords";
}

TEST(LongServer, EndsConnectionsThatStall) {
    if (!HasPostgreSQL()) GTEST_SKIP() << "takes half a minute, so only ./check runs it";
    Deployment deployment;
    ServerProcess server(deployment);
    RawSocket tcp(server.address, RawSocket::Stage::Tcp), tls(server.address, RawSocket::Stage::Tls);
    RawSocket stranger(server.address), dribbler(server.address), silentDuel(server.address), quietDuel(server.address);
    dribbler.LogIn();
    dribbler.SendBytes(RawSocket::Frame("{", RawSocket::Text, false));
    silentDuel.LogIn({}, true);
    const std::string account = quietDuel.LogIn({}, true);

    auto waitFor = [&](const RawSocket& socket, double seconds) {
        return WaitUntil(
            [&] {
                quietDuel.Receive(0.2);   // answers pings
                dribbler.SendBytes(RawSocket::Frame(" ", RawSocket::Continuation, false));
                return socket.IsClosed();
            },
            seconds);
    };
    EXPECT_TRUE(waitFor(silentDuel, 25));
    for (const RawSocket* socket : {&tcp, &tls, &stranger, &dribbler}) EXPECT_TRUE(waitFor(*socket, 60));
    EXPECT_TRUE(Contains(server.Output(), "unfinished message"));
    EXPECT_EQ(quietDuel.Call(GetProfile{})["result"]["id"].AsString(), account);
    server.Stop();
}

TEST(LongServer, TheGameNoticesAFrozenServer) {
    if (!HasPostgreSQL()) GTEST_SKIP() << "takes half a minute, so only ./check runs it";
    World world;
    Deployment deployment;
    ServerProcess server(deployment);
    Connection::Options options = Device(server.address);
    Connection game(options);
    game.Open();
    ASSERT_FALSE(Await(game.LogInDevice(true)).error);
    options.isDuel = true;
    Connection duel(options);
    duel.Open();
    ASSERT_TRUE(PlayUntil([&] { return duel.IsConnected(); }));
    EXPECT_FALSE(PlayUntil([&] { return !duel.IsConnected(); }, 12)) << "pings keep an idle duel alive";
    server.Signal(SIGSTOP);
    EXPECT_TRUE(PlayUntil([&] { return !duel.IsConnected(); }, 12));
}

TEST(Server, ABadStartSaysWhyAndCreatesNothing) {
    Deployment running, other, fresh;
    ServerProcess first(running), second(other);
    const std::string certificate = running.folder + "/certificate.pem", key = running.folder + "/key.pem";
    const std::string chain = other.folder + "/chain.pem", signedFile = other.folder + "/signed.pem";
    WriteFile(chain, *ReadFile(certificate) + "-----BEGIN CERTIFICATE-----\nAAAA\n-----END CERTIFICATE-----\n");
    WriteSignedByAnother(certificate, other.folder + "/key.pem", "play.example", signedFile);
    const std::pair<std::vector<std::string>, std::string> cases[] = {
        {{"--certificate", chain, "--key", key}, "damaged"},
        {{"--certificate", signedFile, "--key", key, "--host", "other.example"}, "is not valid for other.example"},
        {{"--host", "play.example:7460"}, "expected a host name"},
        {{"--certificate", certificate}, "go together"},
        {{"--certificate", key, "--key", key}, "is not a certificate"},
        {{"--certificate", certificate, "--key", certificate + ".missing"}, "cannot read"},
        {{"--certificate", certificate, "--key", other.folder + "/key.pem"}, "is not the key of"},
        {{"--database", "mysql://db"}, "expected an address like postgresql://"},
        {{"--port", "0", "--database", "postgresql://me:hunter2@[broken"}, "address is malformed"},
        {{"--port", "0", "--database", "postgresql://me:hunter2@/game?host=/nowhere"},
         "cannot connect to the database"},
        {{"--rooms", "ws://plain:80"}, "expected an address like wss://"},
        {{"--listen", first.address.host, "--port", std::to_string(first.address.port)}, "cannot listen on port"},
        {{"publish", certificate}, "certificate.pem: parse error"},
        {{"publish", FindResource("Service/published.json")}, "no server has run"},
        {{"support"}, "no server has run"},
    };
    for (const auto& [arguments, message] : cases) {
        Process server("server", fresh.Arguments(arguments));
        EXPECT_GT(server.ExitCode(), 0) << message;
        EXPECT_TRUE(Contains(server.Output(), message)) << server.Output();
        EXPECT_FALSE(Contains(server.Output(), "hunter2"));
        EXPECT_TRUE(std::filesystem::is_empty(fresh.folder)) << message;
    }
    EXPECT_EQ(ServerProcess(fresh, {"--certificate", certificate, "--key", key}).address.fingerprint,
              first.address.fingerprint);
    ServerProcess named(fresh, {"--certificate", signedFile, "--key", key, "--host", "play.example"});
    EXPECT_EQ(named.address.VerifiedName(), "play.example");
    EXPECT_TRUE(WaitUntil([&] { return Contains(named.Output(), "Restart the server once " + signedFile); }));
}

TEST(ServerAddress, ParsesWhatServePrintsAndNothingElse) {
    using backend::ServerAddress;
    const std::string fingerprint = backend::NewSecret();
    EXPECT_EQ(ServerAddress::Parse("wss://Play.Example").Text(), "wss://play.example:443/");
    EXPECT_EQ(ServerAddress::Parse("wss://[::1]:7/#" + fingerprint).VerifiedName(), fingerprint);
    EXPECT_TRUE(ServerAddress::Parse("wss://[::1]:7/").IsLoopback());
    EXPECT_FALSE(ServerAddress::Parse("wss://127.0.0.1.example").IsLoopback());
    for (const char* text : {"", "ws://host", "wss://", "wss://host:0", "wss://host:65536", "wss://host/#",
                             "wss://host/#abc", "wss://a@b"})
        EXPECT_THROW(ServerAddress::Parse(text), std::invalid_argument) << text;
}
