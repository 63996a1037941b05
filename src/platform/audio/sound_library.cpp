/*
 * Turns a sound name into a file and, for effects, into decoded samples. Variations lists and
 * caches the files for a name, one is picked at random, and Decoded loads it on first use. Preload
 * fills the same entries from another thread, so those are guarded by a mutex and a once flag.
 */
#include "platform/audio/sound_library.h"

#include <stdexcept>

#include "platform/base/log.h"
#include "platform/base/random.h"
#include "platform/io/resources.h"

namespace engine {

std::shared_ptr<const SoundEffect> SoundLibrary::FindEffect(const std::string& name) {
    const std::vector<std::string>& paths = Variations("Sounds/", name);
    if (paths.empty()) return nullptr;
    const std::string& path = Random::cosmetic.Pick(paths);
    Entry& entry = Decoded(path);
    // Preload stores errors without logging them, so a broken effect is reported when it is first
    // requested.
    if (!entry.error.empty() && !entry.errorLogged) {
        entry.errorLogged = true;
        LogError("cannot play sound " + path + ": " + entry.error);
    }
    return entry.effect;
}

std::filesystem::path SoundLibrary::FindMusic(const std::string& name) {
    const std::vector<std::string>& paths = Variations("Music/", name);
    return paths.empty() ? std::filesystem::path() : FindResource(Random::cosmetic.Pick(paths));
}

const std::vector<std::string>& SoundLibrary::Variations(const std::string& folder, const std::string& name) {
    auto [found, added] = variations.try_emplace(folder + name);
    if (added) {
        // An empty list is cached too, so a missing sound is searched for and logged once.
        found->second = List(folder, name);
        if (found->second.empty()) LogError("missing sound " + folder + name + ".ogg");
    }
    return found->second;
}

std::vector<std::string> SoundLibrary::List(const std::string& folder, const std::string& name) {
    std::vector<std::string> paths;
    std::string single = folder + name + ".ogg";
    if (!FindResource(single).empty()) paths.push_back(single);
    for (int number = 1;; ++number) {
        std::string path = folder + name + "-" + std::to_string(number) + ".ogg";
        // Numbering must have no gaps: with -1, -2 and -4 present, -4 is not found.
        if (FindResource(path).empty()) return paths;
        paths.push_back(path);
    }
}

// If two threads request the same effect, the second waits for the first to decode it.
SoundLibrary::Entry& SoundLibrary::Decoded(const std::string& path) {
    Entry* entry;
    {
        std::lock_guard lock(mutex);
        // Map nodes don't move, so the pointer stays valid after unlocking while other entries are
        // added. Decoding outside the lock lets different effects decode at the same time.
        entry = &entries[FoldCase(path)];
    }
    std::call_once(entry->once, [&] {
        try {
            entry->effect = std::make_shared<SoundEffect>(FindResource(path));
        } catch (const std::runtime_error& error) {
            // Catching the error lets call_once finish, so a failed file is not decoded again.
            entry->error = error.what();
        }
    });
    return *entry;
}

void SoundLibrary::Preload(const std::stop_token& stop) {
    for (const std::string& path : ListResources("Sounds")) {
        if (stop.stop_requested()) return;
        if (path.ends_with(".ogg")) Decoded(path);
    }
}

}   // namespace engine
