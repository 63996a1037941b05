#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <stop_token>
#include <string>
#include <vector>

#include "platform/audio/effect.h"

namespace engine {

// Finds sounds by name and keeps every effect that was decoded once: all of them together are small.
// A name may stand for several files, NAME-1, NAME-2 ..., of which one is chosen at random each time.
class SoundLibrary {
public:
    // The files behind a name in a folder, "Sounds/" or "Music/".
    static std::vector<std::string> List(const std::string& folder, const std::string& name);

    // None if there is no such effect or if it can't be played; the log then says so once.
    std::shared_ptr<const Effect> FindEffect(const std::string& name);
    // Empty if there is no such music.
    std::filesystem::path FindMusic(const std::string& name);

    // Decodes all effects, on another thread than the game's, so that no frame has to wait for one.
    void Prepare(const std::stop_token& stop);

private:
    struct Entry {
        std::once_flag once;
        std::shared_ptr<const Effect> effect;
        std::string fault;
        bool told = false;
    };

    const std::vector<std::string>& Variations(const std::string& folder, const std::string& name);
    Entry& Decoded(const std::string& path);

    std::map<std::string, std::vector<std::string>> variations;   // paths by folder and name; the game's thread only
    std::mutex mutex;
    std::map<std::string, Entry> entries;   // by path
};

}   // namespace engine
