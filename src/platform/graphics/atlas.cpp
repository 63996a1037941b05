#include "platform/graphics/atlas.h"

#include <lz4.h>

#include <algorithm>
#include <charconv>
#include <fstream>
#include <sstream>

#include "platform/io/files.h"
#include "platform/io/json.h"
#include "platform/io/resources.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

constexpr int stripRows = 64;   // as tools/atlas writes them

// Words between single spaces.
class Words {
public:
    explicit Words(std::string_view line) : rest(line) {}

    std::string_view Next() {
        size_t end = std::min(rest.find(' '), rest.size());
        std::string_view word = rest.substr(0, end);
        rest.remove_prefix(std::min(end + 1, rest.size()));
        return word;
    }
    template <typename Number>
    Number Next() {
        std::string_view word = Next();
        Number number{};
        auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
        if (error != std::errc() || end != word.data() + word.size()) throw DataFault("a number is missing");
        return number;
    }
    Box NextBox() {
        Box box;
        for (float* edge : {&box.min.x, &box.min.y, &box.max.x, &box.max.y}) *edge = Next<float>();
        return box;
    }

private:
    std::string_view rest;
};

Page PageFrom(Words words, const fs::path& index) {
    Page page{.atlas = index.stem().string(), .file = index.parent_path() / words.Next()};
    page.width = words.Next<int>();
    page.height = words.Next<int>();
    if (std::min(page.width, page.height) < 1 || std::max(page.width, page.height) > 8192) {
        throw DataFault("no page has this size");
    }
    return page;
}

Picture PictureFrom(Words words, const std::vector<Page>& pages, size_t firstPage) {
    Picture picture{.name = std::string(words.Next())};
    size_t page = firstPage + words.Next<unsigned>();
    if (page >= pages.size()) throw DataFault("the page is missing");
    picture.page = static_cast<int>(page);
    Vec2 size(pages[page].width, pages[page].height);
    Box texels = words.NextBox();
    picture.texture = {{texels.min.x / size.x, texels.min.y / size.y}, {texels.max.x / size.x, texels.max.y / size.y}};
    picture.bounds = words.NextBox();
    picture.offset.x = words.Next<float>();
    picture.offset.y = words.Next<float>();
    picture.onCanvas = words.Next<int>() != 0;
    picture.hidden = words.Next<int>() != 0;
    for (float* border :
         {&picture.borders.left, &picture.borders.top, &picture.borders.right, &picture.borders.bottom}) {
        *border = words.Next<float>();
    }
    return picture;
}

}   // namespace

Atlas::Atlas(const fs::path& folder) {
    std::error_code none;
    std::vector<fs::path> files;
    for (const auto& entry : fs::directory_iterator(folder, none)) {
        if (entry.path().extension() == ".atlas") files.push_back(entry.path());
    }
    if (files.empty()) throw DataFault(folder.string() + ": no atlas here; build the target art");
    std::sort(files.begin(), files.end());
    for (const fs::path& file : files) ReadIndex(file);
}

// The first line is the build's mark of what the atlas was made from. Then come the pages and the pictures.
void Atlas::ReadIndex(const fs::path& file) {
    std::optional<std::string> text = ReadFile(file);
    if (!text) throw DataFault(file.string() + ": can't be read");
    std::istringstream lines(*text);
    std::string line;
    std::getline(lines, line);
    size_t firstPage = pages.size();
    for (int number = 2; std::getline(lines, line); ++number) {
        try {
            Words words(line);
            if (line.starts_with("page ")) {
                words.Next();
                pages.push_back(PageFrom(words, file));
                continue;
            }
            Picture picture = PictureFrom(words, pages, firstPage);
            if (!places.try_emplace(FoldCase(picture.name), pictures.size()).second) {
                throw DataFault(picture.name + " is there twice");
            }
            pictures.push_back(std::move(picture));
        } catch (const DataFault& fault) {
            throw DataFault(file.string() + ":" + std::to_string(number) + ": " + fault.what());
        }
    }
}

const Picture* Atlas::Find(std::string_view name) const {
    auto place = places.find(FoldCase(name));
    return place == places.end() ? nullptr : &pictures[place->second];
}

std::vector<const Picture*> Atlas::PartsOf(std::string_view drawing) const {
    std::vector<const Picture*> parts;
    std::string folder = FoldCase(drawing) + "/";
    for (const Picture& picture : pictures) {
        if (FoldCase(picture.name).starts_with(folder)) parts.push_back(&picture);
    }
    return parts;
}

PageReader::PageReader(const Page& page)
    : page(page), stream(page.file, std::ios::binary), texels(size_t(4) * page.width * stripRows) {
    if (!stream) throw DataFault(page.file.string() + ": can't be read");
}

// The file holds strips of equal height, the last one may be lower; before each stands its length in bytes.
bool PageReader::Next() {
    row += rowCount;
    rowCount = std::min(stripRows, page.height - row);
    if (rowCount <= 0) return false;
    int size = 4 * page.width * rowCount;
    uint32_t length = 0;
    stream.read(reinterpret_cast<char*>(&length), sizeof(length));
    packed.resize(std::min<uint32_t>(length, LZ4_compressBound(size)));
    stream.read(packed.data(), packed.size());
    if (!stream || LZ4_decompress_safe(packed.data(), texels.data(), packed.size(), size) != size) {
        throw DataFault(page.file.string() + ": damaged; build the target art");
    }
    return true;
}

}   // namespace engine
