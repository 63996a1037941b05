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
    "render [--wav] [--all] [--tracks] [--tidy] TEXT... FOLDER\n"
    "Renders patches and scores to FOLDER, those that changed since the last time.\n"
    "  --wav     writes WAV files in place of OGG\n"
    "  --all     renders the unchanged ones too\n"
    "  --tracks  writes each track of a score by itself, to judge the balance\n"
    "  --tidy    removes what it once rendered there from other texts\n";

struct Order {
    std::vector<fs::path> texts;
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
    std::function<Sound()> perform;
};

Order ReadOrder(int count, char** words) {
    Order order;
    for (int index = 1; index < count; ++index) {
        std::string word = words[index];
        if (word == "--wav") order.wav = true;
        else if (word == "--all") order.all = true;
        else if (word == "--tracks") order.tracks = true;
        else if (word == "--tidy") order.tidy = true;
        else order.texts.push_back(word);
    }
    if (order.texts.size() < 2) throw std::invalid_argument(usage);
    order.folder = order.texts.back();
    order.texts.pop_back();
    return order;
}

std::string Fingerprint(const std::string& text) {
    uint64_t hash = 0xCBF29CE484222325u;
    for (unsigned char letter : text) hash = (hash ^ letter) * 0x100000001B3u;
    char written[17];
    std::snprintf(written, sizeof written, "%016llx", static_cast<unsigned long long>(hash));
    return written;
}

// What each file was rendered from, kept beside the files.
class Memory {
public:
    explicit Memory(const fs::path& folder) : file(folder / ".fingerprints") {
        std::ifstream stream(file);
        for (std::string name, fingerprint; stream >> name >> fingerprint;) fingerprints[name] = fingerprint;
    }

    bool Knows(const Job& job) const {
        auto found = fingerprints.find(job.file.filename().string());
        return found != fingerprints.end() && found->second == job.fingerprint && fs::exists(job.file);
    }

    void Add(const Job& job) { fingerprints[job.file.filename().string()] = job.fingerprint; }

    // A sound that got variations would else go on playing from its old file too.
    void Tidy(const std::vector<Job>& jobs) {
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

void AddJobs(const fs::path& path, const Order& order, const std::string& tool, std::vector<Job>& jobs) {
    Text text = ReadText(path);
    std::string fingerprint = Fingerprint(tool + text.source);
    auto add = [&](const std::string& ending, std::function<Sound()> perform) {
        fs::path file = order.folder / (path.stem().string() + ending + (order.wav ? ".wav" : ".ogg"));
        jobs.push_back({file, fingerprint, std::move(perform)});
    };
    if (auto* score = std::get_if<Score>(&text.content)) {
        if (!order.tracks) add("", [score = *score] { return Perform(score); });
        for (const auto& [name, track] : score->tracks) {
            if (order.tracks) add("." + name, [score = *score, name = name] { return Perform(score, name); });
        }
        return;
    }
    const Patch& patch = std::get<Patch>(text.content);
    if (patch.variations == 0) add("", [patch] { return Perform(patch, 0); });
    for (int variation = 1; variation <= patch.variations; ++variation) {
        add("-" + std::to_string(variation), [patch, variation] { return Perform(patch, variation); });
    }
}

// Renders on all cores and returns how many files failed.
int Render(const std::vector<Job>& jobs, const Order& order, Memory& memory) {
    std::atomic<size_t> next = 0;
    std::atomic<int> failed = 0;
    std::mutex mutex;
    auto work = [&] {
        for (size_t index = next++; index < jobs.size(); index = next++) {
            const Job& job = jobs[index];
            try {
                Sound sound = job.perform();
                (order.wav ? WriteWav : WriteOgg)(sound, job.file);
                std::lock_guard lock(mutex);
                memory.Add(job);
            } catch (const std::exception& fault) {
                std::fprintf(stderr, "%s: %s\n", job.file.filename().c_str(), fault.what());
                ++failed;
            }
        }
    };
    std::vector<std::jthread> workers(std::max(1u, std::thread::hardware_concurrency()));
    for (std::jthread& worker : workers) worker = std::jthread(work);
    workers.clear();   // waits for them
    return failed;
}

}   // namespace

int main(int count, char** words) try {
    Order order = ReadOrder(count, words);
    fs::create_directories(order.folder);
    Memory memory(order.folder);
    // A changed synthesizer changes every sound. Elsewhere than on Linux use --all after changing it.
    std::string tool = fs::exists("/proc/self/exe") ? Fingerprint(ReadFile("/proc/self/exe")) : "";

    std::vector<Job> jobs;
    int failed = 0;
    for (const fs::path& path : order.texts) {
        try {
            AddJobs(path, order, tool, jobs);
        } catch (const std::exception& fault) {
            std::fprintf(stderr, "%s: %s\n", path.c_str(), fault.what());
            ++failed;
        }
    }
    if (order.tidy && !failed) memory.Tidy(jobs);
    if (!order.all) std::erase_if(jobs, [&](const Job& job) { return memory.Knows(job); });
    int unrendered = Render(jobs, order, memory);
    memory.Save();
    std::printf("%zu files rendered\n", jobs.size() - unrendered);
    return failed + unrendered ? 1 : 0;
} catch (const std::exception& fault) {
    std::fprintf(stderr, "%s\n", fault.what());
    return 2;
}
