#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/math.h"

namespace engine {

class Texture;

// An image in the atlas: a whole drawing ("Enemies/Worker1") or one of its moving parts ("Enemies/Worker1/wing-left").
// In world units, or canvas units for menus and the HUD; y up.
struct AtlasRegion {
    // Nine-slice borders, which keep their size when the image is stretched.
    struct Borders {
        float left = 0, top = 0, right = 0, bottom = 0;
    };

    std::string name;
    int page = 0;            // index into Atlas::Pages
    Rect uv;                 // 0 to 1; min is the top left corner
    Rect bounds;             // relative to the pivot
    Vec2 offset;             // a part's pivot relative to the drawing's, i.e. its local position in a prefab
    Borders borders;         // all 0: not a nine-slice
    bool onCanvas = false;   // measured in canvas units
    bool hidden = false;     // a part that is normally off, such as the glow before a shot
    bool opaque = false;     // has no transparent texel between the upper and the lower border

    const Texture* texture = nullptr;   // replaces `page` for a picture made at run time
};

// One texture of an atlas.
struct AtlasPage {
    std::string atlas;   // e.g. "Battle"; the pages of one atlas are used together
    std::filesystem::path file;
    int width = 0, height = 0;
};

// Index of all atlas regions by name. Loading it takes milliseconds and reads no pixels.
class Atlas {
public:
    Atlas() = default;
    // Throws DataError, with the path, if a file is missing or corrupt.
    explicit Atlas(const std::filesystem::path& folder);

    // Case-insensitive. Returns null if not found.
    const AtlasRegion* Find(std::string_view name) const;
    // The moving parts of a drawing, back to front.
    std::vector<const AtlasRegion*> PartsOf(std::string_view drawing) const;
    const std::vector<AtlasRegion>& Regions() const { return regions; }
    const std::vector<AtlasPage>& Pages() const { return pages; }

private:
    void ReadIndex(const std::filesystem::path& file);

    std::vector<AtlasRegion> regions;
    std::vector<AtlasPage> pages;
    std::map<std::string, size_t> indexByName;   // by case-folded name, so a drawing's parts are adjacent
};

}   // namespace engine
