#include "binder.h"

#include <fstream>
#include <map>
#include <sstream>

#include "packer.h"

namespace fs = std::filesystem;

namespace {

constexpr int border = 2;   // texels around each picture that repeat its edge: neighbours never show

std::string MarkOf(const Plan::AtlasRow& atlas, const std::vector<Entry>& entries) {
    Fingerprint mark;
    mark.Add("2").AddNumber(atlas.side);   // another number when this file packs otherwise
    for (const Entry& entry : entries) {
        mark.Add(entry.work->drawing.cuttings[entry.cutting].name).Add(entry.work->fingerprint);
    }
    return mark.Text();
}

// Tiles go on with their other end, all others with their last row.
int Beyond(int place, int size, bool tiles) { return tiles ? (place + size) % size : std::clamp(place, 0, size - 1); }

void Paste(const Image& image, const Treatment& treatment, Place place, Image& page) {
    for (int y = -border; y < image.height + border; ++y) {
        int row = Beyond(y, image.height, treatment.tilesDown);
        for (int x = -border; x < image.width + border; ++x) {
            page.At(place.x + border + x, place.y + border + y) =
                image.At(Beyond(x, image.width, treatment.tilesAcross), row);
        }
    }
}

// Strips of rows, each after its length in bytes: the game needs memory for one at a time.
std::string Strips(const Image& page) {
    constexpr int stripRows = 64;   // as src/platform/graphics/atlas.cpp reads them
    std::string content;
    for (int row = 0; row < page.height; row += stripRows) {
        int rows = std::min(stripRows, page.height - row);
        std::string strip = Compress(&page.texels[size_t(row) * page.width], size_t(rows) * page.width);
        uint32_t length = strip.size();
        content.append(reinterpret_cast<const char*>(&length), sizeof(length)).append(strip);
    }
    return content;
}

// The line that the game reads: name, page, texels, then everything in units and with y up.
std::string Line(const Entry& entry, const Cut& cut, Place place) {
    const auto& [drawing, treatment, fingerprint] = *entry.work;
    const Cutting& cutting = drawing.cuttings[entry.cutting];
    Vec2 corner = drawing.frame.min + Vec2(cut.left, cut.top) / cutting.texels - cutting.pivot;
    Vec2 size = Vec2(cut.image.width, cut.image.height) / cutting.texels;
    Vec2 offset = cutting.pivot - drawing.cuttings[0].pivot;
    bool sliced = entry.cutting == 0;
    int x = place.x + border, y = place.y + border;
    std::ostringstream line;
    line << cutting.name << ' ' << place.page;
    for (int texel : {x, y, x + cut.image.width, y + cut.image.height}) line << ' ' << texel;
    for (float edge : {corner.x, -corner.y - size.y, corner.x + size.x, -corner.y, offset.x, -offset.y}) {
        line << ' ' << edge / treatment.unit + 0.0f;
    }
    line << ' ' << treatment.onCanvas;
    for (float edge : {drawing.left, drawing.top, drawing.right, drawing.bottom}) {
        line << ' ' << (sliced ? edge / treatment.unit : 0);
    }
    line << '\n';
    return line.str();
}

}   // namespace

bool Binder::Stands(const Plan::AtlasRow& atlas, const std::vector<Entry>& entries) const {
    std::ifstream stream(folder / (atlas.name + ".atlas"));
    std::string line;
    if (!std::getline(stream, line) || line != MarkOf(atlas, entries)) return false;
    while (std::getline(stream, line) && line.starts_with("page ")) {
        std::istringstream words(line.substr(5));
        std::string page;
        words >> page;
        if (!fs::exists(folder / page)) return false;
    }
    return true;
}

// Pictures that look alike share their texels: a drawing with a single part, plates that no damage changes.
void Binder::Bind(const Plan::AtlasRow& atlas, const std::vector<Entry>& entries) const {
    std::vector<Cut> cuts;
    std::map<std::string, size_t> known;   // by the texels' fingerprint, in sizes
    std::vector<Size> sizes;
    std::vector<size_t> rectangles;   // for each entry, in sizes
    const Work* opened = nullptr;
    std::vector<Cut> drawing;
    for (const Entry& entry : entries) {
        if (entry.work != opened) drawing = store.Load(*entry.work);
        opened = entry.work;
        Cut cut = std::move(drawing[entry.cutting]);
        Fingerprint look;
        look.AddNumber(cut.image.width).AddNumber(entry.work->treatment.tilesDown);
        look.AddNumber(entry.work->treatment.tilesAcross);
        look.Add({reinterpret_cast<const char*>(cut.image.texels.data()), cut.image.texels.size() * 4});
        auto [place, fresh] = known.try_emplace(look.Text(), sizes.size());
        if (fresh) sizes.push_back({cut.image.width + 2 * border, cut.image.height + 2 * border});
        rectangles.push_back(place->second);
        cuts.push_back(std::move(cut));
    }
    Packing packing = Pack(sizes, atlas.side);
    std::vector<Image> pages;
    for (Size page : packing.pages) pages.emplace_back(page.width, page.height);
    std::string index = MarkOf(atlas, entries) + "\n", lines;
    for (size_t number = 0; number < entries.size(); ++number) {
        Place place = packing.places[rectangles[number]];
        Paste(cuts[number].image, entries[number].work->treatment, place, pages[place.page]);
        lines += Line(entries[number], cuts[number], place);
    }
    for (size_t number = 0; number < pages.size(); ++number) {
        std::string name = atlas.name + "-" + std::to_string(number + 1) + ".page";
        WriteWhole(folder / name, Strips(pages[number]));
        index += "page " + name + " " + std::to_string(pages[number].width) + " " +
                 std::to_string(pages[number].height) + "\n";
    }
    WriteWhole(folder / (atlas.name + ".atlas"), index + lines);
}
