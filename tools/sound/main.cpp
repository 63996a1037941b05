// Offline synthesizer: renders JSON patches (effects) and scores (music) to OGG or WAV files, in parallel, skipping
// those whose inputs haven't changed. It is our own so that all audio is original and kept as small, editable text. See
// README.md.

#include "perform.h"
#include "reader.h"
#include "sound_file.h"

#include <atomic>
#include <cstdio>
#include <fstream>
#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <stdexcept>
#include <thread>

namespace fs = std::filesystem;

namespace {

constexpr const char* usage =
    "usage: render [--wav] [--all] [--tracks] [--tidy] FILE... FOLDER\n"
    "Renders the patches and scores that changed since the last run into FOLDER.\n"
    "  --wav     write WAV files instead of OGG\n"
    "  --all     render unchanged files too\n"
    "  --tracks  write each track of a score to its own file, to check the balance\n"
    "  --tidy    delete earlier output that these inputs no longer produce\n";

struct Options {
    std::vector<fs::path> inputs;
    fs::path folder;
    bool wav = false;
    bool all = false;
    bool tracks = false;
    bool tidy = false;
};

// One file to write.
struct Job {
    fs::path file;
    std::string fingerprint;
    std::function<Sound()> synthesize;
};

Options ParseOptions(int argc, char** argv) {
    Options options;
    for (int index = 1; index < argc; ++index) {
        std::string arg = argv[index];
        if (arg == "--wav") options.wav = true;
        else if (arg == "--all") options.all = true;
        else if (arg == "--tracks") options.tracks = true;
        else if (arg == "--tidy") options.tidy = true;
        else options.inputs.push_back(arg);
    }
    if (options.inputs.size() < 2) throw std::invalid_argument(usage);
    options.folder = options.inputs.back();
    options.inputs.pop_back();
    return options;
}

std::string Fingerprint(const std::string& text) {
    uint64_t hash = 0xCBF29CE484222325u;
    for (unsigned char byte : text) hash = (hash ^ byte) * 0x100000001B3u;
    char hex[17];
    std::snprintf(hex, sizeof hex, "%016llx", static_cast<unsigned long long>(hash));
    return hex;
}

// The input fingerprint of each rendered file, stored in the output folder.
class FingerprintCache {
public:
    explicit FingerprintCache(const fs::path& folder) : file(folder / ".fingerprints") {
        std::ifstream stream(file);
        for (std::string name, fingerprint; stream >> name >> fingerprint;) fingerprints[name] = fingerprint;
    }

    bool IsUpToDate(const Job& job) const {
        auto found = fingerprints.find(job.file.filename().string());
        return found != fingerprints.end() && found->second == job.fingerprint && fs::exists(job.file);
    }

    void Add(const Job& job) { fingerprints[job.file.filename().string()] = job.fingerprint; }

    // Deletes stale output. Otherwise a sound that gained variations would still play its old file too.
    void RemoveStale(const std::vector<Job>& jobs) {
        std::set<std::string> wanted;
        for (const Job& job : jobs) wanted.insert(job.file.filename().string());
        std::erase_if(fingerprints, [&](const auto& known) {
            return !wanted.contains(known.first) && (fs::remove(file.parent_path() / known.first), true);
        });
    }

    void Save() const {
        std::ofstream stream(file);
        for (const auto& [name, fingerprint] : fingerprints) stream << name << ' ' << fingerprint << '\n';
    }

private:
    fs::path file;
    std::map<std::string, std::string> fingerprints;
};

void AddJobs(const fs::path& path, const Options& options, const std::string& toolHash, std::vector<Job>& jobs) {
    SoundDefinition definition = ReadDefinition(path);
    std::string fingerprint = Fingerprint(toolHash + definition.source);
    auto add = [&](const std::string& suffix, std::function<Sound()> synthesize) {
        fs::path file = options.folder / (path.stem().string() + suffix + (options.wav ? ".wav" : ".ogg"));
        jobs.push_back({file, fingerprint, std::move(synthesize)});
    };
    if (auto* score = std::get_if<Score>(&definition.content)) {
        if (!options.tracks) add("", [score = *score] { return Synthesize(score); });
        for (const auto& [name, track] : score->tracks) {
            if (options.tracks) add("." + name, [score = *score, name = name] { return Synthesize(score, name); });
        }
        return;
    }
    const Patch& patch = std::get<Patch>(definition.content);
    if (patch.variations == 0) add("", [patch] { return Synthesize(patch, 0); });
    for (int variation = 1; variation <= patch.variations; ++variation) {
        add("-" + std::to_string(variation), [patch, variation] { return Synthesize(patch, variation); });
    }
}

// Renders on all cores and returns how many files failed.
int Render(const std::vector<Job>& jobs, const Options& options, FingerprintCache& cache) {
    std::atomic<size_t> next = 0;
    std::atomic<int> failed = 0;
    std::mutex mutex;
    auto work = [&] {
        for (size_t index = next++; index < jobs.size(); index = next++) {
            const Job& job = jobs[index];
            try {
                Sound sound = job.synthesize();
                (options.wav ? WriteWav : WriteOgg)(sound, job.file);
                std::lock_guard lock(mutex);
                cache.Add(job);
            } catch (const std::exception& error) {
                std::fprintf(stderr, "%s: %s\n", job.file.filename().c_str(), error.what());
                ++failed;
            }
        }
    };
    std::vector<std::jthread> workers(std::max(1u, std::thread::hardware_concurrency()));
    for (std::jthread& worker : workers) worker = std::jthread(work);
    workers.clear();   // joins the threads
    return failed;
}

}   // namespace

int main(int argc, char** argv) try {
    Options options = ParseOptions(argc, argv);
    fs::create_directories(options.folder);
    FingerprintCache cache(options.folder);
    // Hash the executable, since a change to it affects every sound. Without /proc, use --all after a change.
    std::string toolHash = fs::exists("/proc/self/exe") ? Fingerprint(ReadFile("/proc/self/exe")) : "";

    std::vector<Job> jobs;
    int failed = 0;
    for (const fs::path& path : options.inputs) {
        try {
            AddJobs(path, options, toolHash, jobs);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s: %s\n", path.c_str(), error.what());
            ++failed;
        }
    }
    if (options.tidy && !failed) cache.RemoveStale(jobs);
    if (!options.all) std::erase_if(jobs, [&](const Job& job) { return cache.IsUpToDate(job); });
    int unrendered = Render(jobs, options, cache);
    cache.Save();
    std::printf("%zu files rendered\n", jobs.size() - unrendered);
    return failed + unrendered ? 1 : 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 2;
}
