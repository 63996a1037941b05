#include "platform/io/resources.h"

#include <SDL.h>

#include <map>

namespace engine {

namespace fs = std::filesystem;

namespace {

struct Resource {
    std::string path;   // in its original case
    std::string file;
};

using Resources = std::map<std::string, Resource>;   // by case-folded path

bool includesTestResources = false;

fs::path ExecutableFolder() {
    char* text = SDL_GetBasePath();
    if (!text) return fs::current_path();
    fs::path folder = text;
    SDL_free(text);
    return folder;
}

void AddTree(const fs::path& root, Resources& resources) {
    std::error_code error;
    const size_t rootLength = (root / "").native().size();
    for (const auto& entry : fs::recursive_directory_iterator(root, error)) {
        if (!entry.is_regular_file()) continue;
        std::string path = entry.path().native().substr(rootLength);
        resources.try_emplace(FoldCase(path), path, entry.path().native());
    }
}

// The executable is in an installation's bin/, with everything in share/games/<its name>, or in a checkout's
// build/<preset>/.
Resources IndexTrees() {
    Resources resources;
    AddTree(ExecutableFolder() / "../share/games" / fs::read_symlink("/proc/self/exe").filename(), resources);
    if (!resources.empty()) return resources;
    for (fs::path folder = ExecutableFolder();; folder = folder.parent_path()) {
        if (fs::is_directory(folder / "Resources")) {
            AddTree(folder / "Resources", resources);
            AddTree(folder / "build/assets", resources);
            if (includesTestResources) AddTree(folder / "tests/Resources", resources);
            return resources;
        }
        if (folder == folder.parent_path()) return resources;
    }
}

const Resources& All() {
    static const Resources& resources = *new Resources(IndexTrees());   // never destroyed, as the mixer
    return resources;
}

}   // namespace

void IncludeTestResources() { includesTestResources = true; }

fs::path FindResource(std::string_view path) {
    auto found = All().find(FoldCase(path));
    return found == All().end() ? fs::path() : fs::path(found->second.file);
}

std::vector<std::string> ListResources(std::string_view folder) {
    std::string start = FoldCase(folder);
    if (!start.empty() && start.back() != '/') start += '/';
    std::vector<std::string> paths;
    for (auto item = All().lower_bound(start); item != All().end() && item->first.starts_with(start); ++item) {
        paths.push_back(item->second.path);
    }
    return paths;
}

std::string FoldCase(std::string_view text) {
    std::string folded(text);
    for (char& character : folded) {
        if (character >= 'A' && character <= 'Z') character += 'a' - 'A';
    }
    return folded;
}

}   // namespace engine
