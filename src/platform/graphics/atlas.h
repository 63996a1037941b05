#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/base/math.h"

namespace engine {

// One picture that the build cut out of a drawing: the whole drawing ("Enemies/Worker1") or one of its moving parts
// ("Enemies/Worker1/wing-left"). Measured in world units, menus and the battle's display in canvas units; y up.
struct Picture {
    // Borders that keep their size when the picture is stretched.
    struct Borders {
        float left = 0, top = 0, right = 0, bottom = 0;
    };

    std::string name;
    int page = 0;            // its place in Atlas::Pages
    Box texture;             // shares of the page, 0 to 1; min is the upper left corner
    Box bounds;              // what the texture covers, seen from the pivot about which the picture turns
    Vec2 offset;             // a part's pivot, seen from the whole drawing's: there a template places the part
    Borders borders;         // all 0: not a nine-slice
    bool onCanvas = false;   // measured in canvas units
    bool hidden = false;     // a part that shows only now and then, such as the glow before a shot
};

// A texture's worth of pictures.
struct Page {
    std::string atlas;   // "Battle": the pages of one atlas are wanted together
    std::filesystem::path file;
    int width = 0, height = 0;
};

// All pictures of the game by name. Reading the index takes milliseconds and no pixels.
class Atlas {
public:
    Atlas() = default;
    // Throws DataFault for a missing or damaged file, with its path.
    explicit Atlas(const std::filesystem::path& folder);

    // Without regard to case; none if there is no such picture.
    const Picture* Find(std::string_view name) const;
    // The moving parts of a drawing, from the back to the front.
    std::vector<const Picture*> PartsOf(std::string_view drawing) const;
    const std::vector<Picture>& Pictures() const { return pictures; }
    const std::vector<Page>& Pages() const { return pages; }

private:
    void ReadIndex(const std::filesystem::path& file);

    std::vector<Picture> pictures;
    std::vector<Page> pages;
    std::unordered_map<std::string, size_t> places;   // in pictures, by folded name
};

// Reads a page strip by strip from its top: fresh memory for a whole one would cost more time than reading it, and
// a strip's time doesn't show in a frame.
class PageReader {
public:
    // This and Next throw DataFault for a missing or damaged file, with its path.
    explicit PageReader(const Page& page);

    // False behind the last strip.
    bool Next();
    int Row() const { return row; }   // the strip's first
    int RowCount() const { return rowCount; }
    // From the upper left, row by row: red, green, blue, alpha, premultiplied.
    const uint8_t* Texels() const { return reinterpret_cast<const uint8_t*>(texels.data()); }

private:
    Page page;
    std::ifstream stream;
    std::vector<char> packed, texels;
    int row = 0, rowCount = 0;
};

}   // namespace engine
