#include <sys/stat.h>

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <sstream>

#include "backend/game_switches.h"
#include "backend/schema.h"
#include "backend/server_address.h"
#include "platform/app/command_line.h"
#include "platform/base/log.h"
#include "platform/base/settings.h"
#include "platform/base/utf8.h"
#include "platform/io/files.h"
#include "server/postgres_database.h"
#include "server/server.h"
#include "shipped_publication.h"

namespace {

using namespace engine;
using backend::Database;
using backend::Published;

constexpr int exitFailure = 1, exitUsage = 2;
constexpr int maxPort = 65535;

// What the command line asks for.
struct Launch {
    enum class Command { Serve, Publish, Support, Help };

    Command command = Command::Serve;
    std::string publication;   // the file to publish
    std::string folder = DataFolder();
    std::string database;   // empty for SQLite in the folder
    std::string listen, host;
    int port = 7460;
    std::string certificate, key;
    size_t workers = 4;
    backend::Service::Settings settings;
};

std::string ParseHost(const std::string& text) {
    try {
        return backend::ServerAddress::Parse(backend::ServerAddress{text}.Text()).host;
    } catch (const std::invalid_argument&) {
        throw std::invalid_argument("expected a host name or an IP address, without a port");
    }
}

std::vector<CommandLineOption> Options(Launch& launch) {
    using Value = const std::string&;
    backend::Limits& limits = launch.settings.limits;
    return {
        {"data", "FOLDER",
         "for the key, the certificate and the SQLite file; ~/.local/share/skyrovant-server by default",
         [&](Value value) { launch.folder = value; }},
        {"database", "ADDRESS", "use PostgreSQL, at postgresql://user@host/name",
         [&](Value value) {
             if (!value.starts_with("postgresql://") && !value.starts_with("postgres://"))
                 throw std::invalid_argument("expected an address like postgresql://user@host/name");
             launch.database = value;
         }},
        {"port", "N", "7460 by default; 0 takes any free port",
         [&](Value value) {
             launch.port = ParseInteger(value, 0);
             if (launch.port > maxPort) throw std::invalid_argument("the last port is 65535");
         }},
        {"listen", "IP", "accept connections on this address only", [&](Value value) { launch.listen = value; }},
        {"host", "NAME", "the name under which players reach this machine, for the printed address",
         [&](Value value) { launch.host = ParseHost(value); }},
        {"certificate", "FILE", "a certificate chain in PEM format; needs --key",
         [&](Value value) { launch.certificate = value; }},
        {"key", "FILE", "its private key", [&](Value value) { launch.key = value; }},
        {"rooms", "ADDRESS", "send duels to this server, which shares the database",
         [&](Value value) { launch.settings.roomsAddress = backend::ServerAddress::Parse(value).Text(); }},
        {"connections", "N", "the most connections from one IP address, and its share of what all use; 100 by default",
         [&](Value value) { limits.connections = ParseInteger(value, 1); }},
        {"new-accounts", "N", "the most new players an hour from one IP address, and as many new pilots; 30 by default",
         [&](Value value) { limits.newPlayers = ParseInteger(value, 1); }},
        {"workers", "N", "threads for the database; 4 by default",
         [&](Value value) { launch.workers = static_cast<size_t>(ParseInteger(value, 1)); }},
        {"verbose", "", "also log why a client is disconnected", [](Value) { SetLogLevel(LogLevel::Debug); }},
        {"help", "", "print this help", [&](Value) { launch.command = Launch::Command::Help; }},
    };
}

std::string Usage() {
    Launch unused;
    return "usage: serve [options]                runs the server\n"
           "       serve publish FILE [options]   publishes a file like Resources/Service/published.json\n"
           "       serve support [options]        prints what players have written\n" +
           DescribeOptions(Options(unused));
}

// Throws std::invalid_argument.
Launch ParseLaunch(int argc, char** argv) {
    Launch launch;
    const std::string_view first = argc > 1 ? argv[1] : "";
    int words = 0;
    if (first == "publish") {
        if (argc < 3 || argv[2][0] == '-') throw std::invalid_argument("publish needs a file");
        launch.command = Launch::Command::Publish;
        launch.publication = argv[2];
        words = 2;
    } else if (first == "support") {
        launch.command = Launch::Command::Support;
        words = 1;
    }
    ParseCommandLine(argc - words, argv + words, Options(launch));
    backend::Limits& limits = launch.settings.limits;
    limits = {.connections = limits.connections, .newPlayers = limits.newPlayers};   // the others grow with these
    if (launch.certificate.empty() != launch.key.empty())
        throw std::invalid_argument("--certificate and --key go together");
    return launch;
}

std::string SqliteFile(const Launch& launch) { return launch.folder + "/service.sqlite"; }

std::unique_ptr<Database> OpenDatabase(const Launch& launch) {
    if (!launch.database.empty()) return server::OpenPostgres(launch.database);
    std::filesystem::create_directories(launch.folder);
    try {
        return OpenSqlite(SqliteFile(launch), backend::Durability::EveryCommit);
    } catch (const backend::DatabaseError& error) {
        throw backend::DatabaseError(SqliteFile(launch) + ": " + error.what());
    }
}

// For the commands that need a server's database: a mistyped folder has none.
std::unique_ptr<Database> OpenExistingDatabase(const Launch& launch) {
    if (launch.database.empty() && IsFileMissing(SqliteFile(launch)))
        throw std::runtime_error("no server has run on " + launch.folder);
    return OpenDatabase(launch);
}

std::string PublicHost(const Launch& launch) {
    const std::string& host = launch.host.empty() ? launch.listen : launch.host;
    return host.empty() || host == "0.0.0.0" || host == "::" ? server::OwnAddress() : host;
}

// Whatever can be wrong is checked before anything is created.
void Serve(const Launch& launch) {
    using server::Certificate;
    ShowLogTimes();
    const std::string host = PublicHost(launch);
    std::optional<Certificate> certificate;
    if (!launch.certificate.empty()) certificate = Certificate::Load(launch.certificate, launch.key);
    else if (Certificate::HasKey(launch.folder)) certificate = Certificate::LoadOrCreate(launch.folder);
    if (certificate) certificate->CheckHost(host);
    server::Listener listener(launch.listen, launch.port);
    std::vector<std::unique_ptr<Database>> databases;
    databases.push_back(OpenDatabase(launch));
    if (!certificate) certificate = Certificate::LoadOrCreate(launch.folder);

    // The other workers connect afterwards, since a migration refuses to share the database.
    Database& database = *databases[0];
    backend::Migrate(database);
    if (!backend::HasPublished(database))
        Publish(database, Published::Read(Json::Parse(shippedPublication), "published.json"));
    while (databases.size() < launch.workers + server::Server::passwordWorkers)
        databases.push_back(OpenDatabase(launch));
    server::Server server(listener, *certificate, std::move(databases), launch.settings);

    const backend::ServerAddress address{host, listener.Port(), certificate->fingerprint};
    Log("The server is running. To join it:");
    std::printf("./play --server '%s'\n", address.Text().c_str());
    server.Run();
    Log("The server has stopped.");
}

// Games would ignore a wrong value. Published::Read doesn't check this, as the database may hold an older publication.
void CheckSwitches(const Published& published, const std::string& source) {
    const auto values = published.RemoteValues();
    for (const backend::GameSwitch& each : backend::gameSwitches) {
        if (values.contains(each.key) && !each.Read(values.at(each.key)))
            throw DataError(source + ": remoteSettings." + each.key + ": should be from " + std::to_string(each.min) +
                            " to " + std::to_string(each.max));
    }
}

// Names what reaches nobody because of a mistyped key or account.
void WarnOfTypos(const Published& published, const std::string& source, Database& database) {
    for (const auto& [key, value] : published.remoteSettings) {
        if (std::ranges::find(backend::gameSwitches, key, &backend::GameSwitch::key) == std::end(backend::gameSwitches))
            Log("Warning: " + source + ": remoteSettings." + key + ": no game knows this setting");
    }
    for (const Published::Mail& mail : published.mail) {
        if (!mail.to.empty() && database.Run("SELECT id FROM accounts WHERE id = $1", {mail.to}).empty())
            Log("Warning: " + source + ": mail." + mail.id + ": nobody has the account " + mail.to);
    }
}

void PublishFile(const Launch& launch) {
    const Published published = Published::Read(Json::Load(launch.publication), launch.publication);
    CheckSwitches(published, launch.publication);
    const std::unique_ptr<Database> database = OpenExistingDatabase(launch);
    backend::Migrate(*database);
    Publish(*database, published);
    Log("Published " + launch.publication + " to " + database->Location() + ".");
    WarnOfTypos(published, launch.publication, *database);
}

// Indents a player's text and breaks its lines before the terminal does, so that it can't pose as another message.
std::string Quote(std::string_view text) {
    constexpr size_t width = 76, wordWidth = 12;   // columns, of 80
    std::string quoted = "    ";
    size_t column = 0;
    for (size_t offset = 0; offset < text.size();) {
        const size_t start = offset;
        const char32_t character = DecodeUtf8(text, offset).value_or(0);
        const size_t columns = character < 0x1100 ? 1 : 2;   // at most
        const bool isBreak = character == U'\n' || (character == U' ' && column + wordWidth >= width);
        if (isBreak || column + columns > width) {
            quoted += "\n    ";
            column = 0;
        }
        if (isBreak) continue;
        quoted += text.substr(start, offset - start);
        column += columns;
    }
    return quoted;
}

void PrintSupport(const Launch& launch) {
    const std::vector<backend::Row> messages = OpenExistingDatabase(launch)->Run(
        "SELECT sent, account, name, body FROM support JOIN accounts ON id = account ORDER BY sent");
    for (const backend::Row& message : messages) {
        const std::time_t sent = message.Int(0);
        char time[32];
        std::strftime(time, sizeof time, "%F %R UTC", std::gmtime(&sent));
        Log(time + ("  " + message.Text(1) + "  " + message.Text(2) + "\n" + Quote(message.Text(3)) + "\n"));
    }
    if (messages.empty()) Log("There are no messages.");
}

}   // namespace

int main(int argc, char** argv) {
    SetEngineSettings({.dataFolder = "skyrovant-server"});
    umask(S_IRWXG | S_IRWXO);
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    Launch launch;
    try {
        launch = ParseLaunch(argc, argv);
    } catch (const std::invalid_argument& error) {
        std::fprintf(stderr, "serve: %s\n%s", error.what(), Usage().c_str());
        return exitUsage;
    }
    try {
        switch (launch.command) {
            case Launch::Command::Serve: Serve(launch); break;
            case Launch::Command::Publish: PublishFile(launch); break;
            case Launch::Command::Support: PrintSupport(launch); break;
            case Launch::Command::Help: std::fputs(Usage().c_str(), stdout); break;
        }
    } catch (const std::exception& error) {
        // A publication's mistakes have a line each.
        std::istringstream lines(error.what());
        for (std::string line; std::getline(lines, line);) LogError(line);
        return exitFailure;
    }
    return 0;
}
