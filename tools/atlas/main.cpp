// Packs the SVG drawings of Resources/Art into the atlases that the game loads.
//
// atlases.txt assigns each region to an atlas (plan.h). Drawings are rasterized in parallel and cached by content hash
// (store.h), and only atlases whose inputs changed are packed again (binder.h). It is our own tool because it goes
// straight from SVG groups to parts with pivots and nine-slice borders, incrementally, within the build.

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

// Calls `callback` for 0 to count - 1 on all cores, then rethrows the first exception, if any.
template <typename Callback>
void ParallelFor(size_t count, Callback callback) {
    std::atomic<size_t> next = 0;
    std::exception_ptr error;
    std::mutex mutex;
    auto worker = [&] {
        for (size_t i = next++; i < count; i = next++) {
            try {
                callback(i);
            } catch (...) {
                std::lock_guard lock(mutex);
                if (!error) error = std::current_exception();
            }
        }
    };
    std::vector<std::jthread> threads;
    for (unsigned core = 0; core < std::max(1u, std::thread::hardware_concurrency()); ++core) {
        threads.emplace_back(worker);
    }
    threads.clear();
    if (error) std::rethrow_exception(error);
}

std::vector<fs::path> FindDrawings(const fs::path& artFolder) {
    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(artFolder)) {
        if (entry.path().extension() == ".svg") files.push_back(entry.path());
    }
    std::sort(files.begin(), files.end());
    return files;
}

// Hashes everything that the rasterized drawing depends on, including this executable.
std::string FingerprintOf(const Source& source) {
    static const Fingerprint program = Fingerprint().Add(ReadFile("/proc/self/exe"));
    const auto& [unit, onCanvas, whole, tilesVertically, tilesHorizontally] = source.settings;
    Fingerprint fingerprint = program;
    fingerprint.Add(source.drawing.text).AddNumber(unit).AddNumber(onCanvas).AddNumber(whole);
    fingerprint.AddNumber(tilesVertically).AddNumber(tilesHorizontally);
    for (const Region& region : source.drawing.regions) fingerprint.AddNumber(region.texelsPerPixel);
    return fingerprint.Hex();
}

Source ReadSource(const fs::path& file, const fs::path& artFolder, const AtlasRules& rules) {
    std::string name = file.lexically_relative(artFolder).replace_extension().generic_string();
    if (name.find(' ') != name.npos) throw std::runtime_error(file.string() + ": the name must not contain spaces");
    Source source{ReadDrawing(file, name), rules.SettingsFor(name), {}};
    if (source.settings.whole) source.drawing.regions.resize(1);
    for (Region& region : source.drawing.regions) region.texelsPerPixel = rules.TexelsPerPixel(region.name);
    source.fingerprint = FingerprintOf(source);
    return source;
}

std::vector<std::vector<Entry>> AssignToAtlases(const std::vector<Source>& sources, AtlasRules& rules) {
    std::vector<std::vector<Entry>> atlases;
    for (const Source& source : sources) {
        for (size_t i = 0; i < source.drawing.regions.size(); ++i) {
            size_t atlas = rules.AtlasOf(source.drawing.regions[i].name, source.drawing.regions[0].name);
            atlases.resize(rules.Atlases().size());
            atlases[atlas].push_back({&source, i});
        }
    }
    return atlases;
}

// Removes atlases that are no longer configured, and stale cache entries.
void RemoveStale(const fs::path& target, const fs::path& cacheFolder, const AtlasRules& rules,
                 const std::vector<Source>& sources) {
    std::set<std::string> names, fingerprints;
    for (const auto& atlas : rules.Atlases()) names.insert(atlas.name);
    for (const Source& source : sources) fingerprints.insert(source.fingerprint);
    for (const auto& entry : fs::directory_iterator(target)) {
        std::string name = entry.path().stem();
        if (entry.path().extension() == ".page") name = name.substr(0, name.rfind('-'));
        if (name != ".lock" && !names.contains(name)) fs::remove(entry.path());
    }
    for (const auto& entry : fs::directory_iterator(cacheFolder)) {
        if (!fingerprints.contains(entry.path().filename())) fs::remove(entry.path());
    }
}

void PackAll(const fs::path& artFolder, const fs::path& target, const fs::path& cacheFolder) {
    AtlasRules rules(artFolder / "atlases.txt");
    std::vector<fs::path> files = FindDrawings(artFolder);
    std::vector<Source> sources(files.size());
    ParallelFor(files.size(), [&](size_t i) { sources[i] = ReadSource(files[i], artFolder, rules); });

    RasterCache cache(cacheFolder);
    AtlasWriter writer(cache, target);
    auto atlases = AssignToAtlases(sources, rules);
    std::vector<size_t> changed;
    std::set<const Source*> needed;
    for (size_t atlas = 0; atlas < atlases.size(); ++atlas) {
        if (atlases[atlas].empty() || writer.IsUpToDate(rules.Atlases()[atlas], atlases[atlas])) continue;
        changed.push_back(atlas);
        for (const Entry& entry : atlases[atlas]) needed.insert(entry.source);
    }
    if (changed.empty()) return;

    std::vector<const Source*> drawings(needed.begin(), needed.end());
    ParallelFor(drawings.size(), [&](size_t i) { cache.Prepare(*drawings[i]); });
    ParallelFor(changed.size(), [&](size_t i) { writer.Write(rules.Atlases()[changed[i]], atlases[changed[i]]); });
    RemoveStale(target, cacheFolder, rules, sources);
    std::printf("%zu of %zu atlases packed\n", changed.size(), atlases.size());
}

// Two builds may run at once; the second waits and then finds everything up to date.
void WaitForOtherBuilds(const fs::path& target) {
    int file = open((target / ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
    if (file >= 0) flock(file, LOCK_EX);   // held until the process exits
}

}   // namespace

int main(int argc, char** argv) {
    if (argc != 4) {
        std::fprintf(stderr, "usage: atlas <SVG folder> <output folder> <cache folder>\n");
        return 2;
    }
    try {
        fs::create_directories(argv[2]);
        fs::create_directories(argv[3]);
        WaitForOtherBuilds(argv[2]);
        PackAll(argv[1], argv[2], argv[3]);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
