/*
 * Runs the chosen benchmarks one after another, each in a forked child with a temporary data
 * folder of its own, so that settings, files and heap do not carry over from one to the next. A
 * child reports only through its exit status. RunIsolated turns a bad status into an exception, at
 * which main stops and returns failure. Buffering, environment and engine settings are set before
 * the first fork, because the children inherit them.
 */
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>

#include "bench/benchmarks.h"
#include "game/app/engine_settings.h"
#include "platform/io/files.h"

namespace {

struct Benchmark {
    std::string_view group, name;
    void (*run)();
};
constexpr Benchmark benchmarks[] = {
    {"game", "start", MeasureStartUp},   {"game", "screens", MeasureScreens},
    {"game", "battles", MeasureBattles}, {"game", "pictures", MeasurePictures},
    {"game", "memory", MeasureMemory},   {"game", "crowd", MeasureCrowd},
    {"online", "duels", MeasureDuels},   {"online", "databases", MeasureDatabases},
};

int PrintUsage() {
    std::string usage = "usage: bench [GROUP | NAME]\n";
    for (const Benchmark& each : benchmarks)
        usage.append("  ").append(each.group).append(": ").append(each.name) += "\n";
    std::fputs(usage.c_str(), stderr);
    return 2;
}

}   // namespace

void RunIsolated(const std::function<void()>& work) {
    const std::string folder = CreateTempFolder();
    const pid_t child = fork();
    if (child == 0) {
        SetDataFolder(folder);
        work();
        _exit(ErrorCount() > 0 ? EXIT_FAILURE : EXIT_SUCCESS);
    }
    // The initial -1 makes a failed fork count as a failure, since nothing is waited for then. The
    // folder goes before the throw, so it is removed either way.
    int status = -1;
    if (child > 0) waitpid(child, &status, 0);
    std::filesystem::remove_all(folder);
    if (status != 0) throw std::runtime_error("the benchmark has failed");
}

int main(int argc, char** argv) {
    auto isChosen = [&](const Benchmark& each) { return argc == 1 || argv[1] == each.group || argv[1] == each.name; };
    if (argc > 2 || std::ranges::none_of(benchmarks, isChosen)) return PrintUsage();

    std::setvbuf(stdout, nullptr, _IOLBF, 0);   // or child processes would inherit unwritten output
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("LP_NUM_THREADS", "0", 1);   // the software driver's threads would not survive a fork
    SetEngineSettings(GameEngineSettings());
    try {
        for (const Benchmark& benchmark : benchmarks) {
            if (isChosen(benchmark)) RunIsolated(benchmark.run);
        }
    } catch (const std::runtime_error& error) {
        LogError(error.what());
        return EXIT_FAILURE;
    }
    double load = 0;
    getloadavg(&load, 1);
    std::printf("the machine's load average was %.1f, of which this benchmark makes up to 2\n", load);
}
