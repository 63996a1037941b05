#include "binder.h"

#include <algorithm>
#include <fstream>
#include <map>
#include <sstream>

namespace fs = std::filesystem;

namespace {

constexpr int border = 2;       // texels around each picture that repeat its edge: neighbours never show
constexpr int stripRows = 64;   // as src/platform/graphics/atlas.cpp reads them

std::string MarkOf(const Plan::AtlasRow& atlas, const std::vector<Entry>& entries) {
    Fingerprint mark;
    mark.AddNumber(atlas.side);
    for (const Entry& entry : entries) mark.Add(entry.Wanted().name).Add(entry.work->fingerprint);
    return mark.Text();
}

// Pictures that look alike share their texels: a drawing with a single part, plates that no damage changes.
std::string LookOf(const Cut& cut, const Treatment& treatment) {
    Fingerprint look;
    look.AddNumber(cut.image.width).AddNumber(treatment.tilesDown).AddNumber(treatment.tilesAcross);
    look.Add({reinterpret_cast<const char*>(cut.image.texels.data()), cut.image.texels.size() * 4});
    return look.Text();
}

Packing Arrange(const std::vector<Entry>& entries, const std::vector<Cut>& cuts, int side) {
    std::map<std::string, size_t> known;
    std::vector<size_t> rectangles;   // of each entry
    std::vector<Size> sizes;
    for (size_t number = 0; number < entries.size(); ++number) {
        auto [look, fresh] = known.try_emplace(LookOf(cuts[number], entries[number].work->treatment), sizes.size());
        const Image& image = cuts[number].image;
        if (fresh) sizes.push_back({image.width + 2 * border, image.height + 2 * border});
        rectangles.push_back(look->second);
    }
    Packing packing = Pack(sizes, side);
    std::vector<Place> places;
    for (size_t rectangle : rectangles) {
        const Place& place = packing.places[rectangle];
        places.push_back({place.page, place.x + border, place.y + border});
    }
    packing.places = std::move(places);
    return packing;
}

// Tiles go on with their other end, all others with their last row.
int Beyond(int place, int size, bool tiles) { return tiles ? (place + size) % size : std::clamp(place, 0, size - 1); }

void Paste(const Image& image, const Treatment& treatment, Place place, Image& page) {
    for (int y = -border; y < image.height + border; ++y) {
        int row = Beyond(y, image.height, treatment.tilesDown);
        for (int x = -border; x < image.width + border; ++x) {
            page.At(place.x + x, place.y + y) = image.At(Beyond(x, image.width, treatment.tilesAcross), row);
        }
    }
}

// Strips of rows, each after its length in bytes: the game needs memory for one at a time.
std::string Strips(const Image& page) {
    std::string content;
    for (int row = 0; row < page.height; row += stripRows) {
        int rows = std::min(stripRows, page.height - row);
        std::string strip = Compress(&page.texels[size_t(row) * page.width], size_t(rows) * page.width);
        uint32_t length = strip.size();
        content.append(reinterpret_cast<const char*>(&length), sizeof(length)).append(strip);
    }
    return content;
}

// What the game reads: name, page, edges in the page; then in units and with y up the edges seen from the pivot, the
// pivot seen from the whole drawing's, whether canvas units are
// meant and whether it is hidden at first, and the borders of a nine-slice.
std::string Line(const Entry& entry, const Cut& cut, Place place) {
    const Drawing& drawing = entry.work->drawing;
    const Treatment& treatment = entry.work->treatment;
    const Cutting& cutting = entry.Wanted();
    Vec2 min = drawing.frame.min + Vec2(cut.left, cut.top) / cutting.texels - cutting.pivot;
    Vec2 max = min + Vec2(cut.image.width, cut.image.height) / cutting.texels;
    Vec2 offset = cutting.pivot - drawing.cuttings[0].pivot;
    Borders borders = entry.number == 0 ? drawing.borders : Borders();
    std::ostringstream line;
    line << cutting.name << ' ' << place.page;
    for (int texel : {place.x, place.y, place.x + cut.image.width, place.y + cut.image.height}) line << ' ' << texel;
    for (float edge : {min.x, -max.y, max.x, -min.y, offset.x, -offset.y}) line << ' ' << edge / treatment.unit + 0.0f;
    line << ' ' << treatment.onCanvas << ' ' << cutting.hidden;
    for (float edge : {borders.left, borders.top, borders.right, borders.bottom}) line << ' ' << edge / treatment.unit;
    line << '\n';
    return line.str();
}

}   // namespace

bool Binder::Stands(const Plan::AtlasRow& atlas, const std::vector<Entry>& entries) const {
    std::ifstream stream(folder / (atlas.name + ".atlas"));
    std::string line;
    if (!std::getline(stream, line) || line != MarkOf(atlas, entries)) return false;
    for (std::string word, page; stream >> word >> page && word == "page"; std::getline(stream, line)) {
        if (!fs::exists(folder / page)) return false;
    }
    return true;
}

void Binder::Bind(const Plan::AtlasRow& atlas, const std::vector<Entry>& entries) const {
    std::vector<Cut> cuts = Load(entries);
    Packing packing = Arrange(entries, cuts, atlas.side);
    std::vector<Image> pages;
    for (Size page : packing.pages) pages.emplace_back(page.width, page.height);
    std::string lines;
    for (size_t number = 0; number < entries.size(); ++number) {
        Place place = packing.places[number];
        Paste(cuts[number].image, entries[number].work->treatment, place, pages[place.page]);
        lines += Line(entries[number], cuts[number], place);
    }
    std::ostringstream index;
    index << MarkOf(atlas, entries) << '\n';
    for (size_t number = 0; number < pages.size(); ++number) {
        std::string name = atlas.name + "-" + std::to_string(number + 1) + ".page";
        WriteWhole(folder / name, Strips(pages[number]));
        index << "page " << name << ' ' << pages[number].width << ' ' << pages[number].height << '\n';
    }
    WriteWhole(folder / (atlas.name + ".atlas"), index.str() + lines);
}

// The pictures of one drawing stand side by side, so that each drawing is opened once.
std::vector<Cut> Binder::Load(const std::vector<Entry>& entries) const {
    std::vector<Cut> cuts, drawing;
    const Work* opened = nullptr;
    for (const Entry& entry : entries) {
        if (entry.work != opened) drawing = store.Load(*entry.work);
        opened = entry.work;
        cuts.push_back(std::move(drawing[entry.number]));
    }
    return cuts;
}
