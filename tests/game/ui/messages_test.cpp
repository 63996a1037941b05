/*
 * Opens the home screen's messages and popups the way a player would, through taps, typing and the
 * Back key. The fixture lets HomeScene settle before each test. Answers are gathered through
 * callbacks that outlive several messages, so a lost, repeated or misdirected answer shows up in
 * the final value. Run calls between the steps give the popups time to open and close.
 */
#include "game/data/game_data.h"
#include "game/screens/home/popup_announce.h"
#include "game/screens/home/quit_popup.h"
#include "game/screens/home/ui_home_controller.h"
#include "game/screens/settings/customer_support_controller.h"
#include "game/ui/popup_manager.h"
#include "game/ui/popup_not_enought.h"
#include "harness/world.h"
#include "platform/app/application.h"
#include "platform/input/keys.h"
#include "platform/os/links.h"
#include "platform/ui/input_field.h"
#include "platform/ui/layout.h"

namespace {

struct Messages : testing::Test {
    // Members are initialized before the constructor body, so world is ready here although it is
    // declared last.
    Messages() { world.Run(0.5f); }
    void Back() {
        Keys::Press(Key::Back);
        world.Run(0.1f);
        world.Run(0.3f);
    }
    // The argument is appended directly to "Message": an empty string measures the frame itself,
    // "/Room/Body" a node inside it. A missing node gives 0.
    static float HeightOf(const std::string& node) {
        Node* found = Scene::Find("PopupManager(Clone)/Panel/Frames/Message" + node);
        return found ? found->Get<Layout>()->Size().y : 0;
    }

    World world{"HomeScene"};
};

TEST_F(Messages, ResizeToTextAndCallBackOnce) {
    std::string answers;
    auto record = [&](bool yes) { answers += yes ? "yes " : "no "; };
    PopupManager& popups = PopupManager::Instance();
    // The same callback serves every message here. The first two are replaced before they are
    // answered and must add nothing to answers.
    popups.Show("Notice", "Short.", PopupType::Confirm, "btn_ok", "btn_later", record);
    world.Run(0.4f);
    world.SaveScreenshot("message-choice");
    EXPECT_EQ(HeightOf(""), 360);
    std::string text;
    for (int line = 0; line < 6; ++line) text += "One more line\n";
    popups.Show("Notice", text, PopupType::Inform, "", "", record);
    world.Run(0.4f);
    float mediumHeight = HeightOf("");
    EXPECT_GT(mediumHeight, 360);
    // Between its limits of 360 and 700 the frame is as tall as its body plus 224. Being above 360
    // therefore means a body taller than 136.
    EXPECT_EQ(mediumHeight, HeightOf("/Room/Body") + 224);
    for (int line = 0; line < 20; ++line) text += "One more line\n";
    // The text has grown to 26 lines by now, enough to reach the upper limit.
    popups.Show("Notice", text, PopupType::Inform, "", "", record);
    world.Run(0.4f);
    EXPECT_EQ(HeightOf(""), 700);
    world.SaveScreenshot("message-long");
    world.Tap("PopupManager(Clone)/Panel/Frames/Message/Buttons/Ok");
    world.Run(0.3f);
    // Back answers this message with no. The key must stop there and not open the quit popup as
    // well.
    popups.Show("lb_inform", "lb_require_update", PopupType::Confirm, "", "btn_cancel", record);
    world.Run(0.3f);
    Back();
    EXPECT_EQ(answers, "yes no ");
    EXPECT_FALSE(QuitPopup::IsOpen());
}

TEST_F(Messages, StayAboveLaterScenes) {
    // The manager is fetched before the scene is loaded again, so it is older than the canvas it
    // has to cover.
    PopupManager& popups = PopupManager::Instance();
    world.LoadScene("HomeScene");
    int answers = 0;
    popups.Show("Notice", "Short.", PopupType::Inform, "", "", [&](bool) { ++answers; });
    world.Run(0.4f);
    world.Tap("PopupManager(Clone)/Panel/Frames/Message/Buttons/Ok");
    EXPECT_EQ(answers, 1);
}

TEST_F(Messages, SaveConflictChoice) {
    for (bool server : {true, false}) {
        // Neither true nor false compares equal to -1, so a missing answer fails in both passes.
        int answer = -1;
        PopupManager::Instance().ShowSaveFileCompare(
            {.maxCampainLevel = 3, .gold = 1240, .crystal = 8, .shipUnlockedCount = 1, .totalShipUpgradeLevel = 4},
            {.maxCampainLevel = 27,
             .gold = 48250,
             .crystal = 1320,
             .shipUnlockedCount = 4,
             .totalShipUpgradeLevel = 61,
             .syncTime = 1793394249},
            [&](bool old) { answer = old; });
        world.Run(0.4f);
        // Back must not dismiss this choice, since the taps below still need the two cards.
        Back();
        const std::string row = "PopupManager(Clone)/Panel/Frames/Saves/Row/";
        world.Tap(row + (server ? "LocalSave" : "ServerSave"));   // meant for what was there before
        world.Run(0.8f);
        // This is the tap that counts. The earlier one on the other card came too soon, and the
        // later one finds the choice already made. With server true the order is local, server,
        // local, and the answer is still true.
        world.Tap(row + (server ? "ServerSave" : "LocalSave"));
        world.Run(0.4f);
        world.SaveScreenshot(server ? "save-choice" : "save-choice-local");
        world.Tap(row + (server ? "LocalSave" : "ServerSave"));
        world.Run(1.2f);
        EXPECT_EQ(answer, server);
    }
}

TEST_F(Messages, NotEnoughPopup) {
    // The shop button is only offered from level 8, and the tap below needs it.
    Save().SetCurrentLevelUnlock(8);
    int redirects = 0;
    PopupNotEnought::Offer("txt_tooltip_not_enought_gold", "btn_gotoshop", [&] { ++redirects; });
    world.Run(0.4f);
    world.SaveScreenshot("not-enough");
    // No action has been set for the left button, so clicking it leaves the popup open.
    PopupNotEnought::GetInstance()->Switch_Left_OnClick();
    EXPECT_TRUE(PopupNotEnought::IsOpen());
    world.Tap("UICanvas/Layers/NotEnough(Clone)/Frame/Center/Button");
    EXPECT_EQ(redirects, 1);
    EXPECT_FALSE(PopupNotEnought::IsOpen());
    PopupNotEnought::Offer("txt_tooltip_not_enought_piece", "btn_gotogacha", [&] { ++redirects; });
    PopupNotEnought* popup = PopupNotEnought::GetInstance();
    popup->SetTextLeftButton("btn_later");
    popup->SetActionLeftButton([] {});
    popup->SetTextRightButton("btn_gotoshop");
    popup->SetActionRightButton([] {});
    world.Run(0.4f);
    world.SaveScreenshot("not-enough-pieces");
    // Back closes the popup without following the offer, so redirects stays at 1.
    Back();
    EXPECT_EQ(redirects, 1);
    EXPECT_FALSE(PopupNotEnought::IsOpen());
}

TEST_F(Messages, NotEnoughPopupLeadsToNoLockedTab) {
    // Each pair sits on either side of an unlock: btn_gotogacha appears at level 4 but not at 3,
    // btn_gotoshop at 8 but not at 7.
    const struct {
        int level;
        const char* button;
        bool isShown;
    } cases[] = {
        {3, "btn_gotogacha", false}, {4, "btn_gotogacha", true}, {7, "btn_gotoshop", false}, {8, "btn_gotoshop", true}};
    for (const auto& [level, button, isShown] : cases) {
        Save().SetCurrentLevelUnlock(level);
        PopupNotEnought::Offer("txt_tooltip_not_enought_gold", button, [] {});
        EXPECT_EQ(PopupNotEnought::GetInstance()->GetNode()->Child("Frame/Center")->IsActive(), isShown) << level;
        PopupNotEnought::Close();
    }
}

TEST_F(Messages, BackKeyConfirmsQuit) {
    Application::TakeQuitRequest();   // random play in an earlier test may have left one
    Back();
    EXPECT_TRUE(QuitPopup::IsOpen());
    world.SaveScreenshot("quit");
    // The second Back cancels the popup, so no quit request may be left behind.
    Back();
    EXPECT_FALSE(QuitPopup::IsOpen());
    EXPECT_FALSE(Application::TakeQuitRequest());
}

TEST_F(Messages, NewsAccountAndSupportPopups) {
    world.Tap("UICanvas/Layers/Home(Clone)/Right/News");
    world.Run(0.4f);
    world.SaveScreenshot("news");
    Back();
    EXPECT_FALSE(PopupAnnounce::IsOpen());
    PopupConfirmSaveFb::GetInstance()->Show(LAYER_TYPE::POPUP);
    world.Run(0.4f);
    world.SaveScreenshot("link-account");
    auto* question = PopupConfirmSaveFb::GetInstance()->GetNode()->Child("Frame/Question")->Get<Text>();
    EXPECT_TRUE(question->text.find("--server") != std::string::npos) << question->text;
    PopupConfirmSaveFb::GetInstance()->BindButton();
    world.Run(0.3f);
    EXPECT_FALSE(PopupConfirmSaveFb::IsOpen());
    Back();   // closes the pilot account's dialog

    std::string opened;
    // Records the address instead of opening it, and returns true. It refers to a local string, so
    // linkOpener has to be cleared before the test ends.
    linkOpener = [&](const std::string& address) { return opened = address, true; };
    world.Tap("UICanvas/Layers/Home(Clone)/Right/Support");
    EXPECT_TRUE(opened.starts_with("mailto:support@")) << opened;
    world.Tap("UICanvas/Layers/Home(Clone)/Right/Settings");
    world.Run(0.4f);
    // Searches by name at any depth, so the test doesn't depend on how the settings are nested.
    world.Tap(Scene::Find("UICanvas/Layers/Settings(Clone)")->FindDescendant("Support"));
    world.Run(0.4f);
    world.SaveScreenshot("support");
    world.Tap("UICanvas/CustomerSupport(Clone)/Frame/Write");
    world.Run(0.4f);
    world.Tap("UICanvas/Layers/ContactUs(Clone)/Frame/Message");
    Keys::Type("My second drone is gone since yesterday. It was a Kestrel.");
    world.Run(0.2f);
    world.SaveScreenshot("support-form");
    Scene::Find("UICanvas/Layers/ContactUs(Clone)/Frame/Message")->Get<InputField>()->EndTyping();
    world.Tap("UICanvas/Layers/ContactUs(Clone)/Frame/Buttons/Send");
    linkOpener = nullptr;
    // The message comes last in the address, with its spaces written as %20 and its full stops
    // unchanged.
    EXPECT_TRUE(opened.ends_with("body=My%20second%20drone%20is%20gone%20since%20yesterday.%20It%20was%20a%20Kestrel."))
        << opened;
}

TEST_F(Messages, RewardsFlyToCounter) {
    for (const char* burst : {"UI/Effects/GoldBurst", "UI/Effects/CrystalBurst"}) {
        // The burst destroys itself, and a Ref can be tested after that. At 1.25 seconds an icon
        // has to be on its counter, and by 2.25 the burst must be gone.
        Ref<Node> icons = Instantiate(burst, Scene::Find("UICanvas"));
        icons->SetWorldPosition({0, 0});
        world.Run(0.45f);
        world.SaveScreenshot(icons->name);
        world.Run(0.8f);
        const char* counter = icons->name.starts_with("Gold") ? "icon_gold" : "icon_ruby";
        EXPECT_LT(Distance(icons->Child(3)->WorldPosition(), Scene::Find(counter)->WorldPosition()), 0.01f);
        world.Run(1);
        EXPECT_FALSE(icons);
    }
}

}   // namespace
