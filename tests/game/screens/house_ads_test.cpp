/*
 * Checks the house ads from configuration to click: download and cache, rotation, pictures,
 * interstitials, the floating icon, the list of games, the slots fed by a sheet, and the popup
 * stack. The fixture serves everything from a local web server. A test edits config, calls Publish
 * and then Launch, which rebuilds the singletons while files and preferences stay, as between two
 * runs of the game. Simulated time passes with World::Run, but downloads need real time, so they
 * are waited for with Await.
 */
#include <png.h>

#include "game/core/app_settings.h"
#include "game/data/static.h"
#include "game/screens/ads/house/interstitials.h"
#include "game/screens/ads/house/more_games.h"
#include "game/screens/ads/house/sample_popups.h"
#include "game/screens/settings/ui_setting_controller.h"
#include "game/services/monetization/cross_ads_manager.h"
#include "game/services/monetization/house_ads/cross_manager.h"
#include "game/services/monetization/house_ads/downloaders.h"
#include "game/ui/fader_scene.h"
#include "harness/web_server.h"
#include "harness/world.h"
#include "platform/base/clock.h"
#include "platform/graphics/image.h"
#include "platform/input/keys.h"
#include "platform/io/encoding.h"
#include "platform/io/files.h"
#include "platform/io/preferences.h"
#include "platform/io/resources.h"
#include "platform/net/web.h"
#include "platform/os/links.h"
#include "platform/ui/layout.h"
#include "platform/ui/toast.h"

namespace {

constexpr int hour = 3600;

// The active widget whose path ends like this, or null.
Node* Find(const std::string& pathEnd) {
    // Builds the full path from the root down and compares it with a leading slash, so that names
    // match as a whole: "Icon" finds "OtherGame/Icon" but not "BigIcon". Only nodes with a Layout
    // are found, and the first match wins.
    for (const Layout* layout : Scene::FindAll<Layout>()) {
        std::string path;
        for (const Node* node = layout->GetNode(); node; node = node->Parent()) path.insert(0, "/" + node->name);
        if (path.ends_with("/" + pathEnd)) return layout->GetNode();
    }
    return nullptr;
}

void Tap(World& world, const std::string& pathEnd) {
    const Node* node = Find(pathEnd);
    // Ends only this helper, not the calling test, which goes on without the tap.
    ASSERT_TRUE(node) << pathEnd;
    world.Tap(node);
}

// A player with "show_cross_ads" on, and a web server with a configuration of two games.
struct HouseAdsTest : testing::Test {
    // The members are initialised before this body runs, so settings and dataHome hold the values
    // from before the changes made here.
    HouseAdsTest() {
        Web::SetFake({});
        Web::SetLocalNetwork(true);
        Static::flags.show_cross_ads = 1;
        // Records the address and reports success, so that no browser opens during the tests.
        linkOpener = [this](const std::string& url) { return opened.push_back(url), true; };
        // Desktop entries are looked up under this folder, so Install can pretend that a game is
        // present without touching the user's own applications.
        setenv("XDG_DATA_HOME", DataFolder().c_str(), 1);
        // Filled before Publish, which serves the configuration as it is at that moment. The
        // percentages make A come up twice as often as B.
        config.adsList = {Game("A", 50), Game("B", 25)};
        Publish();
    }
    ~HouseAdsTest() override {
        AppSettings::Instance() = settings;
        Web::SetLocalNetwork(false);
        // The function holds a pointer to this fixture, so it must not outlive it.
        linkOpener = nullptr;
        // An empty value stands for a variable that was not set, which is why it is removed rather
        // than set to nothing.
        if (dataHome.empty()) unsetenv("XDG_DATA_HOME");
        else setenv("XDG_DATA_HOME", dataHome.c_str(), 1);
    }

    std::string Picture(const std::string& name) { return server.Serve(name, *ReadFile(FindResource("Icon.png"))); }
    // Serves three pictures named after the game, such as "iconA", under which RequestCount later
    // counts their downloads.
    AdsItem Game(const std::string& name, float percentage) {
        return {.percentage = percentage,
                .adsTitle = name,
                .floatAdsImageUrl = Picture("float" + name),
                .banerAdsImageUrl = Picture("banner" + name),
                .adsIconUrl = Picture("icon" + name),
                .adsUrl = "https://store.example/" + name,
                .packageName = "games." + name,
                .enableMoreGame = true};
    }
    // Changes made through this reference reach the game only after another Publish and a new
    // load.
    AdsItem& Entry(size_t index) { return config.adsList->at(index); }
    void Publish() { Publish(WriteRecord(config).Write()); }
    void Publish(const std::string& text) { AppSettings::Instance().houseAdsConfig = server.Serve("config", text); }
    // An empty desktop file is enough, as only its presence counts.
    static void Install(const std::string& package) {
        WriteFile(DataFolder() + "/applications/" + package + ".desktop", "");
    }
    static void GoOffline() { Web::SetFake(Web::Fake{.hasNetwork = false}); }

    // Downloads take wall-clock time.
    bool Await(const std::function<bool()>& condition) {
        // Each turn advances the game by a frame and sleeps for a real millisecond, which gives
        // downloads at least five real seconds. The condition comes first, so one that already
        // holds costs no time.
        for (int frame = 0; frame < 5000; ++frame) {
            if (condition()) return true;
            world.Run(Time::frame);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }
    void AwaitPictures() {
        // A failed download counts as finished too, so tests with missing pictures do not hang
        // here.
        auto isLoading = [](const AdsItem& game) {
            const TextureDownloader& pictures = TextureDownloader::Instance();
            return pictures.IsDownloading(game.floatAdsImageUrl) || pictures.IsDownloading(game.banerAdsImageUrl) ||
                   pictures.IsDownloading(game.adsIconUrl);
        };
        EXPECT_TRUE(Await([&] { return Ads().Config() && std::ranges::none_of(*Ads().Config()->adsList, isLoading); }));
    }
    // Starts the house ads as a new run would, and returns the title of their first game.
    std::string Launch() {
        // Destroying both nodes makes the next Instance() calls build fresh objects. The frame
        // lets the destruction take effect before they are asked for.
        for (Node* node : {Ads().GetNode(), TextureDownloader::Instance().GetNode()}) node->Destroy();
        world.Run(Time::frame);
        Ads().Preload(AppSettings::Instance().houseAdsConfig, {});
        AwaitPictures();
        // The title reveals the source of the configuration: "A" or "New" comes from the server or
        // its cache, "Lanternmoss" from the configuration shipped with the game.
        return Ads().Config()->adsList->front().adsTitle;
    }
    static CrossAdsManager& Ads() { return CrossAdsManager::Instance(); }

    // A missing node gives an empty text, so the tests can use "" to mean that nothing is showing.
    static std::string TextAt(const std::string& path) {
        const Node* node = Find(path);
        return node ? node->Get<Text>()->text : "";
    }
    static std::string FloatingGame() { return TextAt("Origin/Button/Plate/Title"); }
    static std::string Interstitial() { return TextAt("Frame/Game/Title"); }
    // Asks for interstitials and closes them. Returns the games' titles, and "-" for each refusal.
    std::string ShowInterstitials(int count) {
        std::string titles;
        while (count-- > 0) {
            int closings = 0;
            const bool isShown = Ads().ShowInterAd([&] { ++closings; });
            titles += isShown ? Interstitial() : "-";
            world.Run(0.3f);
            // The callback belongs to the closing: it may not run while the ad is open, must run
            // once after the tap, and must not run at all for a refusal.
            EXPECT_EQ(closings, 0);
            if (isShown) Tap(world, "Frame/Top/Close");
            world.Run(0.2f);
            EXPECT_EQ(closings, isShown ? 1 : 0);
        }
        return titles;
    }

    // The reply for names that were not served, on which the tests with a "missing" address
    // depend.
    WebServer server{"HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n"};
    World world;
    const AppSettings settings = AppSettings::Instance();
    const std::string dataHome = std::getenv("XDG_DATA_HOME") ? std::getenv("XDG_DATA_HOME") : "";
    // Generous limits, so that a test which tightens one of them sees the effect of that one
    // alone.
    CrossAdsConfig config{.changeAdsDuration = 1,
                          .houseAdMaxShowTimeInOneSession = 9,
                          .houseAdMaxShowTimeInGame = 9,
                          .houseAdShowPercentage = 100,
                          .enableHourseVideoAd = true};
    std::vector<std::string> opened;
};

// The digest names the cached picture files, so a wrong one would make earlier downloads
// impossible to find.
TEST(EncodingTest, Md5) {
    EXPECT_EQ(Md5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(Md5("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");
    EXPECT_EQ(Md5("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789"),
              "d174ab98d277d9f5a5611c2c9f419d9f");
}

TEST(AdRotationTest, FollowsThePercentages) {
    AdRotation rotation({{.percentage = 0, .adsTitle = "Z"},
                         {.percentage = 50, .adsTitle = "A"},
                         {.percentage = 25, .adsTitle = "B"},
                         {.percentage = -5, .adsTitle = "N"}},
                        1);
    std::string order;
    // Weights of 50 and 25 give A two turns for each turn of B, spread out rather than in one
    // block. Entries with zero or a negative percentage get no turn.
    for (int turn = 0; turn < 6; ++turn) order += rotation.Next()->adsTitle;
    EXPECT_EQ(order, "AABAAB");
    // With nothing to rotate the result is null, so callers have to check it.
    EXPECT_FALSE(AdRotation({AdsItem{}}, 1).Next());
}

TEST_F(HouseAdsTest, ConfigurationIsCachedFor72Hours) {
    EXPECT_EQ(Launch(), "A");
    EXPECT_EQ(Preferences::Get("LastConfigLoad1", ""), "-8585015572854775808");
    Entry(0).adsTitle = "New";
    Publish();
    // The period includes its last second: at exactly 72 hours the cached file is still used and
    // no request is made; one second later the new title arrives.
    Clock::Advance(72 * hour);
    EXPECT_EQ(Launch(), "A");
    EXPECT_EQ(server.RequestCount("config"), 1);
    Clock::Advance(1);
    EXPECT_EQ(Launch(), "New");
    // The icon's address has not changed, so a new configuration alone does not download it again.
    EXPECT_EQ(server.RequestCount("iconA"), 1);

    // A higher version in the configuration discards cached pictures, so the icon is requested a
    // second time.
    config.clearCachedVersion = 1;
    Publish();
    Clock::Advance(73 * hour);
    Launch();
    EXPECT_EQ(server.RequestCount("iconA"), 2);

    // The damaged cache is within its period, yet it must not be trusted blindly: the
    // configuration is fetched again.
    WriteFile(DataFolder() + "/cache/Config.txt", "{");
    EXPECT_EQ(Launch(), "New");

    Clock::Advance(73 * hour);
    // The period is over and the server cannot be reached, so the shipped configuration steps in.
    // The cached file survives this, and the next launch reads it again.
    GoOffline();
    EXPECT_EQ(Launch(), "Lanternmoss");
    EXPECT_EQ(Launch(), "New") << "the failed reload began a new period";
}

TEST_F(HouseAdsTest, BrokenConfigurationsFallBackAndAreNotCached) {
    // In turn: nothing, no JSON, JSON of the wrong kind, a list of the wrong type, and a wrong
    // type deep inside an entry.
    for (const char* text : {"", "<html>", "[]", R"({"adsList": 3})", R"({"adsList": [{"percentage": "many"}]})"}) {
        Publish(text);
        EXPECT_EQ(Launch(), "Lanternmoss") << text;
    }
    AppSettings::Instance().houseAdsConfig = server.url + "missing";
    EXPECT_EQ(Launch(), "Lanternmoss");
    EXPECT_TRUE(IsFileMissing(DataFolder() + "/cache/Config.txt"));
    // The shipped configuration is complete enough to show ads. The first two requests of a run
    // are refused, as in the other tests.
    EXPECT_EQ(ShowInterstitials(3), "--Beetle Grand Prix");
}

TEST_F(HouseAdsTest, ConfigurationWithoutAListIsLoadedAgain) {
    // Well-formed but without games: the callback still gets its answer, and even the third
    // request, the first that could succeed, shows nothing.
    Publish(R"({"showFloatAds": true})");
    bool hasAnswered = false;
    Ads().Preload(AppSettings::Instance().houseAdsConfig, [&](const CrossAdsConfig&) { hasAnswered = true; });
    ASSERT_TRUE(Await([&] { return hasAnswered; }));
    EXPECT_EQ(ShowInterstitials(3), "---");
    Publish();
    // Without a new launch, the same objects have to load again, since the first answer left them
    // without a list.
    Ads().Preload(AppSettings::Instance().houseAdsConfig, {});
    AwaitPictures();
}

TEST_F(HouseAdsTest, HugeFilesAreRefusedOrCut) {
    // A single text of a mebibyte makes the whole file too large, so it is refused and not cut.
    config.countryIpUrl.assign(1 << 20, 'x');
    Publish();
    EXPECT_EQ(Launch(), "Lanternmoss");

    config.countryIpUrl.clear();
    config.adsList->resize(300, {.enableMoreGame = true});
    Entry(0).adsTitle = "Two\nlines " + std::string(500, 'x');
    // Latin text keeps 29 characters before the ellipsis, but this title only 14 of its 20, so the
    // cut goes by width and not by a plain count: 14 wide characters take the room of 28 narrow
    // ones.
    Entry(1).adsTitle = "あいうえおかきくけこさしすせそたちつてと";
    Publish();
    // The first round downloads and then goes offline, so the second can only read the cache. The
    // cuts have to hold on both ways in.
    for (const char* source : {"downloaded", "cached"}) {
        EXPECT_EQ(Launch(), "Two lines " + std::string(19, 'x') + "…") << source;
        EXPECT_EQ(Ads().Config()->adsList->at(1).adsTitle, "あいうえおかきくけこさしすせ…");
        EXPECT_EQ(Ads().Config()->adsList->size(), 50u);
        GoOffline();
    }
}

TEST_F(HouseAdsTest, PicturesCannotFillTheMemory) {
    const std::string file = DataFolder() + "/large.png";
    // One byte per pixel suits the png_image below, whose format is left at zero, libpng's plain
    // grey.
    const std::vector<uint8_t> pixels(size_t{Image::maxSide} * Image::maxSide);
    png_image png{.version = PNG_IMAGE_VERSION, .width = Image::maxSide, .height = Image::maxSide};
    ASSERT_TRUE(png_image_write_to_file(&png, file.c_str(), 0, pixels.data(), 0, nullptr));
    TextureDownloader& pictures = TextureDownloader::Instance();
    // IsDownloading turns false after success and failure alike, so the result has to be asked for
    // separately.
    auto loads = [&](const std::string& url) {
        pictures.GetCachedOrLoadTexture(url);
        EXPECT_TRUE(Await([&] { return !pictures.IsDownloading(url); }));
        return pictures.IsTextureDownloaded(url);
    };
    // The picture itself is valid; only the 5 MiB appended to it make the file too large. It must
    // be refused without leaving a cached copy.
    const std::string padded = server.Serve("padded", *ReadFile(file) + std::string(5 << 20, 'x'));
    EXPECT_FALSE(loads(padded));
    EXPECT_TRUE(IsFileMissing(TextureDownloader::CacheFile(padded)));
    std::string results;
    for (int index = 0; index < 8; ++index)
        results += loads(server.Serve(std::to_string(index), *ReadFile(file))) ? '+' : '-';
    // Each picture is acceptable alone, but all count towards one budget: six fit, and the seventh
    // and eighth are refused.
    EXPECT_EQ(results, "++++++--");
}

TEST_F(HouseAdsTest, PicturesShareDownloadsAndFailuresStoreNothing) {
    TextureDownloader& pictures = TextureDownloader::Instance();
    int answers = 0;
    auto request = [&](const std::string& url) {
        for (int caller = 0; caller < 2; ++caller)
            pictures.GetCachedOrLoadTexture(url, [&](const AdPicture&) { ++answers; });
        EXPECT_TRUE(Await([&] { return !pictures.IsDownloading(url); }));
    };
    const std::string url = server.Serve("picture", "no picture");
    // Four ways to fail: content that is no picture, a 404 reply, and two addresses that are not
    // web addresses.
    for (const std::string& address :
         {url, server.url + "missing", std::string("Icon.png"), std::string("service:json")}) {
        request(address);
        EXPECT_TRUE(IsFileMissing(TextureDownloader::CacheFile(address))) << address;
    }
    // Callbacks run only for a picture that arrived, so a caller cannot count on hearing about a
    // failure.
    EXPECT_EQ(answers, 0);
    request(Picture("picture"));
    EXPECT_EQ(answers, 2);
    // One request was for the broken content and one for the real picture, so the two callers
    // shared a download each time. The earlier failure did not block the address.
    EXPECT_EQ(server.RequestCount("picture"), 2);
    EXPECT_FALSE(IsFileMissing(DataFolder() + "/cache/" + Md5(url) + ".png"));
}

TEST_F(HouseAdsTest, InterstitialsKeepTheirCapsAcrossRunsAndShowOffline) {
    config.houseAdMaxShowTimeInOneSession = 2;
    config.houseAdMaxShowTimeInGame = 3;
    Entry(1).youtubeVideoId = "skyrovant-trailer";
    // Despite its high percentage this game never shows up, because it is installed on the device.
    config.adsList->push_back(Game("Installed", 99));
    Install("games.Installed");
    Publish();
    Launch();
    // After the two refusals at the start, A and B are each shown twice, the cap for a session.
    // The remaining requests are refused.
    EXPECT_EQ(ShowInterstitials(10), "--ABA-B---");
    GoOffline();
    Launch();
    // The session count starts anew, but the count for the game is stored: 2 + 1 = 3 for each, so
    // one showing apiece is left. Configuration, pictures and trailer work without a network.
    EXPECT_EQ(ShowInterstitials(8), "--AB----");
    EXPECT_EQ(Preferences::Get("currentShowTimeInGamegames.B", 0), 3);
}

TEST_F(HouseAdsTest, InterstitialsObeyTheConfiguration) {
    const CrossAdsConfig usual = config;
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { config.enableHourseVideoAd = false; }, "------"},
        {[&] { config.houseAdShowPercentage = 1; }, "------"},
        {[&] { Entry(0).youtubeVideoId = "unknown"; }, "---B--"},
        {[&] { Entry(0).banerAdsImageUrl = server.url + "missing"; }, "----B-"},
    };
    for (const auto& [change, expected] : cases) {
        // Each row starts from the usual configuration again, so the changes do not add up.
        config = usual;
        change();
        Publish();
        // Gets past the 72 hours of caching; otherwise Launch would keep using the previous row's
        // configuration.
        Clock::Advance(73 * hour);
        Launch();
        // In the last two rows A cannot be shown, and B does not take over its turns, so only one
        // of the six requests succeeds.
        EXPECT_EQ(ShowInterstitials(6), expected);
    }
}

TEST_F(HouseAdsTest, OnlyWebAndStoreLinksOpen) {
    for (const char* link :
         {"https://store.example/a", "mailto:a@b.example", "file:///etc/passwd", "market://details?id=a"}) {
        InterstitialAds::Instance()->ShowInterstitalAds({.adsUrl = link}, {}, {}, {});
        world.Run(0.3f);
        Tap(world, "Frame/Get");
        world.Run(0.2f);
        // The ad closes after the tap whether or not its link was allowed to open.
        EXPECT_FALSE(Scene::Find<InterstitialAds>());
    }
    EXPECT_EQ(opened, (std::vector<std::string>{"https://store.example/a", "market://details?id=a"}));
}

TEST_F(HouseAdsTest, SequenceModeReplacesOneInterstitialWithTheNext) {
    Entry(1).youtubeVideoId = "skyrovant-trailer";
    Publish();
    Launch();
    Ads().ShowAdList();
    // Shifts the checks to one second after each change, which comes every 10 seconds.
    world.Run(1);
    // The titles alternate although A has twice the percentage of B: this mode goes through the
    // list in order.
    for (const char* title : {"A", "B", "A", "B"}) {
        world.Run(10);
        EXPECT_EQ(Interstitial(), title);
        EXPECT_EQ(Scene::FindAll<HouseAdPopup>().size(), 1u);
    }
    Ads().HideAdList();

    // The video pauses on a tap, and loops.
    const Ref<Trailer> first = Scene::Find<Trailer>();
    Tap(world, "Frame/Screen");
    world.Run(31);
    EXPECT_TRUE(first);
    Tap(world, "Frame/Screen");
    world.Run(31);
    EXPECT_FALSE(first);
    EXPECT_EQ(Scene::FindAll<Trailer>().size(), 1u);
}

TEST_F(HouseAdsTest, FloatingIconRotatesInRealTimeAndCoolsDown) {
    config.adsList->push_back(Game("Broken", 50));
    // A game whose picture cannot be loaded is left out of the rotation instead of leaving a gap.
    Entry(2).floatAdsImageUrl = server.url + "missing";
    Publish();
    Launch();
    Static::flags.show_cross_ads = 0;
    CrossAdsManager::ShowFloatAds();
    world.Run(3);
    EXPECT_EQ(FloatingGame(), "");

    Static::flags.show_cross_ads = 1;
    // Stops the game's time, as a pause would. The icon has to change all the same.
    Time::SetScale(0);
    CrossAdsManager::ShowFloatAds();
    for (const char* title : {"A", "B", "A", "B"}) EXPECT_TRUE(Await([&] { return FloatingGame() == title; }));
    Tap(world, "Origin/Button");
    EXPECT_EQ(opened, std::vector<std::string>{"https://store.example/B"});

    CrossAdsManager::HideFloatAds();
    world.Run(300);
    // This call falls into the cool-down after hiding. It is dropped and not postponed: 300
    // seconds later there is still no icon, and only the next call brings it.
    CrossAdsManager::ShowFloatAds();
    world.Run(300);
    EXPECT_EQ(FloatingGame(), "");
    CrossAdsManager::ShowFloatAds();
    world.Run(0.1f);
    EXPECT_NE(FloatingGame(), "");
}

TEST_F(HouseAdsTest, HomeScreenStartsTheIconAndTheList) {
    // A leaves the list of games but stays in the rotation, so the list below has a single cell,
    // which is B.
    Entry(0).enableMoreGame = false;
    Publish();
    world.LoadScene("HomeScene");
    AwaitPictures();
    ASSERT_TRUE(world.RunUntil([] { return !FloatingGame().empty(); }, 5.1f));

    UISettingController::GetInstance()->Show(LAYER_TYPE::POPUP);
    world.Run(0.3f);
    EXPECT_EQ(FloatingGame(), "") << "the icon would cover the popup";
    Tap(world, "Buttons/MoreGames");
    world.Run(0.3f);
    ASSERT_EQ(Scene::FindAll<CrossAdsItem>().size(), 1u);
    EXPECT_TRUE(Find("Content/0/Icon")->Get<Sprite>()->Region());
    Tap(world, "Content/0/Get");
    EXPECT_EQ(opened, std::vector<std::string>{"https://store.example/B"});

    // The first press closes the list and leaves the settings open, so the icon stays hidden. The
    // second closes the settings, and the icon returns.
    for (bool isSettingsOpen : {true, false}) {
        Keys::Press(Key::Back);
        world.Run(0.3f);
        EXPECT_FALSE(Scene::Find<MoreAdsControllerPopup>());
        EXPECT_EQ(FloatingGame().empty(), isSettingsOpen);
    }
    FaderScene::Instance().GotoScreen(SCREEN_NAME::HOME);
    world.Run(0.1f);
    EXPECT_EQ(FloatingGame(), "");
}

TEST_F(HouseAdsTest, ListOpenedWhileLoadingFillsAndShowsItsMessagesInFront) {
    Entry(0).adsUrl = "file:///etc/passwd";
    Publish();
    world.LoadScene("HomeScene");
    // Makes sure that the configuration is still on its way; otherwise the test would not cover a
    // list opened too early.
    ASSERT_FALSE(Ads().Config());
    UISettingController::GetInstance()->Show(LAYER_TYPE::POPUP);
    EXPECT_TRUE(Find("Buttons/MoreGames"));
    // The second call finds the list already open and must not add its cells again: two games, two
    // cells.
    for (int press = 0; press < 2; ++press) MoreAdsControllerPopup::Instance()->Show();
    AwaitPictures();
    world.Run(0.5f);
    ASSERT_EQ(Scene::FindAll<CrossAdsItem>().size(), 2u);
    for (int press = 0; press < 2; ++press) {
        Tap(world, "Content/0/Get");
        world.Run(0.3f);
        // A refused link gives a message instead of opening. Tapping again must not stack a second
        // toast on the first.
        ASSERT_EQ(Scene::FindAll<Toast>().size(), 1u);
        // The toast hangs under the popups' own parent, as it would otherwise be drawn behind the
        // list.
        EXPECT_EQ(Scene::Find<Toast>()->GetNode()->Parent(), PopupManagerKelp::Instance().GetNode());
    }
    EXPECT_TRUE(opened.empty());
}

TEST_F(HouseAdsTest, SceneChangesDuringDownloadsLeaveNothingBehind) {
    AppSettings::Instance().moreGamesTable = server.Serve("sheet", "header\n1,a," + Picture("a") + ",true,,,\n");
    world.LoadScene("HomeScene");
    ASSERT_FALSE(Ads().Config());
    world.LoadScene("HomeScene");   // the first caller is gone when the configuration arrives
    AwaitPictures();
    ASSERT_TRUE(Await([] { return CrossManager::Instance()->IsMoregameLoaded(); }));

    // This cell asks for an icon and is destroyed by the scene changes below while the download
    // runs. The picture must still arrive and be kept for later users.
    Node* cell = Instantiate("UI/Ads/House/Cell", Scene::Find("UICanvas"));
    const AdsItem late = Game("Late", 1);
    cell->Get<CrossAdsItem>()->SetAdapter(late);
    for (int visit = 0; visit < 2; ++visit) world.LoadScene("HomeScene");
    EXPECT_TRUE(Await([&] { return TextureDownloader::Instance().IsTextureDownloaded(late.adsIconUrl); }));
    // The sheet has only one game. If the slots of the earlier scenes kept it, this one would stay
    // empty.
    EXPECT_TRUE(Await([] { return Find("OtherGame/Icon") != nullptr; })) << "the old slots gave their game back";

    ASSERT_TRUE(world.RunUntil([] { return !FloatingGame().empty(); }, 6));
    // A direct scene change skips the fader's clean-up, so the icon has to disappear by other
    // means.
    world.LoadScene("HomeScene");   // without the fader
    world.Run(1);
    EXPECT_EQ(FloatingGame(), "");
}

TEST_F(HouseAdsTest, EmbeddedListShowsEveryShippedGameAsASample) {
    auto* list =
        Instantiate("UI/Ads/House/List", Node::Create("Canvas")->Add<Canvas>()->GetNode())->Get<AdListManager>();
    list->Init(CrossAdsConfig::Shipped());
    list->ShowAd();
    world.Run(0.1f);
    ASSERT_EQ(Scene::FindAll<CrossAdsItem>().size(), CrossAdsConfig::Shipped().adsList->size());
    for (CrossAdsItem* cell : Scene::FindAll<CrossAdsItem>()) {
        EXPECT_TRUE(cell->GetNode()->Child("Icon")->Get<Sprite>()->Region());
        EXPECT_TRUE(cell->GetNode()->Child("Icon/Sample")->IsActive());
        // Samples have no store page to go to, so a click on them must open nothing.
        cell->OnButtonClick();
    }
    EXPECT_TRUE(opened.empty());
}

TEST_F(HouseAdsTest, NothingLoadsOrShowsWithTheSwitchOff) {
    Static::flags.show_cross_ads = 0;
    world.LoadScene("HomeScene");
    UISettingController::GetInstance()->Show(LAYER_TYPE::POPUP);
    world.Run(3);
    // Asked with HasInstance, since Instance() or the fixture's Ads() would create the very object
    // that must not exist.
    EXPECT_FALSE(CrossAdsManager::HasInstance());
    EXPECT_FALSE(Find("OtherGame/Icon"));
    EXPECT_FALSE(Find("Buttons/MoreGames"));
}

TEST_F(HouseAdsTest, SlotsShareTheGamesOfTheSheet) {
    const std::string icon = Picture("icon"), longName(300, 'x');
    // Of the four rows, the first is installed and the third is switched off for small icons. That
    // leaves the second, whose flag is in capitals, and the fourth, whose name is longer than
    // common file systems allow for a file.
    const std::string sheet = "header\r\n1,games.installed," + icon + ",true,,,\r\n2,??? &x," + icon + ",TRUE,,,\r\n" +
                              "3,games.full,,no," + icon + ",true,\r\n4," + longName + "," + icon + ",true,,,\r\n";
    // The empty line ends the table, so the text after it is not read as a game.
    AppSettings::Instance().moreGamesTable = server.Serve("sheet", sheet + "\r\nnot,read");
    AppSettings::Instance().storePage = "https://store.example/details?id={0}";
    Install("games.installed");
    Instantiate("UI/Ads/House/CrossManager");
    ASSERT_TRUE(Await([] { return CrossManager::Instance()->IsMoregameLoaded(); }));

    Node* canvas = Node::Create("Canvas")->Add<Canvas>()->GetNode();
    std::vector<Node*> slots;
    for (float x : {-200.0f, 0.0f, 200.0f}) {
        slots.push_back(Instantiate("UI/Ads/House/Slot", canvas));
        slots.back()->SetLocalPosition({x, 0});
    }
    auto isFilled = [&](size_t index) { return slots[index]->Child("Icon")->IsActiveInHierarchy(); };
    ASSERT_TRUE(Await([&] { return isFilled(0) && isFilled(1); }));
    // Two games for three slots: a game is lent to one slot at a time, so the last slot stays
    // empty.
    EXPECT_FALSE(isFilled(2));
    EXPECT_FALSE(IsFileMissing(DataFolder() + "/c21hbGxfPz8_ICZ4"));

    // Closing a slot frees its game, whose icon is cached by now.
    GoOffline();
    world.Tap(slots[0]->Child("Icon/Close"));
    // Switching the slot off and on makes it ask for a game again. It gets the one just freed,
    // with the icon from the cache.
    slots[2]->SetActive(false);
    slots[2]->SetActive(true);
    world.Run(0.1f);
    world.Tap(slots[2]);
    // The package takes the place of {0} in the store address, with question marks, space and
    // ampersand escaped so that they cannot change the query.
    EXPECT_EQ(opened, std::vector<std::string>{"https://store.example/details?id=%3F%3F%3F%20%26x"});
}

TEST_F(HouseAdsTest, SheetConditionAndMalformedRows) {
    // The last column is the condition: b needs 3 and a needs 9, while "3x" is no number, so c is
    // not offered even at 3.
    AppSettings::Instance().moreGamesTable =
        server.Serve("sheet", "header\n1,a,,true,,,9\n2,b,,true,,,3\n3,c,,true,,,3x\n");
    // Registers a prefab for this test with the condition check switched on.
    Prefab::Add("Sheet", Json::Parse(R"({"CrossManager": {"isCheckCondition": true, "keyCheck": "wins"}})"));
    CrossManager& sheet = *Instantiate("Sheet")->Get<CrossManager>();
    sheet.SetCondition(3);
    ASSERT_TRUE(Await([&] { return sheet.GetGame(false).has_value(); }));
    EXPECT_FALSE(sheet.IsMoregameLoaded());
    sheet.SetCondition(2);
    EXPECT_FALSE(sheet.GetGame(false));
    sheet.SetCondition(3);
    // Setting the condition again makes b available once more, although the wait above already
    // took it. It is then handed out once, and the next call comes back empty.
    EXPECT_EQ(sheet.GetGame(false)->package, "b");
    EXPECT_FALSE(sheet.GetGame(false));
}

TEST_F(HouseAdsTest, SheetIsCutAfterFiftyGames) {
    std::string sheet = "header\n";
    for (int row = 0; row < 1000; ++row) sheet += "1," + std::to_string(row) + ",,true,,,\n";
    AppSettings::Instance().moreGamesTable = server.Serve("sheet", sheet);
    Instantiate("UI/Ads/House/CrossManager");
    ASSERT_TRUE(Await([] { return CrossManager::Instance()->IsMoregameLoaded(); }));
    // GetGame hands out each game only once, so the loop ends when the sheet is used up: after 50
    // of the 1000 rows.
    int count = 0;
    while (CrossManager::Instance()->GetGame(false)) ++count;
    EXPECT_EQ(count, 50);
}

TEST(HouseAdPopupsTest, StackKeepsTheDimmerUnderTheTopPopup) {
    World world;
    auto drawingOrder = [&] {
        // Gives popups time to finish opening or closing, so that those on their way out are no
        // longer counted.
        world.Run(0.6f);
        std::string names;
        const Node* parent = PopupManagerKelp::Instance().GetNode();
        for (size_t index = 0; index < parent->ChildCount(); ++index) {
            if (parent->Child(index)->IsActive()) names += parent->Child(index)->name.front();
        }
        return names;
    };
    std::optional<bool> answer;
    InfoPopup::Instance()->Show("Title", "Message", true);
    WinPopup::Instance()->Show(120, true);
    QuestionPopup::Instance()->Show("Title", "Sure?", true, [&](bool yes) { answer = yes; });
    EXPECT_EQ(drawingOrder(), "IWDQ");
    // Moves a popup that is already open to the top, and the dimmer moves along to stay right
    // beneath it.
    InfoPopup::Instance()->Reshow();
    EXPECT_EQ(drawingOrder(), "WQDI");
    // Hiding a lower popup leaves the top one and the dimmer where they are.
    WinPopup::Instance()->Hide();   // not the top one
    EXPECT_EQ(drawingOrder(), "QDI");
    EXPECT_TRUE(PopupManagerKelp::Instance().SequenceHidePopup());
    EXPECT_EQ(drawingOrder(), "DQ");
    Tap(world, "Frame/Yes");
    EXPECT_EQ(answer, true);
    // The popup is reused before its closing has finished. The old closing must not take the new
    // question away.
    QuestionPopup::Instance()->Show("Title", "Again?", true, {});   // while the first is closing
    ExamplePopup::Instance()->Show("Content");
    EXPECT_EQ(drawingOrder(), "QDE");
    Loader::Instance()->Show("Wait", false);
    // The loader clears away the popups that were open, and hiding it brings none of them back:
    // the dimmer goes too.
    EXPECT_EQ(drawingOrder(), "DL");
    Loader::Instance()->Hide();
    EXPECT_EQ(drawingOrder(), "");
}

}   // namespace
