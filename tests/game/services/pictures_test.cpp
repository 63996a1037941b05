/*
 * Follows pictures and encoded values from raw bytes to what is shown. The first tests cover the
 * text encodings and the decoding of picture files, including damaged input. The download tests
 * replace the web with a function that counts requests, so that the queue and the cache can be
 * judged by numbers. The last one shows flags and reads the colours back from a screenshot.
 */
#include <gtest/gtest.h>

#include "game/services/online/avatar.h"
#include "game/services/online/context.h"
#include "game/services/online/flag_manager.h"
#include "game/services/online/string_compressor.h"
#include "game/services/online/utils_function.h"
#include "harness/world.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/texture.h"
#include "platform/graphics/window.h"
#include "platform/io/encoding.h"
#include "platform/io/files.h"
#include "platform/io/resources.h"
#include "platform/net/web.h"

namespace {

using CompressString::StringCompressor;
namespace fs = std::filesystem;

std::string PictureFile(const std::string& name) { return ReadFile(FindResource("Pictures/" + name)).value(); }

TEST(EncodingTest, Base64) {
    for (auto [bytes, text] :
         {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foobar", "Zm9vYmFy"}, {"\xFF\xFE", "//4="}}) {
        EXPECT_EQ(Base64Encode(bytes), text);
        EXPECT_EQ(Base64Decode(text), bytes);
    }
    // Padding must be complete and at the end, and line breaks are not skipped.
    for (const char* text : {"Zg", "Zg=", "Z===", "Zg==Zg==", "Zm9\n"}) EXPECT_FALSE(Base64Decode(text)) << text;
}

TEST(EncodingTest, CompressedValuesKeepTheirFormatAndRefuseWrongLengths) {
    EXPECT_TRUE(StringCompressor::CompressString("abc").starts_with("AwAAAB+LCAAAAAAA"));
    for (const std::string& text : {std::string(), std::string("Đại 家"), std::string(300'000, 'x')})
        EXPECT_EQ(StringCompressor::DecompressString(StringCompressor::CompressString(text)), text);

    // Builds a value with a length of the test's choice: four bytes, lowest first, then the gzip
    // data, all in Base64. The array has five elements because the literal ends with a zero, which
    // is left out.
    auto read = [](const char(&length)[5], const std::string& member) {
        return StringCompressor::DecompressString(Base64Encode(std::string(length, 4) + member));
    };
    const std::string member = Gzip("abc");
    // A length of 4 for three bytes of text is accepted, and the gap is filled with a zero. The
    // length 2 below is too short and refused.
    EXPECT_EQ(read("\4\0\0\0", member), std::string("abc\0", 4));
    EXPECT_EQ(read("\1\0\0\0", Gzip("\xFF")), "\uFFFD");
    EXPECT_FALSE(read("\2\0\0\0", member));
    EXPECT_FALSE(read("\xFF\xFF\xFF\xFF", member));
    // This length is 0x7F000000, about two billion, for three bytes of text. It has to be refused
    // even though a slightly larger length is accepted.
    EXPECT_FALSE(read("\0\0\0\x7F", member));
    EXPECT_FALSE(read("\3\0\0\0", member.substr(0, member.size() - 1)));
    EXPECT_FALSE(StringCompressor::DecompressString("AwA="));
}

TEST(PicturesTest, DecodesPngAndJpegAndRefusesDamagedOrHugeOnes) {
    for (const std::string format : {"png", "jpg"}) {
        const std::string file = PictureFile("small." + format);
        std::optional<Image> image = Image::Decode(file);
        ASSERT_TRUE(image) << format;
        EXPECT_EQ(image->width, 8);
        EXPECT_EQ(image->height, 4);
        // JPEG is lossy, so the colour may be off by a little. It has no transparency either, so
        // its alpha is 255.
        EXPECT_NEAR(image->pixels[0], 200, 2);
        EXPECT_EQ(image->pixels[3], format == "png" ? 128 : 255);
        EXPECT_FALSE(Image::Decode(PictureFile("wide." + format)));
        // Tries every cut that removes more than 20 bytes. Adding to `length` instead of
        // subtracting from the size avoids a wrap-around with a tiny file.
        for (size_t length = 0; length + 20 < file.size(); ++length)
            EXPECT_FALSE(Image::Decode(file.substr(0, length)));
    }
}

TEST(PicturesTest, FourDownloadsRunAtOnce) {
    World world;
    int requests = 0;
    Web::SetFake(Web::Fake{.respond = [&](const std::string&) {
        ++requests;
        // An empty result leaves the request unanswered, so the first four keep their places until
        // they time out. Then the other two start, which makes six.
        return std::optional<WebResponse>();
    }});
    for (char name : std::string_view("abcdef")) {
        UtilsFunction::LoadSpriteImageFromUrl(std::string("https://pictures.example/") + name,
                                              Node::Create("Picture")->Add<Sprite>());
    }
    world.Run(1);
    EXPECT_EQ(requests, 4);
    world.Run(Web::defaultTimeout);
    EXPECT_EQ(requests, 6);
}

TEST(PicturesTest, DownloadsThroughTheCacheUntilItExpires) {
    World world;
    int requests = 0;
    Web::SetFake(Web::Fake{.respond = [&](const std::string& url) {
        ++requests;
        return WebResponse{true, url.ends_with("png") ? PictureFile("small.png") : "<html>"};
    }});
    auto load = [&](const std::string& url) {
        auto* sprite = Node::Create("Picture")->Add<Sprite>();
        UtilsFunction::LoadSpriteImageFromUrl(url, sprite);
        world.Run(0.1f);
        return sprite->Region() != nullptr;
    };
    EXPECT_FALSE(load("https://pictures.example/broken"));
    // The address contains "?" and "/../", which must not lead the cached file out of the folder
    // that is listed below.
    const std::string url = "https://pictures.example/a?/../a.png";
    EXPECT_TRUE(load(url));
    // Takes the first entry, which presumes that the unusable answer for "broken" left no file
    // behind.
    const fs::path file = fs::directory_iterator(DataFolder() + "/pictures")->path();
    for (auto [minutes, expected] : {std::pair{1999, 2}, {1999, 2}, {2001, 3}}) {
        // Moves the file's present time back. If loading didn't renew that time, the second round
        // would find the file 3998 minutes old; it still has to come from the cache, while the
        // third round downloads again.
        fs::last_write_time(file, fs::last_write_time(file) - std::chrono::minutes(minutes));
        EXPECT_TRUE(load(url));
        EXPECT_EQ(requests, expected);
    }

    auto* sprite = Node::Create("Avatar")->Add<Sprite>();
    // Even a picture that is already in the cache is refused as an avatar, as are other pictures
    // of the game and an avatar name that isn't accepted.
    for (const std::string& foreign : {url, std::string("Menu/Icons/gift"), std::string("Menu/Avatars/avatar-13")}) {
        ShowAvatar(*sprite, foreign);
        EXPECT_EQ(sprite->PictureName(), "Menu/Avatars/unknown");
    }
}

TEST(PicturesTest, EveryCountryHasAFlagThatIsDrawn) {
    World world;
    auto* sprite = Node::Create("Flag")->Add<Sprite>();
    FlagManager& flags = FlagManager::Instance();
    for (int country = 0; country < static_cast<int>(Country::NONE); ++country)
        EXPECT_TRUE(flags.ShowCountryFlag(*sprite, static_cast<Country>(country))) << country;
    EXPECT_EQ(static_cast<int>(ParseCountry("VN")), 241);
    EXPECT_EQ(flags.GetCountryNane("DE"), "Germany");
    EXPECT_FALSE(flags.ShowCountryFlag(*sprite, ""));

    flags.ShowCountryFlag(*sprite, "jp");
    sprite->SetSize({4, 3});
    World::OpenWindow();
    world.Run(0.1f);
    std::vector<uint8_t> pixels = Window::CaptureScreenshot();
    // Reads the green byte, the second of four, in row 640 of a picture 720 pixels wide. Red has
    // little green and white has much, so one channel tells them apart.
    auto green = [&](int x) { return pixels[(640 * 720 + x) * 4 + 1]; };
    EXPECT_LT(green(360), 60);    // the red disc
    EXPECT_GT(green(140), 240);   // on white
}

}   // namespace
