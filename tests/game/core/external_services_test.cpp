/*
 * Drives update checks, store and mail links, the rating popup and local notifications against a
 * simulated world whose web replies, link opener and clock the tests control. A test sets the fake
 * reply or the time first, triggers the service, then runs frames so that callbacks, toasts and
 * popups can appear. Links are recorded instead of opened. The supply box tests build on the same
 * fixture and move the clock around one daily hour, passing state through a flag in Static, the
 * save and the list of scheduled notifications.
 */
#include <gtest/gtest.h>

#include "game/core/app_settings.h"
#include "game/core/utils_read_csv.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/developer/developer_probes.h"
#include "game/screens/settings/check_update_new_version.h"
#include "game/screens/settings/rating_controller.h"
#include "game/services/device/api_utils.h"
#include "game/services/update/check_update_version.h"
#include "game/session/notification_manager.h"
#include "game/ui/confirm_box.h"
#include "harness/test_service.h"
#include "harness/world.h"
#include "platform/base/clock.h"
#include "platform/graphics/text.h"
#include "platform/io/preferences.h"
#include "platform/net/web.h"
#include "platform/os/links.h"
#include "platform/os/local_notifications.h"

namespace {

struct ExternalServicesTest : testing::Test {
    ExternalServicesTest() {
        // The comma expression first records the address, then returns hasApplications, so a test
        // can pretend that no installed app accepts the link. The attempt is recorded either way.
        linkOpener = [this](const std::string& address) { return opened.push_back(address), hasApplications; };
    }
    ~ExternalServicesTest() override {
        // The opener holds a pointer to this fixture, so it must be emptied before the fixture is
        // gone.
        linkOpener = {};
        LocalNotifications::CancelAll();
    }

    World world;
    std::vector<std::string> opened;
    bool hasApplications = true;
};

// Parts compare as numbers, not as text: 1.10 beats 1.9.1 because 10 is more than 9. An extra part
// of 1 makes 1.0.1 newer than 1.0, and a part that is no number, as in 1.x, loses to 1.
TEST_F(ExternalServicesTest, VersionComparison) {
    const struct {
        const char *newer, *older;
    } cases[] = {{"1.1.0", "1.0.9"}, {"1.10", "1.9.1"}, {"2", "1.99.99"}, {"1.0.1", "1.0"}, {"1.1", "1.x"}};
    for (const auto& [newer, older] : cases) {
        EXPECT_TRUE(IsNewerVersion(newer, older)) << newer;
        // The swapped order must fail too, or a comparison that accepts everything would pass.
        EXPECT_FALSE(IsNewerVersion(older, newer)) << newer;
    }
    // A missing part does not make a version newer, so 1.0 against 1.0.0 prompts nobody.
    EXPECT_FALSE(IsNewerVersion("1.0", "1.0.0"));
}

// The cases put the application identifier in the second column, the version in the third and a
// new package name in the fifth. The first row for this app decides: 1.0.0 there hides the later
// 9. Short rows and rows of empty fields must not crash or notify, and a new name with characters
// such as & is refused with the error expected here.
TEST_F(ExternalServicesTest, VersionTableReportsUpdateOrMove) {
    world.ExpectError("invalid application identifier");
    const std::string appId = AppSettings::Instance().identifier;
    const struct {
        std::string rows;
        int updates;
        std::string moved;
    } cases[] = {
        {"a," + appId + ",1.0.1,,\r\n", 1, ""},
        {"a,other.game,9,,\na," + appId + ",1.0.0,,\na," + appId + ",9,,", 0, ""},
        {"a," + appId, 0, ""},
        {"a,other.game,9\n,,,,\na," + appId + ",9,,", 0, ""},
        {"a," + appId + ",1.0.0,,next.game_2\n", 0, "next.game_2"},
        {"a," + appId + ",1.0.0,,next.game&referrer=x\n", 0, ""},
    };
    for (const auto& [rows, updates, moved] : cases) {
        // Removes a package name remembered from the previous case, which would otherwise be
        // reported again.
        Preferences::DeleteAll();
        Web::SetFake(Web::Fake{.respond = [&](const std::string&) {
            return WebResponse{true, "the header\n" + rows};
        }});
        // The second start checks that the result repeats. Without a move it reads the same table
        // again; after a move it has no network and must rely on what was stored.
        for (int start = 0; start < 2; ++start) {
            int notified = 0;
            std::string movedTo;
            Node* node = Node::Create("Checker");
            node->Add<CheckUpdateVersion>()->CheckUpdateGame([&] { ++notified; },
                                                             [&](const std::string& package) { movedTo = package; });
            // The answer may not arrive inside the call itself, but in a later frame.
            EXPECT_EQ(notified, 0);
            world.Run(0.1f);
            EXPECT_EQ(notified, updates) << rows;
            EXPECT_EQ(movedTo, moved) << rows;
            node->Destroy();
            world.Run(0.1f);
            // The new package name is remembered, so the next launch works offline.
            if (!moved.empty()) Web::SetFake(Web::Fake{.hasNetwork = false});
        }
    }
}

// A page can lead to three results. Another version notifies and keeps the stored prompt time, the
// current version clears that time, and a page without a version changes nothing. The first page
// also has tags between the label and the number, which the search has to pass over.
TEST_F(ExternalServicesTest, StorePageVersion) {
    auto* script = Node::Create("Script")->Add<CheckUpdateVersion>();
    const struct {
        const char* page;
        bool differs, forgets;   // forgets: clears the time of the last update prompt
    } cases[] = {{"Current Version</b> <i>1.1.0</i> for all", true, false},
                 {"Current Version: 1.0.7", false, true},
                 {"Sold out", false, false}};
    for (const auto& [page, differs, forgets] : cases) {
        // Any stored value will do; it has to exist before the check so that its removal can be
        // seen.
        Preferences::Set("SHOW_UPDATEPOPUP_TIME", 1);
        Web::SetFake(Web::Fake{.respond = [text = page](const std::string&) { return WebResponse{true, text}; }});
        bool notified = false;
        APIUtils::CheckVesion(*script, [&] { notified = true; });
        world.Run(0.1f);
        EXPECT_EQ(notified, differs) << page;
        EXPECT_EQ(Preferences::Has("SHOW_UPDATEPOPUP_TIME"), !forgets) << page;
    }
}

TEST_F(ExternalServicesTest, ToastWithoutStoreOrNetwork) {
    Node* canvas = Node::Create("UICanvas");
    // Returns the text of the toast on show, or an empty string if there is none, and empties the
    // canvas so that the next call sees just newer toasts. The short run after Destroy gives the
    // node time to leave, which the loop condition waits for.
    auto takeToast = [&] {
        std::string text = canvas->ChildCount() ? canvas->GetInChildren<Text>()->text : "";
        while (canvas->ChildCount()) canvas->Child(size_t{0})->Destroy(), world.Run(0.05f);
        return text;
    };
    APIUtils::RateApp();
    APIUtils::SendMail("help@us.example");
    EXPECT_EQ(opened, (std::vector<std::string>{"market://details?id=" + AppSettings::Instance().identifier,
                                                "mailto:help@us.example?subject=Skyrovant&body="}));
    EXPECT_EQ(takeToast(), "");
    hasApplications = false;
    APIUtils::RateApp();
    EXPECT_EQ(takeToast(), "No app store on this device.");
    // hasApplications is still false here, so this also shows that the missing network is reported
    // in preference to the missing store.
    Web::SetFake(Web::Fake{.hasNetwork = false});
    APIUtils::RateApp();
    EXPECT_EQ(takeToast(), "No internet connection");
    // A space becomes %20 and not a plus sign, a real plus is escaped, and ü gives two escapes
    // because it is encoded as two UTF-8 bytes, C3 and BC.
    EXPECT_EQ(UrlEncode("Sky rovant+ü"), "Sky%20rovant%2B%C3%BC");
}

TEST_F(ExternalServicesTest, ClockFormatAndLanguageSheet) {
    // Zero gives an empty text instead of 00:00. Otherwise 754 is 12 * 60 + 34, and 6000 shows
    // that minutes run on past 99 without turning into hours.
    for (auto [seconds, text] : {std::pair{0, ""}, {59, "00:59"}, {65, "01:05"}, {754, "12:34"}, {6000, "100:00"}}) {
        EXPECT_EQ(TestCode::FormatClock(seconds), text);
    }
    auto rows = UtilsReadCSV::ReadCSV(ConvertLanguage::MakeSheet(), ',');
    // Stops the test here if the sheet is too short, since a fixed row is read below.
    ASSERT_GT(rows.size(), 400u);
    for (const auto& row : rows) EXPECT_EQ(row.size(), 10u) << row[0];
    EXPECT_EQ(rows[1][3], "OK");
}

// The first row offers a newer version under the same identifier, the second a move to another
// package. Both must lead to one prompt, and the link must name the package that applies.
TEST_F(ExternalServicesTest, HomePromptsForUpdateOnce) {
    const std::string appId = AppSettings::Instance().identifier;
    for (auto [row, package] :
         {std::pair{appId + ",9,,", appId}, {appId + ",1.0.0,,next.game", std::string("next.game")}}) {
        opened.clear();
        Web::SetFake(Web::Fake{.respond = [&](const std::string&) { return WebResponse{true, "header\na," + row}; }});
        // The first use creates the instance, and the run lets the web reply arrive. No box may
        // open yet, because the prompt waits for the home screen.
        CheckUpdateNewVersion::Instance();
        world.Run(0.5f);
        EXPECT_FALSE(BaseBox::CurrentBaseBox());
        // The second visit to the home screen must not ask again.
        for (bool asks : {true, false}) {
            // Registers an empty scene, so that there is somewhere to go between the two visits.
            Prefab::Add("Scenes/Elsewhere", Json::MakeObject());
            world.LoadScene("HomeScene");
            world.Run(2.1f);
            ASSERT_EQ(BaseBox::CurrentBaseBox() != nullptr, asks);
            if (asks) static_cast<ConfirmBox*>(BaseBox::CurrentBaseBox())->OnClickYesButton();
            world.LoadScene("Elsewhere");
        }
        EXPECT_EQ(opened, std::vector{"market://details?id=" + package});
        // Both instances keep what they learnt, so they are destroyed before the next case and its
        // different reply.
        CheckUpdateNewVersion::Instance().GetNode()->Destroy();
        CheckUpdateVersion::Instance().GetNode()->Destroy();
        world.Run(0.1f);
    }
}

// Here the refusal comes from the game server and not from the version table, yet it leads to the
// same prompt and the app's own store link.
TEST_F(ExternalServicesTest, HomePromptsForUpdateWhenTheServerRefusesThisVersion) {
    world.Service().SetNetwork(Network::Outdated);
    CheckUpdateNewVersion::Instance();
    world.Run(0.5f);
    world.LoadScene("HomeScene");
    world.Run(2.1f);
    ASSERT_TRUE(BaseBox::CurrentBaseBox());
    world.SaveScreenshot("home-update");
    static_cast<ConfirmBox*>(BaseBox::CurrentBaseBox())->OnClickYesButton();
    EXPECT_EQ(opened, std::vector{"market://details?id=" + AppSettings::Instance().identifier});
    world.Run(40);
    EXPECT_FALSE(BaseBox::CurrentBaseBox()) << "further refused attempts ask no more";
}

TEST_F(ExternalServicesTest, FiveStarsOpenStore) {
    std::string screen = R"({"children": [{"name": "UICanvas", "Canvas": {}, "children": [
        {"name": "Layers", "Layout": {}, "LayerManager": {}}]}]})";
    Prefab::Read(Json::Parse(screen), "a screen")->Instantiate();
    // The order matters because opened is not emptied between rounds: three stars must leave it
    // empty, then five add one link.
    for (int stars : {3, 5}) {
        RatingController::GetInstance()->Show(LAYER_TYPE::POPUP);
        world.Run(0.3f);
        Node* row = Scene::Find("Stars");
        auto lit = [&] {
            int count = 0;
            for (size_t star = 0; star < row->ChildCount(); ++star) count += row->Child(star)->Child("Lit")->IsActive();
            return count;
        };
        world.Tap(row->Child(static_cast<size_t>(stars - 1)));
        // A tap on the fifth star after the choice must be ignored. Otherwise the three star round
        // would light five stars and open the store.
        world.Tap(row->Child(size_t{4}));
        EXPECT_EQ(lit(), stars);
        EXPECT_EQ(opened.size(), stars == 5 ? 1u : 0u);
        // The thanks replace the rating after a short delay, so that the lit stars can be seen
        // first.
        EXPECT_FALSE(Scene::Find("Thanks"));
        world.Run(0.6f);
        EXPECT_TRUE(Scene::Find("Thanks"));
        EXPECT_FALSE(Scene::Find("Rating"));
        RatingController::Close();
        world.Run(0.1f);
    }
}

struct SupplyBoxTest : ExternalServicesTest {
    static constexpr int minute = 60, hour = 3600;
    // The free-box hour starts 16 hours 30 minutes after today, which itself lies 12 hours before
    // the profile's noon.
    static constexpr int today = FreshProfile::noon - 12 * hour, window = today + 16 * hour + 30 * minute;

    SupplyBoxTest() {
        GameData::Instance()->InitDataQuest();
        Save().SetCurrentLevelUnlock(40);
    }
    // Sets the clock relative to the start of the free-box hour.
    static void GoTo(int minutes) { Clock::Set(window + minutes * minute); }
    // Reads the flag and resets it in one step, so a second call is true only if another box was
    // given in between.
    static bool TakeBox() { return std::exchange(Static::flags.isFreeClassicSupplyBoxFromNoti, false); }
    // The box notification is recognised by its empty title. Returns 0 if none is scheduled.
    static int64_t BoxNotificationTime() {
        for (const LocalNotification& notification : LocalNotifications::Scheduled()) {
            if (notification.title.empty()) return notification.time;
        }
        return 0;
    }
    NotificationManager& manager = NotificationManager::Instance();
};

TEST_F(SupplyBoxTest, SchedulesNotificationsOnLeave) {
    // 390 minutes are six and a half hours, so this is 10:00 on the same day.
    GoTo(-390);
    manager.AddNotificationLocal();
    EXPECT_EQ(BoxNotificationTime(), window);
    EXPECT_TRUE(manager.isCheckOnlineRemoveNotify);
    // Coming back cancels what was scheduled, and leaving schedules it anew: a reminder 24 hours
    // from now and the box at the next start of its hour.
    Scene::NotifyFocus(true);
    EXPECT_TRUE(LocalNotifications::Scheduled().empty());
    Scene::NotifyFocus(false);
    ASSERT_EQ(LocalNotifications::Scheduled().size(), 2u);
    EXPECT_EQ(LocalNotifications::Scheduled()[0].title, "Skyrovant");
    EXPECT_EQ(LocalNotifications::Scheduled()[0].time, Clock::Seconds() + 24 * hour);
    EXPECT_EQ(BoxNotificationTime(), window);
    // The hour is over by now, so the box notification moves to the next day.
    GoTo(90);
    Scene::NotifyQuit();
    EXPECT_EQ(BoxNotificationTime(), window + 24 * hour);
}

TEST_F(SupplyBoxTest, OneBoxWithinTheHour) {
    // One minute before the hour and one minute after it give nothing, while minute 60 below still
    // counts.
    for (int minutes : {-1, 61}) {
        GoTo(minutes);
        manager.AddNotificationLocal();
        EXPECT_FALSE(TakeBox()) << minutes;
    }
    GoTo(60);
    manager.AddNotificationLocal();
    EXPECT_TRUE(TakeBox());
    // A second call in the same hour must not give another box.
    manager.AddNotificationLocal();
    EXPECT_FALSE(TakeBox());
    // Ten minutes before the next day's hour. The player leaves now and returns 15 minutes later,
    // inside the hour.
    GoTo(24 * 60 - 10);
    Scene::NotifyFocus(false);
    GoTo(24 * 60 + 5);
    manager.RemoveNotifyLocal();   // the home screen still runs in the background
    Scene::NotifyFocus(true);      // opened from the notification
    EXPECT_TRUE(TakeBox());
}

// With new save data the box does not go through the flag but straight into the saved count.
TEST_F(SupplyBoxTest, ABoxIsKeptUntilItsTabOpens) {
    GameData::Instance()->InitDataQuest();
    Save().NewData();
    const int boxes = Save().GetNumberSupplyBox();
    GoTo(10);
    manager.AddNotificationLocal();
    EXPECT_FALSE(TakeBox());
    EXPECT_EQ(Save().GetNumberSupplyBox(), boxes + 1);
}

TEST_F(SupplyBoxTest, QuittingBeforeTheTabOpensKeepsTheBox) {
    const int boxes = Save().GetNumberSupplyBox();
    GoTo(10);
    manager.AddNotificationLocal();
    // The flag is still set at this point and would be lost with the process, so quitting has to
    // turn it into a saved box.
    Scene::NotifyQuit();
    EXPECT_EQ(Save().GetNumberSupplyBox(), boxes + 1);
}

// The player was in the game when the hour began and did not come from the notification.
// RemoveNotifyLocal then drops the waiting flag, and the later call in the same hour gives no box
// either.
TEST_F(SupplyBoxTest, NoBoxIfAlreadyPlaying) {
    GoTo(-390);
    manager.AddNotificationLocal();
    GoTo(10);
    Static::flags.isFreeClassicSupplyBoxFromNoti = true;
    manager.RemoveNotifyLocal();
    EXPECT_FALSE(TakeBox());
    EXPECT_TRUE(LocalNotifications::Scheduled().empty());
    manager.AddNotificationLocal();
    EXPECT_FALSE(TakeBox());
}

}   // namespace
