/*
 * Starts real servers for tests and plays the game's frames in real time. A Deployment owns the
 * temporary folder and names the database, so several servers, at once or in turn, can work on the
 * same data; it has to outlive them. A ServerProcess reads its address from the server's output,
 * and Stop checks both the exit code and the log.
 */
#include "server/server_process.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <csignal>
#include <sstream>
#include <thread>

#include "backend/published.h"
#include "harness/test_service.h"
#include "platform/io/files.h"
#include "platform/scene/monotonic_clock.h"

namespace {

// A loopback address of this process's own, so that no other test can take a port while its server restarts.
std::string OwnLoopbackAddress() {
    const int id = getpid();
    return "127." + std::to_string(1 + (id >> 16)) + "." + std::to_string(id >> 8 & 0xFF) + "." +
           std::to_string(id & 0xFF);
}

// The caller's options come last, so a port given by a test follows the default of 0.
std::vector<std::string> WithDefaults(const std::vector<std::string>& options) {
    std::vector<std::string> arguments = {"--listen", OwnLoopbackAddress(), "--port", "0", "--verbose"};
    arguments.insert(arguments.end(), options.begin(), options.end());
    return arguments;
}

}   // namespace

Deployment::Deployment(DatabaseKind kind)
    : folder(CreateTempFolder()), database(kind == DatabaseKind::PostgreSQL ? NewPostgresAddress() : "") {}

Deployment::~Deployment() { std::filesystem::remove_all(folder); }

std::vector<std::string> Deployment::Arguments(std::vector<std::string> arguments) const {
    arguments.insert(arguments.end(), {"--data", folder});
    if (!database.empty()) arguments.insert(arguments.end(), {"--database", database});
    return arguments;
}

void Deployment::PublishMuchTitleData() const {
    const std::string large(250'000, 'x');
    Publish(*OpenSqlite(folder + "/service.sqlite", backend::Durability::Relaxed),
            TestPublication(R"({"titleData": {"AndroidVersion": "60", "Large": ")" + large + "\"}}"));
}

ServerProcess::ServerProcess(const Deployment& deployment, const std::vector<std::string>& options)
    : Process("server", deployment.Arguments(WithDefaults(options))) {
    // Waits for the quote and line break after the address, as the output may arrive in pieces, or
    // for an early end.
    WaitUntil([this] { return Output().find("'\n") != std::string::npos || HasEnded(); });
    const std::string output = Output();
    const size_t start = output.find("wss://");
    if (start == std::string::npos) throw std::runtime_error("the server didn't start: " + output);
    address = backend::ServerAddress::Parse(output.substr(start, output.find('\'', start) - start));
}

void ServerProcess::Stop(const std::string& allowedError) {
    Signal(SIGTERM);
    EXPECT_EQ(ExitCode(), 0) << Output();
    std::istringstream log(Output());
    for (std::string line; std::getline(log, line);) {
        const bool isAllowed = !allowedError.empty() && line.find(allowedError) != std::string::npos;
        ASSERT_TRUE(isAllowed || line.find("Error") == std::string::npos) << Output();
    }
}

bool PlayUntil(const std::function<bool()>& condition, double seconds) {
    using namespace std::chrono;
    const auto frame = duration_cast<steady_clock::duration>(duration<double>(Time::frame));
    // Counted in frames, so that a busy machine gets more time.
    for (double left = seconds; !condition(); left -= Time::frame) {
        // The condition is checked first, so it still counts when the time has just run out.
        if (left <= 0) return false;
        const auto next = steady_clock::now() + frame;
        Scene::AdvanceFrame();
        Scene::EndFrame();
        // A frame that overruns by 30 ms reports 30 ms as lost, and the sleep below then returns
        // at once.
        MonotonicClock::AddLostTime(std::max(duration<double>(steady_clock::now() - next).count(), 0.0));
        std::this_thread::sleep_until(next);
    }
    return true;
}
