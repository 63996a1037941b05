/*
 * Checks the art atlases by reading their texels back from the page files: regions are found by
 * name, cut out of their decoded page, and compared or blended with each other. The atlas and its
 * decoded pages are loaded on first use and then shared by the tests. Others write damaged index
 * and page files to a temporary profile and check that the errors name them, or look up resources
 * in a different case.
 */
#include "platform/graphics/atlas.h"

#include <gtest/gtest.h>

#include <cstring>
#include <fstream>
#include <map>

#include "harness/fresh_profile.h"
#include "platform/graphics/page_reader.h"
#include "platform/io/files.h"
#include "platform/io/json.h"
#include "platform/io/resources.h"

namespace fs = std::filesystem;

namespace {

// PageOf copies raw page bytes into an array of these, so the four channels must stay single bytes
// in this order.
struct Texel {
    uint8_t red = 0, green = 0, blue = 0, alpha = 0;
    bool operator==(const Texel&) const = default;
};

struct Image {
    int width = 0, height = 0;
    std::vector<Texel> all;

    Image(int width, int height) : width(width), height(height), all(size_t(width) * height) {}
    Texel& At(int x, int y) { return all[size_t(y) * width + x]; }
};

fs::path ArtFolder() { return FindResource("Art/Menu.atlas").parent_path(); }

const Atlas& Art() {
    static const Atlas atlas(ArtFolder());
    return atlas;
}

// Decodes a page the first time one of its regions is asked for. The region must come from Art(),
// since its page number indexes that atlas. References stay valid while other pages are added,
// because a std::map doesn't move its entries.
Image& PageOf(const AtlasRegion& region) {
    static std::map<int, Image> pages;
    const AtlasPage& page = Art().Pages()[region.page];
    auto [entry, inserted] = pages.try_emplace(region.page, page.width, page.height);
    Image& texels = entry->second;
    if (inserted) {
        // The reader delivers a page in bands of RowCount() rows that start at Row().
        for (PageReader reader(page); reader.Next();) {
            std::memcpy(&texels.At(0, reader.Row()), reader.Texels(), sizeof(Texel) * reader.RowCount() * page.width);
        }
    }
    return texels;
}

// Copies a region's texels out of its page.
Image Extract(const AtlasRegion& region) {
    Image& page = PageOf(region);
    // UVs are fractions of the page. Rounding matters, because 0.25 of 1024 may come out just
    // below 256 and would be cut to 255.
    int left = std::lround(region.uv.min.x * page.width), right = std::lround(region.uv.max.x * page.width);
    int top = std::lround(region.uv.min.y * page.height);
    int bottom = std::lround(region.uv.max.y * page.height);
    Image texels(right - left, bottom - top);
    for (int y = top; y < bottom; ++y) std::copy_n(&page.At(left, y), texels.width, &texels.At(0, y - top));
    return texels;
}

// Colours are premultiplied by alpha, so the upper one is added as it is and only the lower one is
// scaled; 127 rounds the division. Red 128 at alpha 128 over red 255 gives 128 + (255 * 127 + 127)
// / 255 = 255.
void Blend(Texel over, Texel& under) {
    auto blend = [&](uint8_t above, uint8_t& below) { below = above + (below * (255 - over.alpha) + 127) / 255; };
    blend(over.red, under.red), blend(over.green, under.green), blend(over.blue, under.blue);
    blend(over.alpha, under.alpha);
}

// Blends a part onto the canvas at its offset, as a prefab would draw it.
void Draw(const AtlasRegion& part, const AtlasRegion& whole, float texelsPerUnit, Image& canvas) {
    Image texels = Extract(part);
    int left = std::lround((part.offset.x + part.bounds.min.x - whole.bounds.min.x) * texelsPerUnit);
    // Units count upwards and rows downwards, so the top is measured from the upper edge of the
    // whole. With that edge at 1, an offset of 0.25, a part reaching up to 0.5 and 100 texels per
    // unit, it is row 25.
    int top = std::lround((whole.bounds.max.y - part.offset.y - part.bounds.max.y) * texelsPerUnit);
    for (int y = std::max(0, -top); y < texels.height && top + y < canvas.height; ++y) {
        for (int x = std::max(0, -left); x < texels.width && left + x < canvas.width; ++x) {
            Blend(texels.At(x, y), canvas.At(left + x, top + y));
        }
    }
}

// Both images must have the same size, because the first one's length is used for both.
int MaxDifference(const Image& first, const Image& second) {
    int largest = 0;
    for (size_t number = 0; number < first.all.size(); ++number) {
        Texel a = first.all[number], b = second.all[number];
        largest = std::max({largest, std::abs(a.red - b.red), std::abs(a.green - b.green), std::abs(a.blue - b.blue),
                            std::abs(a.alpha - b.alpha)});
    }
    return largest;
}

TEST(Atlas, PartsComposeWholeSprite) {
    for (std::string name : {"Enemies/Worker1", "Enemies/Voodoo", "Ships/Valiant/3", "Drones/Kestrel-2",
                             "Minibosses/Rocketeer-damaged", "Display/boss_shield", "Menu/Tutorial/focus-ring"}) {
        const AtlasRegion* whole = Art().Find(name);
        ASSERT_TRUE(whole) << name;
        Image expected = Extract(*whole), composed(expected.width, expected.height);
        float texelsPerUnit = expected.width / whole->bounds.Size().x;
        for (const AtlasRegion& part : Art().Regions()) {
            // The slash keeps Worker1 from matching the parts of a Worker10. Parts are blended in
            // the order of Regions(), so that order has to run from back to front.
            if (part.name.starts_with(name + "/") && !part.hidden) Draw(part, *whole, texelsPerUnit, composed);
        }
        EXPECT_LE(MaxDifference(expected, composed), 6) << name;
    }
}

TEST(Atlas, HiddenPartsAreRendered) {
    Image glow = Extract(*Art().Find("Enemies/Worker1/charge"));
    EXPECT_GT(glow.At(glow.width / 2, glow.height / 2).alpha, 250);
}

// Filtering samples one texel past the edge when a sprite is rotated or scaled.
TEST(Atlas, EdgePadding) {
    for (const AtlasRegion& region : Art().Regions()) {
        const AtlasPage& page = Art().Pages()[region.page];
        if (page.atlas != "Battle" && page.atlas != "Map1") continue;
        // These two repeat vertically, so past their top edge comes their last row and past their
        // bottom edge the first. The others repeat their own edge row. To the left, both kinds
        // repeat the edge column.
        bool tile = region.name == "Backgrounds/Map1/nebula" || region.name == "Bullets/Enemies/LightBeam";
        Image texels = Extract(region), &all = PageOf(region);
        int left = std::lround(region.uv.min.x * page.width);
        int top = std::lround(region.uv.min.y * page.height);
        int middle = texels.width / 2, last = texels.height - 1;
        EXPECT_EQ(all.At(left + middle, top - 1), texels.At(middle, tile ? last : 0)) << region.name;
        EXPECT_EQ(all.At(left + middle, top + last + 1), texels.At(middle, tile ? 0 : last)) << region.name;
        EXPECT_EQ(all.At(left - 1, top + last / 2), texels.At(0, last / 2)) << region.name;
    }
}

TEST(Atlas, RegionMetrics) {
    const AtlasRegion* popup = Art().Find("menu/parts/POPUP");
    ASSERT_TRUE(popup);
    EXPECT_TRUE(popup->onCanvas);
    EXPECT_EQ(popup->bounds.Size(), Vec2(320, 320));
    EXPECT_EQ(popup->borders.left, 112);
    EXPECT_EQ(popup->borders.bottom, 56);
    const AtlasRegion* tail = Art().Find("Enemies/Worker1/tail");
    ASSERT_TRUE(tail);
    EXPECT_FALSE(tail->onCanvas);
    EXPECT_NEAR(tail->offset.y, 0.143f, 1e-4f);   // behind the body of an enemy that flies down
    EXPECT_FALSE(Art().Find("Enemies/Worker1/"));
}

TEST(Atlas, ErrorsNameCorruptFile) {
    FreshProfile profile;
    fs::path index = profile.folder + "/Few.atlas", pixels = profile.folder + "/Few-1.page";
    auto errorOf = [](auto operation) -> std::string {
        try {
            operation();
        } catch (const DataError& error) {
            return error.what();
        }
        return "none";
    };
    auto open = [&] { Atlas atlas(profile.folder); };
    std::string good = "mark\npage Few-1.page 8 8\nA 0 0 0 4 4 0 0 1 1 0 0 0 0 0 0 0 0 0\n";
    EXPECT_NE(errorOf(open).find(profile.folder), std::string::npos);
    ASSERT_TRUE(WriteFile(index, good));
    // The page file doesn't exist yet, so opening an atlas reads only the index. A missing page is
    // reported once a PageReader needs it.
    EXPECT_EQ(errorOf(open), "none");
    // In turn: too few fields, a page number without a page, a page of width 0, an unknown word,
    // and a name that differs from A only in case.
    for (std::string line : {"B 0 0 0 4 4 0 0 1 1", "B 1 0 0 4 4 0 0 1 1 0 0 0 0 0 0 0 0 0", "page Few-2.page 0 8", "?",
                             "a 0 0 0 4 4 0 0 1 1 0 0 0 0 0 0 0 0 0"}) {
        ASSERT_TRUE(WriteFile(index, good + line + "\n"));
        EXPECT_TRUE(errorOf(open).starts_with(index.string() + ":4: ")) << line << ": " << errorOf(open);
    }
    AtlasPage page{.atlas = "Few", .file = pixels, .width = 8, .height = 8};
    auto read = [&] {
        PageReader reader(page);
        while (reader.Next()) {
        }
    };
    EXPECT_TRUE(errorOf(read).starts_with(pixels.string()));
    for (std::string corrupt : {"", "\xFF\xFF\xFF\xFFwrong", "\x05\0\0\0wrong"}) {
        ASSERT_TRUE(WriteFile(pixels, corrupt));
        EXPECT_TRUE(errorOf(read).starts_with(pixels.string())) << corrupt;
    }
}

TEST(Resources, LookupIgnoresCase) {
    EXPECT_EQ(FindResource("art/ATLASES.txt").filename(), "atlases.txt");
    EXPECT_EQ(FindResource("Art/menu.atlas").filename(), "Menu.atlas");
    EXPECT_TRUE(FindResource("Art").empty());
    EXPECT_TRUE(FindResource("Art/Nothing.svg").empty());
    std::vector<std::string> maps = ListResources("art/backgrounds/Map1");
    ASSERT_EQ(maps.size(), 8u);
    EXPECT_EQ(maps.front(), "Art/Backgrounds/Map1/landmark1.svg");
    // Part of a folder's name must not match as a prefix, or this would list Art/Backgrounds.
    EXPECT_TRUE(ListResources("Art/Background").empty());
}

}   // namespace
