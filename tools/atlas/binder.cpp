// Writes one atlas: merges identical images, packs them (packer.cpp), copies them into pages with an extruded border,
// and writes the LZ4-compressed pages and a text index. The index starts with a hash of all inputs, so an unchanged
// atlas is skipped.

#include "binder.h"

#include <algorithm>
#include <bit>
#include <fstream>
#include <map>
#include <sstream>

namespace fs = std::filesystem;

namespace {

constexpr int border = 2;       // extruded texels around each image, against bleeding
constexpr int stripRows = 64;   // must match src/platform/graphics/atlas.cpp

std::string HashInputs(const AtlasRules::AtlasInfo& atlas, const std::vector<Entry>& entries) {
    Fingerprint hash;
    hash.AddNumber(atlas.maxSize);
    for (const Entry& entry : entries) hash.Add(entry.GetRegion().name).Add(entry.source->fingerprint);
    return hash.Hex();
}

// Identical images share their texels, such as a drawing and its only part, or parts that damage doesn't change.
std::string HashImage(const Raster& raster, const ImportSettings& settings) {
    Fingerprint hash;
    hash.AddNumber(raster.image.width).AddNumber(settings.tilesVertically).AddNumber(settings.tilesHorizontally);
    hash.Add({reinterpret_cast<const char*>(raster.image.texels.data()), raster.image.texels.size() * 4});
    return hash.Hex();
}

Packing Arrange(const std::vector<Entry>& entries, const std::vector<Raster>& rasters, int maxSize) {
    std::map<std::string, size_t> known;
    std::vector<size_t> rectangles;   // index into `sizes` for each entry
    std::vector<Size> sizes;
    for (size_t i = 0; i < entries.size(); ++i) {
        auto [found, inserted] = known.try_emplace(HashImage(rasters[i], entries[i].source->settings), sizes.size());
        const Image& image = rasters[i].image;
        if (inserted) sizes.push_back({image.width + 2 * border, image.height + 2 * border});
        rectangles.push_back(found->second);
    }
    Packing packing = Pack(sizes, maxSize);
    std::vector<Placement> placements;
    for (size_t rectangle : rectangles) {
        const Placement& placement = packing.placements[rectangle];
        placements.push_back({placement.page, placement.x + border, placement.y + border});
    }
    packing.placements = std::move(placements);
    return packing;
}

// Maps a border coordinate into the image: wraps for tiling images, clamps for the others.
int WrapOrClamp(int coord, int size, bool tiles) {
    return tiles ? (coord + size) % size : std::clamp(coord, 0, size - 1);
}

void Blit(const Image& image, const ImportSettings& settings, Placement placement, Image& page) {
    for (int y = -border; y < image.height + border; ++y) {
        int row = WrapOrClamp(y, image.height, settings.tilesVertically);
        for (int x = -border; x < image.width + border; ++x) {
            page.At(placement.x + x, placement.y + y) =
                image.At(WrapOrClamp(x, image.width, settings.tilesHorizontally), row);
        }
    }
}

// Compresses a page in strips of rows, each prefixed by its byte length, so the game can decode one at a time.
std::string CompressStrips(const Image& page) {
    std::string content;
    for (int row = 0; row < page.height; row += stripRows) {
        int rows = std::min(stripRows, page.height - row);
        std::string strip = Compress(&page.texels[size_t(row) * page.width], size_t(rows) * page.width);
        uint32_t length = strip.size();
        content.append(reinterpret_cast<const char*>(&length), sizeof(length)).append(strip);
    }
    return content;
}

// Whether the rows between the upper and the lower border (in texels) have no transparent texel.
bool IsOpaque(const Image& image, float upper, float lower) {
    const auto rowAt = [&](float y) { return image.texels.begin() + std::lround(y) * image.width; };
    return std::all_of(rowAt(upper), rowAt(float(image.height) - lower),
                       [](auto texel) { return std::bit_cast<uint32_t>(texel) >> 24 == 255; });
}

// One line of the index: name, page and texel rectangle; then, in units with y up, the bounds relative to the pivot and
// the pivot relative to the whole drawing's; the canvas-units and hidden flags; the nine-slice borders; the opaque flag.
std::string IndexLine(const Entry& entry, const Raster& raster, Placement placement) {
    const Drawing& drawing = entry.source->drawing;
    const ImportSettings& settings = entry.source->settings;
    const Region& region = entry.GetRegion();
    Vec2 min = drawing.viewBox.min + Vec2(raster.left, raster.top) / region.texelsPerPixel - region.pivot;
    Vec2 max = min + Vec2(raster.image.width, raster.image.height) / region.texelsPerPixel;
    Vec2 offset = region.pivot - drawing.regions[0].pivot;
    Borders borders = entry.regionIndex == 0 ? drawing.borders : Borders();
    std::ostringstream line;
    line << region.name << ' ' << placement.page;
    for (int texel : {placement.x, placement.y, placement.x + raster.image.width, placement.y + raster.image.height})
        line << ' ' << texel;
    for (float edge : {min.x, -max.y, max.x, -min.y, offset.x, -offset.y}) line << ' ' << edge / settings.unit + 0.0f;
    line << ' ' << settings.onCanvas << ' ' << region.hidden;
    for (float edge : {borders.left, borders.top, borders.right, borders.bottom}) line << ' ' << edge / settings.unit;
    const float scale = region.texelsPerPixel;
    line << ' ' << IsOpaque(raster.image, borders.top * scale, borders.bottom * scale) << '\n';
    return line.str();
}

}   // namespace

bool AtlasWriter::IsUpToDate(const AtlasRules::AtlasInfo& atlas, const std::vector<Entry>& entries) const {
    std::ifstream stream(folder / (atlas.name + ".atlas"));
    std::string line;
    if (!std::getline(stream, line) || line != HashInputs(atlas, entries)) return false;
    for (std::string word, page; stream >> word >> page && word == "page"; std::getline(stream, line)) {
        if (!fs::exists(folder / page)) return false;
    }
    return true;
}

void AtlasWriter::Write(const AtlasRules::AtlasInfo& atlas, const std::vector<Entry>& entries) const {
    std::vector<Raster> rasters = Load(entries);
    Packing packing = Arrange(entries, rasters, atlas.maxSize);
    std::vector<Image> pages;
    for (Size page : packing.pages) pages.emplace_back(page.width, page.height);
    std::string lines;
    for (size_t i = 0; i < entries.size(); ++i) {
        Placement placement = packing.placements[i];
        Blit(rasters[i].image, entries[i].source->settings, placement, pages[placement.page]);
        lines += IndexLine(entries[i], rasters[i], placement);
    }
    std::ostringstream index;
    index << HashInputs(atlas, entries) << '\n';
    for (size_t page = 0; page < pages.size(); ++page) {
        std::string name = atlas.name + "-" + std::to_string(page + 1) + ".page";
        WriteFileAtomically(folder / name, CompressStrips(pages[page]));
        index << "page " << name << ' ' << pages[page].width << ' ' << pages[page].height << '\n';
    }
    WriteFileAtomically(folder / (atlas.name + ".atlas"), index.str() + lines);
}

// The entries of one drawing are adjacent, so each drawing is loaded once.
std::vector<Raster> AtlasWriter::Load(const std::vector<Entry>& entries) const {
    std::vector<Raster> rasters, drawing;
    const Source* loaded = nullptr;
    for (const Entry& entry : entries) {
        if (entry.source != loaded) drawing = cache.Load(*entry.source);
        loaded = entry.source;
        rasters.push_back(std::move(drawing[entry.regionIndex]));
    }
    return rasters;
}
