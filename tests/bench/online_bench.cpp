// The load is bounded and stays on loopback, with TLS. The server is a child process, so that its time and memory can
// be told from the clients'. It is compared with a bare relay: the same sockets, passing messages on unread.

#include <malloc.h>
#include <sys/epoll.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <fstream>

#include "backend/embedded_service.h"
#include "backend/leaderboards.h"
#include "backend/room_protocol.h"
#include "backend/schema.h"
#include "backend/secrets.h"
#include "bench/benchmarks.h"
#include "harness/raw_socket.h"
#include "harness/test_database.h"
#include "platform/base/random.h"
#include "platform/io/files.h"
#include "platform/io/resources.h"
#include "server/server.h"

namespace {

using server::MonotonicSeconds;

// BENCH_PLAYERS chooses a smaller load, for profiling.
const size_t playerCount =
    std::getenv("BENCH_PLAYERS") ? std::clamp(std::atoi(std::getenv("BENCH_PLAYERS")) & ~1, 2, 10'000) : 10'000;
const double messagesPerSecond = 1.2 * static_cast<double>(playerCount);
constexpr double loadSeconds = 8;
constexpr int accountCount = 1'000'000;
constexpr size_t recordSize = 600, backupSize = 20'000;   // bytes
constexpr double never = 1e6;                             // s

// In milliseconds.
class Timings {
public:
    void Add(double seconds) { samples.push_back(seconds * 1000); }
    template <class Work>
    void Time(Work work) {
        const double start = MonotonicSeconds();
        work();
        Add(MonotonicSeconds() - start);
    }
    size_t Count() const { return samples.size(); }
    // Sorts in place, so the order of arrival is lost. The rank is rounded down: of 1000 samples,
    // the 99th percentile is at 0.99 * 999 = 989.01, so index 989. Without samples, size() - 1
    // wraps round and at() throws.
    double Percentile(double percent) {
        std::ranges::sort(samples);
        return samples.at(static_cast<size_t>(percent / 100 * static_cast<double>(samples.size() - 1)));
    }

private:
    std::vector<double> samples;
};

backend::Published ShippedPublication() {
    return backend::Published::Read(Json::Load(FindResource("Service/published.json")), "published.json");
}

// All clients share one address, and wait in silence until the last has connected.
backend::Limits BenchLimits() {
    return {.silence = never,
            .silenceInDuel = never,
            .connections = static_cast<int>(playerCount),
            .threadTime = {},
            .threadTimeInARow = {},
            .databaseTime = {},
            .answeredBytes = {},
            .sentBytes = {},
            .newAccounts = {0, 1}};
}

class Relay : public server::Receiver {
public:
    // Clients are paired in order of connection: 0 with 1, 2 with 3, since ^ 1 flips the lowest
    // bit. The index is taken before the link is added. The first of a pair has no partner until
    // the second connects, so no message may arrive earlier. Links are never taken out of the
    // list; ~Load kills this process before the clients close their sockets.
    Relay(std::vector<backend::Link*>& links, backend::Link& link) : links(links), partner(links.size() ^ 1) {
        links.push_back(&link);
    }
    void OnMessage(std::string_view message) override { links[partner]->Send(message, backend::Link::Cause::Other); }
    size_t MaxMessageSize() const override { return protocol::maxMessageSize; }
    double SilenceTimeout() const override { return never; }

private:
    std::vector<backend::Link*>& links;
    size_t partner;
};

// The unnamed folder keeps the signature equal to RunServer's, so that Load can run either. The
// list of links is declared before the socket server, whose receivers refer to it, and so outlives
// them.
void RunRelay(server::Listener& listener, const server::Certificate& certificate, const std::string&) {
    server::EventLoop loop;
    server::Shares shares(BenchLimits());
    std::vector<backend::Link*> links;
    server::SocketServer sockets(
        loop, shares, listener, certificate, BenchLimits(),
        [&](backend::Link& link, const std::string&) { return std::make_unique<Relay>(links, link); });
    loop.Run();
}

void RunServer(server::Listener& listener, const server::Certificate& certificate, const std::string& folder) {
    // All these connections open the same file, so migrating and publishing through the first one
    // is enough for the rest.
    std::vector<std::unique_ptr<backend::Database>> databases(4 + server::Server::passwordWorkers);
    for (auto& database : databases) database = OpenSqlite(folder + "/service.sqlite", backend::Durability::Relaxed);
    Migrate(*databases[0]);
    Publish(*databases[0], ShippedPublication());
    server::Server(listener, certificate, std::move(databases), {BenchLimits()}).Run();
}

// A server in a child process, with all its clients.
class Load {
public:
    // `cores` is the child's CPU time divided by the elapsed time, so 0.5 means half a core.
    // `latency` has one sample for each stamped message that came back; fewer samples than `sent`
    // means that some did not arrive in time.
    struct Result {
        double cores;
        Timings latency;
        size_t sent = 0, chatBatches = 0;
    };

    Load(decltype(&RunRelay) run, const std::string& folder) {
        // Port 0 lets the kernel pick a free port. The listener is made before the fork, so that
        // the parent can read the port and the child can serve the same socket.
        server::Listener listener("127.0.0.1", 0);
        const auto certificate = server::Certificate::LoadOrCreate(folder);
        address = {"127.0.0.1", listener.Port()};
        std::fflush(stdout);
        child = fork();
        if (child < 0) throw std::system_error(errno, std::generic_category(), "cannot fork");
        if (child > 0) return;
        // If the benchmark dies without running ~Load, as in a crash, the kernel kills the server
        // too. Otherwise it would stay behind and run on.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        malloc_trim(0);   // or the server would reuse what the last clients freed, and seem to need no memory
        run(listener, certificate, folder);
        // The child must never return from this constructor, or it would go on as a second copy of
        // the benchmark. The server is meant to run until it is killed, so coming back from `run`
        // is a failure.
        _exit(EXIT_FAILURE);
    }
    // The server is killed and reaped before the members are destroyed, so it never spends time on
    // thousands of closing connections.
    ~Load() {
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        close(poller);
    }

    // Epoll keeps a pointer to each player, and callers keep the reference. Both stay valid
    // because a deque does not move its elements when it grows at the end; a vector would.
    RawSocket& Connect() {
        RawSocket& player = players.emplace_back(address);
        epoll_event event{EPOLLIN, {.ptr = &player}};
        epoll_ctl(poller, EPOLL_CTL_ADD, player.Descriptor(), &event);
        return player;
    }

    // The players take turns, at a fixed rate whatever the server does. `eachSecond` may send more.
    Result Run(const std::function<void(RawSocket&)>& eachSecond = {}) {
        Result result{};
        const double start = MonotonicSeconds(), startCpu = CpuSeconds();
        const auto total = static_cast<size_t>(loadSeconds * messagesPerSecond);
        // Ends once every message has come back, or after twice the planned time, 16 s, so that a
        // slow server or a lost message cannot hold it up for ever.
        for (double elapsed = 0; result.latency.Count() < total && elapsed < 2 * loadSeconds;
             elapsed = MonotonicSeconds() - start) {
            // At most one message is sent per pass, and none ahead of schedule: after 2 s at
            // 12'000 a second, no more than 24'000 are out. A sender that has fallen behind
            // catches up by sending on every pass, while still receiving in between.
            if (result.sent < total && static_cast<double>(result.sent) < elapsed * messagesPerSecond) {
                const size_t index = result.sent++ % players.size();
                // Even indices are the first of a pair and act as 1, odd ones as 2. This relies on
                // host and guest having connected in that order.
                players[index].Send(Push(index % 2 + 1));
                // True for the first message of each second's worth: numbers 1, 12'001, 24'001 and
                // so on at full load, which makes eight calls in a run.
                if (eachSecond && result.sent % static_cast<size_t>(messagesPerSecond) == 1) eachSecond(players[index]);
            }
            ReceiveWaiting(result);
        }
        result.cores = (CpuSeconds() - startCpu) / (MonotonicSeconds() - start);
        return result;
    }

    // Without the kernel's socket buffers and the database's file pages.
    double Kilobytes() const {
        // Skips word by word to the label, whose number is in kB. If the process or the label is
        // missing, the stream has failed by then and the result stays 0.
        std::ifstream status("/proc/" + std::to_string(child) + "/status");
        for (std::string word; status >> word && word != "RssAnon:";) {
        }
        double kilobytes = 0;
        status >> kilobytes;
        return kilobytes;
    }

    std::deque<RawSocket> players;

private:
    // A player's whole table, as a duel pushes it.
    static std::string Push(size_t actor) {
        // The part that is the same in every message, built once so that the clients spend little
        // time on it. It starts with the comma after the stamp and closes both objects.
        static const std::string table =
            R"(,"record":")" + std::string(recordSize, 'A') +
            R"(","id":"0123456789ABCDEF","ready":true,"loaded":true,"paused":false,"rematch":false,)"
            R"("ship":3,"country":235,"power":12,"powerMax":20,"wave":7}})";
        // The time of sending travels inside the message, so the receiver needs no record of what
        // was sent. Both ends are in this process and read the same clock. to_string writes six
        // decimals, which keeps microseconds.
        return R"({"call":"setProperties","actor":)" + std::to_string(actor) + R"(,"properties":{"sent":")" +
               std::to_string(MonotonicSeconds()) + "\"" + table;
    }

    // Never blocks, or the sending would fall behind. A pass handles up to 64 sockets; others that
    // are ready are reported by the next one. When epoll_wait fails with -1, the index starts at
    // -2 and the loop is skipped.
    void ReceiveWaiting(Result& result) const {
        constexpr std::string_view stamp = R"("sent":")";
        epoll_event events[64];
        for (int index = epoll_wait(poller, events, std::size(events), 0) - 1; index >= 0; --index) {
            // Each socket is emptied, since epoll only knows of data still in the kernel and would
            // not announce messages that were already read along with an earlier one.
            while (auto message = static_cast<RawSocket*>(events[index].data.ptr)->Receive(0)) {
                // A message with a stamp is a partner's push and gives a latency; strtod stops at
                // the closing quote. Of the others only chat events are counted, and the rest,
                // such as replies to calls, are dropped.
                const size_t found = message->find(stamp);
                if (found == std::string::npos) result.chatBatches += message->ends_with(R"("event":"chat"})");
                else
                    result.latency.Add(MonotonicSeconds() -
                                       std::strtod(message->c_str() + found + stamp.size(), nullptr));
            }
        }
    }

    // The clock covers all threads of the child and none of the clients' work. It exists only
    // until the child is reaped.
    double CpuSeconds() const {
        clockid_t clock{};
        timespec time{};
        clock_getcpuclockid(child, &clock);
        clock_gettime(clock, &time);
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
    }

    backend::ServerAddress address;
    pid_t child;
    int poller = epoll_create1(EPOLL_CLOEXEC);
};

void Print(const char* title, Load::Result& result) {
    std::printf("%s: %.2f cores, %zu of %zu messages passed, median %.2f ms, p99 %.2f ms\n", title, result.cores,
                result.latency.Count(), result.sent, result.latency.Percentile(50), result.latency.Percentile(99));
}

// The relay is killed on return, so it takes no time from the server that is measured next. Its
// cores are the divisor for the server's cost.
double MeasureRelay(const std::string& folder) {
    Load relay(RunRelay, folder);
    while (relay.players.size() < playerCount) relay.Connect();
    Load::Result result = relay.Run();
    Print("  a bare relay", result);
    return result.cores;
}

// As in a real campaign, most players stop early: a fifth of them share level 1.
void AddAccounts(backend::Database& database) {
    // One transaction, so that a million rows do not need a commit each.
    database.Transaction([&] {
        // With k = n * 617 % 1000, which takes every value from 0 to 999 equally often, the level
        // is 1 + 128 * k^3 / 10^9 in whole numbers. It is 1 for k up to 198, a fifth of all, and
        // reaches 128 at k = 999. The products exceed 32 bits, hence the BIGINT at the start of
        // the recursion.
        database.Run(
            R"(WITH RECURSIVE numbers (n) AS (SELECT CAST(1 AS BIGINT) UNION ALL SELECT n + 1 FROM numbers WHERE n < $1)
                        INSERT INTO accounts (id, name, avatar, country, campaign)
                        SELECT CAST(1000000000000000 + n AS TEXT), 'Pilot name', 'Menu/Avatars/avatar-01', 'VN',
                               1 + 128 * (n * 617 % 1000) * (n * 617 % 1000) * (n * 617 % 1000) / 1000000000
                        FROM numbers)",
            {accountCount});
        // The key orders by level first and then by the id's last nine digits. These stay below
        // 10^9, far less than the factor of 2^40 between two levels, so they can never outweigh a
        // level. A higher level has a smaller key.
        database.Run(
            R"(INSERT INTO rankings SELECT id, 0, campaign, -campaign * 1099511627776 + CAST(id AS BIGINT) % 1000000000
                        FROM accounts WHERE is_computer = 0)");
        database.Run("INSERT INTO value_counts SELECT 0, value, COUNT(*), $1 FROM rankings GROUP BY value",
                     {accountCount});
        // Adding value * 2^40 undoes the level's part of the key and leaves the id's last digits,
        // which are counted in blocks of 1024: 5000 falls into block 4. Both count tables are
        // derived from the rankings, so those must be filled first.
        database.Run(R"(INSERT INTO block_counts SELECT 0, value, (sort_key + value * 1099511627776) / 1024, COUNT(*)
                        FROM rankings GROUP BY 2, 3)");
    });
}

// The whole call, with its response's text.
void MeasureLeaderboards(DatabaseKind kind, const std::string& folder) {
    const bool isSqlite = kind == DatabaseKind::SQLite;
    const auto database =
        isSqlite ? OpenSqlite(folder + "/million.sqlite", backend::Durability::Relaxed) : OpenTestDatabase(kind);
    Migrate(*database);
    Publish(*database, ShippedPublication());
    AddAccounts(*database);
    // After such a bulk insert, SQLite still has the rows in its write-ahead log and PostgreSQL
    // has no statistics for its planner. Queries measured in that state would not show the usual
    // speed.
    database->Run(isSqlite ? backend::Sql("PRAGMA wal_checkpoint")
                           : backend::Sql("VACUUM ANALYZE"));   // as happens by itself

    backend::SharedState shared({});
    backend::Caller caller;
    backend::Request request{*database, shared, caller, 0, 0};
    Timings top, around;
    // The fixed seed asks for the same accounts on each kind of database, so their figures can be
    // compared.
    Random random(1);
    // Writing the response belongs to the timed work. A board with fewer than 50 entries would
    // look fast, so it stops the benchmark instead.
    auto respond = [](const protocol::Board& board) {
        if (board.entries.size() != 50 || WriteRecord(board).Write().empty())
            throw std::runtime_error("a leaderboard is incomplete");
    };
    for (int call = 0; call < 1000; ++call) {
        caller.account = std::to_string(1'000'000'000'000'001 + random.Int(0, accountCount));
        top.Time([&] { respond(backend::BoardPage(request, {"Default", 0, 50})); });
        around.Time([&] { respond(backend::BoardAround(request, {"Default", 50})); });
    }
    std::printf(
        "a million accounts on %s: top 50 in %.2f ms (target: below 1), 50 around a player in %.2f ms (target: below "
        "5), "
        "p99 %.2f ms (target: below 30)\n",
        std::string(EnumName(kind)).c_str(), top.Percentile(50), around.Percentile(50), around.Percentile(99));
}

void MeasureEmbeddedBackup(const std::string& folder) {
    backend::EmbeddedService service(OpenSqlite(folder + "/embedded.sqlite", backend::Durability::Relaxed),
                                     ShippedPublication());
    const auto pipe = service.Connect("local");
    // The greeting and the login are handled by the first Update, outside the timing. The backups
    // below need the account that this logs in.
    pipe->incoming = {CallText(protocol::Hello{protocol::version}),
                      CallText(protocol::DeviceLogin{backend::NewSecret(), true})};
    service.Update(0);
    Timings backups;
    while (backups.Count() < 1000) {
        // New random text for each backup, so that none repeats the one before. It is made before
        // the clock starts.
        std::string save;
        while (save.size() < backupSize) save += backend::NewSecret();
        pipe->incoming = {CallText(protocol::SetUserData{{{"Data", save}}})};
        backups.Time([&] { service.Update(200); });
        if (!Json::Parse(pipe->outgoing.back()).Has("result")) throw std::runtime_error("a backup has failed");
    }
    std::printf("a backup of %zu KB in the embedded service: %.2f ms (target: below 1), p99 %.2f ms\n",
                backupSize / 1000, backups.Percentile(50), backups.Percentile(99));
}

}   // namespace

// The soft limit on open files is raised before any server is forked, since the child inherits it
// and needs a descriptor for each client as well. The 100 extra leave room for everything else. A
// machine that does not allow it skips the measurement without failing.
void MeasureDuels() {
    rlimit descriptors{};
    getrlimit(RLIMIT_NOFILE, &descriptors);
    descriptors.rlim_cur = descriptors.rlim_max;
    if (descriptors.rlim_max < playerCount + 100 || setrlimit(RLIMIT_NOFILE, &descriptors) != 0) {
        std::printf("duels: not measured, since a process may not open %zu sockets here\n", playerCount);
        return;
    }
    std::printf(
        "%zu duelling players, %.0f messages a second (targets: below 1 core, median below 1 ms, p99 below 15 ms)\n",
        playerCount, messagesPerSecond);
    const double relayCores = MeasureRelay(DataFolder());

    Load duels(RunServer, DataFolder());
    double emptyKilobytes = 0;
    while (duels.players.size() < playerCount) {
        RawSocket &host = duels.Connect(), &guest = duels.Connect();
        host.LogIn({}, true);
        guest.LogIn({}, true);
        const Json room = host.Call(protocol::CreateRoom{})["result"];
        if (!guest.Call(protocol::JoinRoom{room["name"].AsString()}).Has("result"))
            throw std::runtime_error("cannot join a room");
        // Taken when the first pair is in its room, so that what the server sets up once is not
        // charged to the players.
        if (emptyKilobytes == 0) emptyKilobytes = duels.Kilobytes();
    }
    Load::Result result = duels.Run();
    Print("  the server", result);
    std::printf("  %.2f times the relay's cost (target: at most 1.3), %.1f KB a player (target: 40)\n",
                result.cores / relayCores, (duels.Kilobytes() - emptyKilobytes) / playerCount);

    // The duels go on over the same connections, now with every player subscribed. Their latencies
    // show what handing out the chat costs them.
    for (RawSocket& player : duels.players) player.Call(protocol::Subscribe{protocol::chatChannels[0]});
    result = duels.Run([](RawSocket& player) {
        player.Send(CallText(protocol::SendChat{protocol::chatChannels[0], std::string(300, 'x')}));
    });
    Print("  while all read a chat message a second", result);
    std::printf("  %zu batches of chat arrived meanwhile\n", result.chatBatches);
}

void MeasureDatabases() {
    const std::string& folder = DataFolder();
    for (DatabaseKind kind : AvailableDatabases()) MeasureLeaderboards(kind, folder);
    if (!HasPostgreSQL()) std::printf("PostgreSQL: not measured; run this under tools/with_postgresql.sh\n");
    MeasureEmbeddedBackup(folder);
}
