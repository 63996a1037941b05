#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <stop_token>
#include <string>
#include <vector>

#include "platform/audio/sound_effect.h"

namespace engine {

// Finds sounds by name and caches decoded effects forever, since they are small in total. A name can have several
// variations (NAME-1, NAME-2, ...), one of which is picked at random each time.
class SoundLibrary {
public:
    // The files for a name in `folder`, which is "Sounds/" or "Music/".
    static std::vector<std::string> List(const std::string& folder, const std::string& name);

    // Returns null, and logs an error once, if the effect is missing or cannot be decoded.
    std::shared_ptr<const SoundEffect> FindEffect(const std::string& name);
    // Empty if there is no such music.
    std::filesystem::path FindMusic(const std::string& name);

    // Decodes all effects. Run it on a background thread so that no frame has to wait for decoding.
    void Preload(const std::stop_token& stop);

private:
    struct Entry {
        std::once_flag once;
        std::shared_ptr<const SoundEffect> effect;
        std::string error;
        bool errorLogged = false;
    };

    const std::vector<std::string>& Variations(const std::string& folder, const std::string& name);
    Entry& Decoded(const std::string& path);

    std::map<std::string, std::vector<std::string>> variations;   // paths by folder and name; main thread only
    std::mutex mutex;
    std::map<std::string, Entry> entries;   // by path
};

}   // namespace engine
