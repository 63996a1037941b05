#include "platform/graphics/atlas.h"

#include <algorithm>
#include <charconv>
#include <sstream>

#include "platform/io/files.h"
#include "platform/io/json.h"
#include "platform/io/resources.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

// Splits a line at single spaces.
class Tokenizer {
public:
    explicit Tokenizer(std::string_view line) : rest(line) {}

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
        if (error != std::errc() || end != word.data() + word.size()) throw DataError("expected a number");
        return number;
    }
    Rect NextRect() {
        Rect rect;
        for (float* edge : {&rect.min.x, &rect.min.y, &rect.max.x, &rect.max.y}) *edge = Next<float>();
        return rect;
    }

private:
    std::string_view rest;
};

AtlasPage ParsePage(Tokenizer words, const fs::path& index) {
    AtlasPage page{.atlas = index.stem().string(), .file = index.parent_path() / words.Next()};
    page.width = words.Next<int>();
    page.height = words.Next<int>();
    if (std::min(page.width, page.height) < 1 || std::max(page.width, page.height) > 8192) {
        throw DataError("invalid page size");
    }
    return page;
}

AtlasRegion ParseRegion(Tokenizer words, const std::vector<AtlasPage>& pages, size_t firstPage) {
    AtlasRegion region{.name = std::string(words.Next())};
    size_t page = firstPage + words.Next<unsigned>();
    if (page >= pages.size()) throw DataError("page index out of range");
    region.page = static_cast<int>(page);
    Vec2 size(pages[page].width, pages[page].height);
    Rect texels = words.NextRect();
    region.uv = {{texels.min.x / size.x, texels.min.y / size.y}, {texels.max.x / size.x, texels.max.y / size.y}};
    region.bounds = words.NextRect();
    region.offset.x = words.Next<float>();
    region.offset.y = words.Next<float>();
    region.onCanvas = words.Next<int>() != 0;
    region.hidden = words.Next<int>() != 0;
    for (float* border : {&region.borders.left, &region.borders.top, &region.borders.right, &region.borders.bottom}) {
        *border = words.Next<float>();
    }
    region.opaque = words.Next<int>() != 0;
    return region;
}

}   // namespace

Atlas::Atlas(const fs::path& folder) {
    std::error_code ignored;
    std::vector<fs::path> files;
    for (const auto& entry : fs::directory_iterator(folder, ignored)) {
        if (entry.path().extension() == ".atlas") files.push_back(entry.path());
    }
    if (files.empty()) throw DataError(folder.string() + ": no atlas found; build the 'art' target");
    std::sort(files.begin(), files.end());
    for (const fs::path& file : files) ReadIndex(file);
}

// The first line is the build's fingerprint of the source art. Pages and regions follow, one per line.
void Atlas::ReadIndex(const fs::path& file) {
    std::optional<std::string> text = ReadFile(file);
    if (!text) throw DataError(file.string() + ": cannot read file");
    std::istringstream lines(*text);
    std::string line;
    std::getline(lines, line);
    size_t firstPage = pages.size();
    for (int lineNumber = 2; std::getline(lines, line); ++lineNumber) {
        try {
            Tokenizer words(line);
            if (line.starts_with("page ")) {
                words.Next();
                pages.push_back(ParsePage(words, file));
                continue;
            }
            AtlasRegion region = ParseRegion(words, pages, firstPage);
            if (!indexByName.try_emplace(FoldCase(region.name), regions.size()).second) {
                throw DataError("duplicate region " + region.name);
            }
            regions.push_back(std::move(region));
        } catch (const DataError& error) {
            throw DataError(file.string() + ":" + std::to_string(lineNumber) + ": " + error.what());
        }
    }
}

const AtlasRegion* Atlas::Find(std::string_view name) const {
    auto found = indexByName.find(FoldCase(name));
    return found == indexByName.end() ? nullptr : &regions[found->second];
}

std::vector<const AtlasRegion*> Atlas::PartsOf(std::string_view drawing) const {
    std::vector<const AtlasRegion*> parts;
    const std::string folder = FoldCase(drawing) + "/";
    for (auto entry = indexByName.lower_bound(folder); entry != indexByName.end() && entry->first.starts_with(folder);
         ++entry)
        parts.push_back(&regions[entry->second]);
    std::ranges::sort(parts);   // into the order of the file
    return parts;
}

}   // namespace engine
