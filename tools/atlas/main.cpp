// Packs the drawings of Resources/Art into the atlases that the game loads.

#include <fcntl.h>
#include <sys/file.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <mutex>
#include <set>
#include <thread>

#include "binder.h"

namespace fs = std::filesystem;

namespace {

// Runs an operation for each number below a count on all cores; the first fault is thrown when all have ended.
template <typename Operation>
void OnAllCores(size_t count, Operation operation) {
    std::atomic<size_t> next = 0;
    std::exception_ptr fault;
    std::mutex guard;
    auto work = [&] {
        for (size_t number = next++; number < count; number = next++) {
            try {
                operation(number);
            } catch (...) {
                std::lock_guard lock(guard);
                if (!fault) fault = std::current_exception();
            }
        }
    };
    std::vector<std::jthread> threads;
    for (unsigned core = 0; core < std::max(1u, std::thread::hardware_concurrency()); ++core) {
        threads.emplace_back(work);
    }
    threads.clear();
    if (fault) std::rethrow_exception(fault);
}

std::vector<fs::path> FindDrawings(const fs::path& source) {
    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(source)) {
        if (entry.path().extension() == ".svg") files.push_back(entry.path());
    }
    std::sort(files.begin(), files.end());
    return files;
}

Work ReadWork(const fs::path& file, const fs::path& source, const Plan& plan) {
    std::string name = file.lexically_relative(source).replace_extension().generic_string();
    if (name.find(' ') != name.npos) throw std::runtime_error(file.string() + ": names have no spaces");
    Work work{ReadDrawing(file, name), plan.For(name), {}};
    if (work.treatment.whole) work.drawing.cuttings.resize(1);
    const auto& [unit, onCanvas, whole, tilesDown, tilesAcross] = work.treatment;
    Fingerprint fingerprint;
    fingerprint.Add("1").Add(work.drawing.text);   // another number when drawings are rendered otherwise
    fingerprint.AddNumber(unit).AddNumber(onCanvas).AddNumber(whole).AddNumber(tilesDown).AddNumber(tilesAcross);
    for (Cutting& cutting : work.drawing.cuttings) {
        cutting.texels = plan.Texels(cutting.name);
        fingerprint.AddNumber(cutting.texels);
    }
    work.fingerprint = fingerprint.Text();
    return work;
}

// What was packed under names that the plan no longer knows.
void RemoveOld(const fs::path& target, const Plan& plan) {
    std::set<std::string> names;
    for (const auto& atlas : plan.Atlases()) names.insert(atlas.name);
    for (const auto& entry : fs::directory_iterator(target)) {
        if (entry.path().extension() == ".atlas" && !names.contains(entry.path().stem())) fs::remove(entry.path());
    }
}

void PackAll(const fs::path& source, const fs::path& target, const fs::path& kept) {
    Plan plan(source / "atlases.txt");
    std::vector<fs::path> files = FindDrawings(source);
    std::vector<Work> works(files.size());
    OnAllCores(files.size(), [&](size_t number) { works[number] = ReadWork(files[number], source, plan); });

    std::vector<std::vector<Entry>> atlases(plan.Atlases().size());
    for (const Work& work : works) {
        for (size_t cutting = 0; cutting < work.drawing.cuttings.size(); ++cutting) {
            atlases[plan.AtlasOf(work.drawing.cuttings[cutting].name)].push_back({&work, cutting});
        }
    }

    Store store(kept);
    Binder binder(store, target);
    std::vector<size_t> changed;
    std::set<const Work*> wanted;
    for (size_t atlas = 0; atlas < atlases.size(); ++atlas) {
        if (binder.Stands(plan.Atlases()[atlas], atlases[atlas])) continue;
        changed.push_back(atlas);
        for (const Entry& entry : atlases[atlas]) wanted.insert(entry.work);
    }
    std::vector<const Work*> queue(wanted.begin(), wanted.end());
    OnAllCores(queue.size(), [&](size_t number) { store.Prepare(*queue[number]); });
    OnAllCores(changed.size(),
               [&](size_t number) { binder.Bind(plan.Atlases()[changed[number]], atlases[changed[number]]); });
    RemoveOld(target, plan);
    if (!changed.empty()) std::printf("Art: %zu of %zu atlases packed\n", changed.size(), atlases.size());
}

// Two builds may run at once; the second finds everything done.
void WaitForOtherBuilds(const fs::path& target) {
    int file = open((target / ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
    if (file >= 0) flock(file, LOCK_EX);   // until this program ends
}

}   // namespace

int main(int count, char** words) {
    if (count != 4) {
        std::fprintf(stderr, "atlas <drawings> <target> <folder for rendered drawings>\n");
        return 2;
    }
    try {
        fs::create_directories(words[2]);
        fs::create_directories(words[3]);
        WaitForOtherBuilds(words[2]);
        PackAll(words[1], words[2], words[3]);
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "%s\n", fault.what());
        return 1;
    }
}
