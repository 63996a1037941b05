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

// Everything that the rendered drawing depends on, the program too.
std::string FingerprintOf(const Work& work) {
    static const Fingerprint program = Fingerprint().Add(ReadWhole("/proc/self/exe"));
    const auto& [unit, onCanvas, whole, tilesDown, tilesAcross] = work.treatment;
    Fingerprint fingerprint = program;
    fingerprint.Add(work.drawing.text).AddNumber(unit).AddNumber(onCanvas).AddNumber(whole);
    fingerprint.AddNumber(tilesDown).AddNumber(tilesAcross);
    for (const Cutting& cutting : work.drawing.cuttings) fingerprint.AddNumber(cutting.texels);
    return fingerprint.Text();
}

Work ReadWork(const fs::path& file, const fs::path& source, const Plan& plan) {
    std::string name = file.lexically_relative(source).replace_extension().generic_string();
    if (name.find(' ') != name.npos) throw std::runtime_error(file.string() + ": names have no spaces");
    Work work{ReadDrawing(file, name), plan.For(name), {}};
    if (work.treatment.whole) work.drawing.cuttings.resize(1);
    for (Cutting& cutting : work.drawing.cuttings) cutting.texels = plan.Texels(cutting.name);
    work.fingerprint = FingerprintOf(work);
    return work;
}

std::vector<std::vector<Entry>> ShareOut(const std::vector<Work>& works, const Plan& plan) {
    std::vector<std::vector<Entry>> atlases(plan.Atlases().size());
    for (const Work& work : works) {
        for (size_t number = 0; number < work.drawing.cuttings.size(); ++number) {
            atlases[plan.AtlasOf(work.drawing.cuttings[number].name)].push_back({&work, number});
        }
    }
    return atlases;
}

// Atlases that the plan no longer knows, and drawings as they were before they changed.
void RemoveOld(const fs::path& target, const fs::path& kept, const Plan& plan, const std::vector<Work>& works) {
    std::set<std::string> names, fingerprints;
    for (const auto& atlas : plan.Atlases()) names.insert(atlas.name);
    for (const Work& work : works) fingerprints.insert(work.fingerprint);
    for (const auto& entry : fs::directory_iterator(target)) {
        std::string name = entry.path().stem();
        if (entry.path().extension() == ".page") name = name.substr(0, name.rfind('-'));
        if (name != ".lock" && !names.contains(name)) fs::remove(entry.path());
    }
    for (const auto& entry : fs::directory_iterator(kept)) {
        if (!fingerprints.contains(entry.path().filename())) fs::remove(entry.path());
    }
}

void PackAll(const fs::path& source, const fs::path& target, const fs::path& kept) {
    Plan plan(source / "atlases.txt");
    std::vector<fs::path> files = FindDrawings(source);
    std::vector<Work> works(files.size());
    OnAllCores(files.size(), [&](size_t number) { works[number] = ReadWork(files[number], source, plan); });

    Store store(kept);
    Binder binder(store, target);
    auto atlases = ShareOut(works, plan);
    std::vector<size_t> changed;
    std::set<const Work*> wanted;
    for (size_t atlas = 0; atlas < atlases.size(); ++atlas) {
        if (binder.Stands(plan.Atlases()[atlas], atlases[atlas])) continue;
        changed.push_back(atlas);
        for (const Entry& entry : atlases[atlas]) wanted.insert(entry.work);
    }
    if (changed.empty()) return;

    std::vector<const Work*> drawings(wanted.begin(), wanted.end());
    OnAllCores(drawings.size(), [&](size_t number) { store.Prepare(*drawings[number]); });
    OnAllCores(changed.size(),
               [&](size_t number) { binder.Bind(plan.Atlases()[changed[number]], atlases[changed[number]]); });
    RemoveOld(target, kept, plan, works);
    std::printf("%zu of %zu atlases packed\n", changed.size(), atlases.size());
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
