#include <gtest/gtest.h>

#include "backend/database.h"
#include "game/app/managers.h"
#include "game/core/app_settings.h"
#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/screens/developer/gift_code_manager.h"
#include "game/screens/duel/tab_pvp_mode.h"
#include "game/screens/home/popup_announce.h"
#include "game/screens/home/ui_home_controller.h"
#include "game/screens/rewards/popup_rewards_received.h"
#include "game/screens/rewards/reward_cell.h"
#include "game/screens/settings/customer_support_controller.h"
#include "game/screens/social/chat_panel.h"
#include "game/screens/social/create_gift_code.h"
#include "game/screens/social/fb_friend_controller.h"
#include "game/screens/social/leaderboard.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/online/account_preferences.h"
#include "game/services/online/auto_load_mail_to_local.h"
#include "game/services/online/context.h"
#include "game/services/online/fb_manager.h"
#include "game/services/online/flag_manager.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"
#include "game/services/online/remote_settings.h"
#include "game/services/online/reply.h"
#include "game/services/online/sync_data_manager.h"
#include "game/session/check_live_time.h"
#include "game/ui/base_box.h"
#include "harness/slow_disk.h"
#include "harness/test_service.h"
#include "harness/world.h"
#include "platform/input/keys.h"
#include "platform/io/preferences.h"
#include "platform/net/web.h"
#include "platform/os/links.h"
#include "platform/ui/input_field.h"
#include "platform/ui/list.h"
#include "platform/ui/scroll_view.h"

namespace {

using namespace Plumwing::Chat;
using protocol::Statistic;

constexpr const char* cannotConnect = "Cannot connect to server. Please try again later!";

// Whether an active text under `root`, or anywhere, is that text or that key's.
bool Shows(const std::string& textOrKey, const Node* root = nullptr) {
    const std::string text = Translate(textOrKey);
    auto texts = root ? root->GetAllInChildren<Text>(Node::Filter::Active) : Scene::FindAll<Text>();
    return std::ranges::count(texts, text, &Text::text) > 0;
}

struct Social : testing::Test {
    void GoHome() {
        CheckLiveTime::isDailyGiftShowed = true;
        StartOnline();
        world.LoadScene("HomeScene");
        world.Run(0.5f);
    }
    void Tap(const Node& root, const std::string& path) {
        ASSERT_TRUE(root.Child(path)) << path;
        world.Tap(root.Child(path));
        world.Run(0.4f);
    }
    void TapHome(const std::string& path) { Tap(*UIHomeController::Instance()->GetNode(), path); }
    static void Type(const Node& root, const std::string& path, const std::string& text) {
        root.Child(path)->Get<InputField>()->Set(text);
    }
    void Back() {
        Keys::Press(Key::Back);
        world.Run(0.4f);
    }

    Node& OpenPilotDialog() {
        TapHome("Left/Save");
        Tap(*Scene::Find("LinkAccount(Clone)"), "Frame/Link");
        return *Scene::Find("PilotAccount(Clone)");
    }
    // Returns the dialog in the frame in which the pilot is sent.
    Ref<Node> BeginCreatingPilot() {
        Node& dialog = OpenPilotDialog();
        Type(dialog, "Frame/Form/Name", "Juno");
        Type(dialog, "Frame/Form/Password", "long enough");
        dialog.Child("Frame/Submit")->Get<Button>()->Tap();
        return &dialog;
    }
    void SubmitPilot(Node& dialog, const std::string& name, const std::string& password) {
        Type(dialog, "Frame/Form/Name", name);
        Type(dialog, "Frame/Form/Password", password);
        Tap(dialog, "Frame/Submit");
    }

    void Redeem(const std::string& code) {
        CreateGiftCode::Instance().Init();
        world.Run(0.4f);
        Node& popup = *Scene::Find("GiftCode(Clone)");
        Type(popup, "Frame/Code", code);
        Tap(popup, "Frame/Ok");
    }

    Node& OpenSupportForm() {
        PopupContactUs::GetInstance()->Show(LAYER_TYPE::POPUP);
        world.Run(0.4f);
        return *PopupContactUs::Instance()->GetNode();
    }

    void Say(TestDevice& player, MessageChat message) {
        if (message.idPackage.empty()) message.idPackage = AppSettings::Instance().identifier;
        EXPECT_FALSE(player.Call(protocol::SendChat{WORLD_CHANNEL, WriteRecord(message).Write()}).error);
        world.Run(0.2f);
    }
    static Node& ChatBody() { return *ChatPanel::Instance()->GetNode()->Child("Overlay/Panel/Body"); }
    static std::vector<MessageChat>& ChatMessages() { return Scene::Find<ChatWrapper>()->MessageList; }

    // The developers' leaderboard tools post level 1000.
    TestService service{{.bulkMessages = {0.001, 100}, .levels = 1000, .chatTexts = {0.001, 100}}};
    World world{"", {.service = &service}};
};

TEST_F(Social, FirstLoginCreatesAnAccountAndFindsTheCountry) {
    const std::string language = std::getenv("LANG") ? std::getenv("LANG") : "C";
    setenv("LANG", "de_AT.UTF-8", 1);
    service.Publish(R"({"remoteSettings": {"APIInfo": {"a": 1}}})");
    bool isRefused = false;
    MyPlayFabManager::GetLeaderboard({"Default", 0, 1},
                                     [&](const auto& board) { isRefused = board.error->message == "Not Login"; });
    EXPECT_TRUE(isRefused);
    service.forge = [](Json& message) {
        if (Json result = message["result"]; result.Has("identity")) {
            result.Set("country", "KP");   // the server can't choose the player's flag
            message.Set("result", result);
        }
    };
    GoHome();
    setenv("LANG", language.c_str(), 1);
    EXPECT_EQ(MyPlayFabManager::Instance().statusLogin, MyPlayFabManager::Status::LoggedOn);
    EXPECT_EQ(Preferences::Get("IS_SYNC_CLOUD_FIRST_TIME", 0), 1);
    EXPECT_EQ(MyPlayFabManager::Instance().GetDataTile("AndroidVersion"), "60");
    EXPECT_EQ(Context::CountryCode(), Country::AT);
    EXPECT_EQ(FlagManager::Instance().GetMyContryName(), "Austria");

    Reply<std::optional<RemoteSettings::Values>> settings;
    RemoteSettings::Fetch(settings.Callback());
    Json change = WriteRecord(protocol::ScoreChange{10, MyPlayFabManager::AccountId()}), score;
    PlayfabUtils::ExecuteCloudScript("AddScorePvP", change, [&](const Json& result) { score = result; });
    world.Run(0.1f);
    EXPECT_EQ(settings->value().at("APIInfo"), R"({"a":1})");
    EXPECT_EQ(score["currentScore"].AsInt(), 10);
}

TEST_F(Social, AServerThatRefusesEachLoginIsNotAskedWithoutEnd) {
    int refusals = 0;
    service.forge = [&](Json& message) {
        if (!message["result"].Has("profile")) return;
        ++refusals;
        message.Remove("result");
        message.Set("error", static_cast<int>(protocol::ErrorCode::AccountNotFound));
    };
    GoHome();
    EXPECT_EQ(refusals, 1);
}

TEST_F(Social, OnlyTheGamesOwnSwitchesAreTakenFromTheOperator) {
    Preferences::Set("usedropratemod", 1);
    service.Publish(R"({"remoteSettings": {"show_notify": 1, "show_cross_ads": "1", "enble_buff_damage_purchase": 2,
                                           "dynamicbonusmax": 10, "usedynamicdifficulty": {"a": 1}, "testmode": 1}})");
    world.ExpectError("remote setting");
    GoHome();
    const std::map<std::string, int> expected{
        {"show_notify", 1}, {"show_cross_ads", 1},       {"dynamicbonusmax", 10}, {"enble_buff_damage_purchase", 0},
        {"testmode", 0},    {"usedynamicdifficulty", 0}, {"usedropratemod", 1}};
    for (const auto& [key, value] : expected) EXPECT_EQ(Preferences::Get(key, 0), value) << key;

    // They end with the visit to that server.
    service.Publish("{}");
    Preferences::Set("PlayFabAccount", "another server/A1");
    OnlineService::Main().Close();
    OnlineService::Main().Open();
    world.Run(0.3f);
    for (const auto& [key, value] : expected) EXPECT_FALSE(Preferences::Has(key)) << key;
}

TEST_F(Social, OnlyMaxReplacesOnlyALowerValue) {
    GoHome();
    int stored = -1;
    for (auto [value, onlyMax, expected] :
         {std::tuple{9, true, 0}, {5, false, 5}, {4, true, 5}, {9, true, 9}, {2, false, 2}}) {
        MyPlayFabManager::PostScore(Statistic::Campaign, value, onlyMax);
        world.Run(0.1f);
        MyPlayFabManager::GetPositionLB("Default", [&](const protocol::BoardEntry& entry) { stored = entry.value; });
        world.Run(0.1f);
        EXPECT_EQ(stored, expected) << value;
    }
}

TEST_F(Social, PilotDialogSaysWhyItFailsAndThenLinks) {
    auto owner = service.NewPlayer("Taken");
    GoHome();
    Node& dialog = OpenPilotDialog();
    EXPECT_TRUE(Shows("txt_on_this_device", &dialog));
    service.PoseAsServer();
    world.Run(0.1f);
    EXPECT_TRUE(Shows("txt_pilot_other_password", &dialog)) << "a server could sign in with it elsewhere";
    for (auto [name, password, reason] : {std::tuple{"J", "long enough", "txt_pilot_bad_name"},
                                          {"Juno", "short", "txt_pilot_short_password"},
                                          {"taken", "long enough", "txt_pilot_name_taken"}}) {
        SubmitPilot(dialog, name, password);
        EXPECT_TRUE(Shows(reason, &dialog)) << reason;
    }
    Tap(dialog, "Frame/Form/Modes/SignIn");
    SubmitPilot(dialog, "Taken", "not the password");
    EXPECT_TRUE(Shows("txt_pilot_wrong_password", &dialog));
    EXPECT_FALSE(Shows("not the password"));

    Tap(dialog, "Frame/Form/Modes/New");
    SubmitPilot(dialog, " Juno ", "long enough");
    EXPECT_FALSE(Scene::Find("PilotAccount(Clone)"));
    EXPECT_TRUE(Shows("Account successfully bound!"));
    EXPECT_FALSE(UIHomeController::Instance()->GetNode()->Child("Left/Save")->IsActive());
    EXPECT_EQ(Scene::Find("UICanvas/Layers/Navigator/Header/Avatar/Picture")->Get<Sprite>()->PictureName(),
              MyPlayFabManager::AvatarURL());
    EXPECT_EQ(LeaderboardStatic::Get(BoardKind::Global).records.back().name, "Juno");

    FBManager::Instance().queryMe = [](const FBManager::OnAnswer& answer) {
        answer(Json::Parse(R"({"name": "Juno", "friends": {"data": [{"id": "7"}, {}, {"id": "8"}, {"id": "7"}]}})"));
    };
    FBManager::Instance().OnFocusChange(true);
    EXPECT_EQ(Save().GetListFriendsFB(), (std::vector<std::string>{"7", "8"}));
    auto* cell = Instantiate("UI/Online/Friend", Scene::Find("UICanvas"))->Get<FbFriendController>();
    cell->SetUserProfile({.name = "A friend"});
    cell->AvatarOnclick();
    EXPECT_TRUE(Shows("A friend"));
}

TEST_F(Social, APilotWhoseCreationWasNeverAnsweredIsLinkedByTheNextTry) {
    GoHome();
    const Ref<Node> dialog = BeginCreatingPilot();
    ASSERT_TRUE(world.RunUntil([&] { return !service.GetDatabase().Run("SELECT id FROM pilots").empty(); }, 1));
    service.SetNetwork(Network::Offline);
    world.Run(0.4f);
    EXPECT_TRUE(Shows(cannotConnect, dialog));
    service.SetNetwork(Network::Online);
    Tap(*dialog, "Frame/Submit");
    EXPECT_FALSE(dialog);
    EXPECT_EQ(MyPlayFabManager::FacebookUserName(), "Juno");
}

TEST_F(Social, PilotDialogWaitsForTheCloudSaveAndReportsItsFailure) {
    GoHome();
    const Ref<Node> dialog = BeginCreatingPilot();
    ASSERT_TRUE(world.RunUntil([] { return SyncDataManager::Instance().IsReading(); }, 1));
    service.SetNetwork(Network::Silent);
    world.Run(5);
    EXPECT_TRUE(dialog);
    world.Run(2);
    EXPECT_FALSE(dialog);
    EXPECT_TRUE(Shows("txt_save_check_failed"));
}

TEST_F(Social, DevelopersLeaderboardToolsWork) {
    GoHome();
    MyPlayFabManager::PostScore(Statistic::Campaign, 5);
    Node& menu = *Instantiate("UI/Online/Legacy/LeaderboardMenu", Scene::Find("UICanvas"));
    world.Run(0.4f);
    Tap(menu, "Frame/Post");
    EXPECT_EQ(service.GetDatabase().Run("SELECT id FROM accounts WHERE campaign = 1000", {}).size(), 1u);

    Component& opener = *Instantiate("UI/Online/Legacy/LeaderboardOpener")->Get<Component>();
    for (int round = 0; round < 2; ++round) {
        world.Run(1.8f);
        EXPECT_FALSE(CreateLeaderboard::Instance().IsActive());
        world.Run(0.4f);
        EXPECT_TRUE(CreateLeaderboard::Instance().IsActive());
        opener.Call("RemovePopup");
    }
}

TEST_F(Social, LeaderboardsShowRealRanksAndOpenProfiles) {
    std::vector<std::unique_ptr<TestDevice>> rivals;
    for (int level = 100; level > 43; --level) {
        rivals.push_back(service.NewPlayer(level == 100 ? "Champion" : ""));
        rivals.back()->Call(protocol::SetStatistic{"Default", level});
    }
    rivals.front()->Call(protocol::SetStatistic{"Stars", 271});
    GoHome();
    TapHome("Left/Ranking");
    Node& screen = *Scene::Find("Leaderboard(Clone)");
    List& list = *screen.GetInChildren<List>();
    EXPECT_EQ(list.Count(), 50);
    EXPECT_TRUE(Shows("58", screen.Child("Page/Board/Mine")));
    world.Tap(list.RowAt(0));
    world.Run(0.4f);
    for (const char* text : {"Champion", "100", "271"})
        EXPECT_TRUE(Shows(text, Scene::Find("UserInfoOther(Clone)"))) << text;
    Back();

    Tap(screen, "Page/Board/Tabs/AroundMe");
    Node* own = list.RowAt(list.Count() - 1);
    ASSERT_TRUE(own);
    EXPECT_TRUE(own->Child("Mine")->IsActive());
    EXPECT_TRUE(Shows("58", own));
    EXPECT_FALSE(list.RowAt(list.Count() - 2)->Child("Mine")->IsActive());
    Back();
    EXPECT_TRUE(UIHomeController::IsOpen());
    EXPECT_TRUE(Scene::Find("UICanvas/Layers/Navigator/Header/Avatar"));

    // Progress shows on the way back from a battle.
    for (int level = 1; level <= 45; ++level) Save().UpdateLevelProgress(level, true, true, true, true, false);
    GoHome();
    EXPECT_EQ(LeaderboardStatic::Get(BoardKind::Country).rank, "57");

    // The old screen loads a page whenever its end is reached.
    auto* view = Instantiate("UI/Online/Legacy/LeaderboardMenu", Scene::Find("UICanvas"))->GetInChildren<ScrollView>();
    for (size_t rows : {20, 40, 58, 58}) {
        world.Run(0.2f);
        EXPECT_EQ(view->Content()->ChildCount(), rows);
        view->ScrollTo(1e6f, ScrollView::ScrollMode::Instant);
    }
}

TEST_F(Social, GiftCodesAreCheckedRecordedAndGrantedOnce) {
    service.Publish(R"({"giftCodes": {"WELCOME": "gold_small_amount-1000;CRYSTAL_SMALL_AMOUNT-50",
        "WELCOM": "GOLD_SMALL_AMOUNT-1", "BROKEN": "GOLD_SMALL_AMOUNT-5;MOON-1", "NETWORK": "GOLD_SMALL_AMOUNT-7"}})");
    GoHome();
    constexpr const char *invalid = "Invalid code!", *redeemed = "Error. The gift code is already redeemed.";
    const std::tuple<const char*, int, const char*> cases[] = {{"", 0, "Please enter your gift code!"},
                                                               {"SHORT", 0, invalid},
                                                               {"welcome", 0, invalid},
                                                               {"AndroidVersion", 0, invalid},
                                                               {"BROKEN", 0, invalid},
                                                               {"WELCOME", 1000, "tit_received"},
                                                               {"WELCOME", 0, redeemed},
                                                               {"WELCOM", 1, "tit_received"}};
    for (auto [code, gold, message] : cases) {
        const int before = Save().Gold();
        Redeem(code);
        EXPECT_EQ(Save().Gold() - before, gold) << code;
        EXPECT_TRUE(Shows(message)) << code;
        PopupRewardsReceived::Close();
    }

    // The account remembers even if the save doesn't.
    Save().NewData();
    Redeem("WELCOME");
    EXPECT_TRUE(Shows(invalid));

    service.SetNetwork(Network::Failing);
    Redeem("NETWORK");
    EXPECT_TRUE(CreateGiftCode::Instance().IsOpen());
    service.SetNetwork(Network::Online);
    int accepted = 0;
    for (int tap = 0; tap < 2; ++tap)
        CheckGiftCode("NETWORK",
                      [&](const GiftResult& result) { accepted += result.outcome == GiftResult::Outcome::Accepted; });
    world.Run(1);
    EXPECT_EQ(accepted, 1);

    for (const char* content : {"GOLD_SMALL_AMOUNT", "GOLD_SMALL_AMOUNT-", "GOLD_SMALL_AMOUNT--5",
                                "GOLD_SMALL_AMOUNT-5x", "GOLD_SMALL_AMOUNT-99999999999", "NONE_ITEM-1"})
        EXPECT_FALSE(ParseGiftContent(content)) << content;
    std::string items = "CRYO_PIECES-1";
    for (int item = 1; item < 10; ++item) items += ";CRYO_PIECES-1";
    EXPECT_FALSE(ParseGiftContent(items)) << "the popup has room for nine";
    EXPECT_EQ(GiftCodeManager::GenerateNewGifCode("AB#CDEF", "").remain, 5);
}

TEST_F(Social, MoreGiftsOfACodeTakeMoreRows) {
    GoHome();
    for (auto [count, rows] : {std::pair{3, 1u}, {4, 2u}, {6, 2u}, {7, 3u}, {9, 3u}}) {
        std::string content = "GOLD_SMALL_AMOUNT-1";
        for (int gift = 1; gift < count; ++gift) content += ";GOLD_SMALL_AMOUNT-1";
        const std::string code = "GIFTS" + std::to_string(count);
        service.Publish(R"({"giftCodes": {")" + code + R"(": ")" + content + R"("}})");
        Redeem(code);
        ASSERT_TRUE(PopupRewardsReceived::IsOpen()) << count;
        std::set<float> heights;
        for (const RewardCell* cell : PopupRewardsReceived::Instance()->GetNode()->GetAllInChildren<RewardCell>())
            heights.insert(std::round(cell->GetNode()->LocalPosition().y));
        EXPECT_EQ(heights.size(), rows) << count;
        PopupRewardsReceived::Close();
    }
}

TEST_F(Social, GiftsThatComeLateCoverNoBattle) {
    service.Publish(R"({"giftCodes": {"WELCOME": "GOLD_SMALL_AMOUNT-1000"}})");
    GoHome();
    service.SetNetwork(Network::Silent);
    Redeem("WELCOME");
    world.LoadScene("SceneInGame");
    const int before = Save().Gold();
    service.SetNetwork(Network::Online);
    world.Run(1);
    EXPECT_EQ(Save().Gold() - before, 1000);
    EXPECT_FALSE(PopupRewardsReceived::IsOpen());
    GoHome();
    EXPECT_TRUE(PopupRewardsReceived::IsOpen());
}

TEST_F(Social, RandomGiftsOfACodeAreDrawn) {
    service.Publish(R"({"giftCodes": {"LUCKY7": "RANDOM_BOOSTER-7"}})");
    GoHome();
    Redeem("LUCKY7");
    EXPECT_EQ(Save().BoosterGunCount() + Save().BoosterShieldCount() + Save().BoosterOverloadCount(), 7);
}

TEST_F(Social, GiftCodesWhoseAnswersWereLostAreStillGranted) {
    service.Publish(R"({"giftCodes": {"FIRST1": "GOLD_SMALL_AMOUNT-1", "SECOND": "GOLD_SMALL_AMOUNT-20",
                                      "THIRD3": "GOLD_SMALL_AMOUNT-300"}})");
    GoHome();
    const SlowDisk disk;
    auto recorded = [&] {
        const auto rows = service.GetDatabase().Run("SELECT value FROM user_data", {});
        return rows.empty() ? "" : rows[0].Text(0);
    };
    for (const char* code : {"FIRST1", "SECOND"}) {
        CheckGiftCode(code, [](const GiftResult&) {});
        const std::string before = recorded();
        ASSERT_TRUE(world.RunUntil([&] { return recorded() != before; }, 1));
        EXPECT_NE(ReadFile(DataFolder() + "/preferences.json")->find(code), std::string::npos) << "lost to a kill";
        OnlineService::Main().Close();
        OnlineService::Main().Open();
        world.Run(0.5f);
    }
    const int before = Save().Gold();
    for (const char* code : {"THIRD3", "FIRST1", "SECOND"}) Redeem(code);
    EXPECT_EQ(Save().Gold() - before, 321);
}

TEST_F(Social, GiftCodeThatWasNotRecordedMayBeRedeemedElsewhere) {
    GoHome();
    auto redeem = [&](Network networkForTheWrite) {
        Reply<GiftResult> result;
        CheckGiftCode("WELCOME", result.Callback());
        service.SetNetwork(networkForTheWrite);
        world.Run(0.5f);
        service.SetNetwork(Network::Online);
        return result->outcome;
    };
    using enum GiftResult::Outcome;
    EXPECT_EQ(redeem(Network::Failing), NoConnection);
    SaveFiles::Protect(DataFolder());
    EXPECT_EQ(redeem(Network::Online), NotSaved);
    SaveFiles::Reset();
    EXPECT_TRUE(service.GetDatabase().Run("SELECT name FROM user_data", {}).empty());
    MyPlayFabManager::UpdateUserData(false, "PlayfabDataGiftCode", R"({"keys":["WELCOME"]})", [](bool) {});
    EXPECT_EQ(redeem(Network::Online), Invalid);
}

TEST_F(Social, GiftCodesOfTwoDevicesAreBothRecorded) {
    service.Publish(R"({"giftCodes": {"WELCOME": "GOLD_SMALL_AMOUNT-1", "SECOND": "GOLD_SMALL_AMOUNT-20"}})");
    GoHome();
    Reply<GiftResult> result;
    CheckGiftCode("WELCOME", result.Callback());
    MyPlayFabManager::UpdateUserData(false, "PlayfabDataGiftCode", R"({"keys":["OTHER1"]})", [](bool) {});
    Reply<MyPlayFabManager::UserValue> stored;
    ASSERT_TRUE(world.RunUntil([&] { return !result.IsRunning(); }, 1));
    EXPECT_EQ(result->outcome, GiftResult::Outcome::Accepted);
    MyPlayFabManager::GetUserData(false, "PlayfabDataGiftCode", stored.Callback());
    ASSERT_TRUE(world.RunUntil([&] { return !stored.IsRunning(); }, 1));
    EXPECT_EQ(stored->text, R"({"keys":["OTHER1","WELCOME"]})");

    // A hostile server could go on like this for ever.
    service.forge = [](Json& message) {
        if (message["result"]["values"].Has("PlayfabDataGiftCode"))
            message.Set("result", Json::Parse(R"({"values": {}})"));
        if (message["result"] != Json::MakeObject()) return;
        message.Remove("result");
        message.Set("error", static_cast<int>(protocol::ErrorCode::Changed));
    };
    Reply<GiftResult> refused;
    CheckGiftCode("SECOND", refused.Callback());
    ASSERT_TRUE(world.RunUntil([&] { return !refused.IsRunning(); }, 1));
    EXPECT_EQ(refused->outcome, GiftResult::Outcome::NoConnection);
}

TEST_F(Social, MailArrivesOnceAndStaysDeleted) {
    const std::string letter = "Hello,\n\"pilot\", <#FF0000>fly</> \"\"far\"";
    service.Publish(R"({"mail": [{"id": "1", "text": )" + Json(letter).Write() + "}]}");
    GoHome();
    const Node& dot = *UIHomeController::Instance()->GetNode()->Child("Right/Settings/Notice/Dot");
    EXPECT_TRUE(dot.IsActive());
    Node& form = OpenSupportForm();
    Tap(form, "Frame/Buttons/Mail");
    world.Tap(form.GetInChildren<List>()->RowAt(0));
    world.Run(0.4f);
    EXPECT_TRUE(Shows(letter));
    EXPECT_FALSE(dot.IsActive());
    Tap(form, "Letter/Frame/Delete");
    EXPECT_TRUE(Shows("txt_mail_empty"));
    Back();
    EXPECT_TRUE(PopupContactUs::IsOpen());

    AutoLoadMailToLocal::Instance().GetNode()->Destroy();
    world.Run(0.1f);
    const MailGoogleInfos& again = AutoLoadMailToLocal::Instance().ListMailLocal();
    world.Run(0.5f);
    ASSERT_EQ(again.mails.size(), 1u);
    EXPECT_EQ(again.mails[0].status, MailGoogleInfo::Status::Deleted);
}

TEST_F(Social, EachAccountHasItsOwnMail) {
    const std::string juno = service.NewPlayer("Juno")->AccountId();
    service.Publish(R"({"mail": [{"id": "1", "text": "to all"}, {"id": "2", "text": "to Juno", "to": ")" + juno +
                    "\"}]}");
    GoHome();
    AutoLoadMailToLocal& store = AutoLoadMailToLocal::Instance();
    auto letters = [&] {
        std::string list;
        for (const MailGoogleInfo& mail : store.ListMailLocal().mails)
            list += mail.status == MailGoogleInfo::Status::Deleted ? mail.id + " (deleted)," : mail.content + ",";
        return list;
    };
    EXPECT_EQ(letters(), "to all,");
    store.UpdateMail("1", MailGoogleInfo::Status::Deleted);

    const std::string previous = MyPlayFabManager::StoredAccountKey();
    MyPlayFabManager::LogOnPlayFabFb({"Juno", TestService::password}, [](const auto& error) { EXPECT_FALSE(error); });
    world.Run(1);
    EXPECT_EQ(letters(), "to all,to Juno,");
    AccountPreferences::Switch(MyPlayFabManager::StoredAccountKey(), previous);
    store.OnAccountChange();
    EXPECT_EQ(letters(), "1 (deleted),");
}

TEST_F(Social, AFloodOfLettersLeavesTheNewest) {
    Json flood = Json::Parse(R"({"0": "the oldest"})");
    for (int number = 1000; number < 1200; ++number) flood.Set(std::to_string(number), std::string(4000, 'x'));
    flood.Set("3000", "the newest");
    service.Publish(R"({"mail": [{"id": "1", "text": "replaced"}]})");
    service.forge = [&](Json& message) {
        if (message["result"]["values"].Has("1")) message.Set("result", Json()).Set("values", flood);
    };
    GoHome();
    AutoLoadMailToLocal& store = AutoLoadMailToLocal::Instance();
    EXPECT_EQ(store.ListMailLocal().mails.back().content, "the newest");
    EXPECT_LT(Preferences::Get("MailGoogleInfos", "").size(), 300'000u);

    // Deleted letters need less room.
    const size_t size = store.ListMailLocal().mails.size();
    for (const MailGoogleInfo& mail : std::vector(store.ListMailLocal().mails))
        store.UpdateMail(mail.id, MailGoogleInfo::Status::Deleted);
    store.AddNewMail("4000", std::string(100'000, 'x'));
    EXPECT_EQ(store.ListMailLocal().mails.size(), size + 1);
    EXPECT_LT(store.ListMailLocal().mails.back().content.size(), 20'000u) << "it takes seconds to show";
}

TEST_F(Social, SupportGoesToTheMailProgramOrTheServer) {
    std::string opened;
    linkOpener = [&](const std::string& url) { return !(opened = url).empty(); };
    GoHome();
    Node& form = OpenSupportForm();
    Tap(form, "Frame/Buttons/Send");
    EXPECT_TRUE(Shows("txt_support_empty"));
    Type(form, "Frame/Message", "Help");
    Tap(form, "Frame/Buttons/Send");
    EXPECT_TRUE(opened.starts_with("mailto:") && opened.ends_with("body=Help"));
    linkOpener = nullptr;

    service.PoseAsServer();
    Tap(form, "Frame/Buttons/Send");
    ASSERT_TRUE(Shows("tit_thanks"));
    Back();
    EXPECT_FALSE(PopupContactUs::IsOpen());
    EXPECT_EQ(service.GetDatabase().Run("SELECT * FROM support", {}).size(), 1u);

    linkOpener = [](const std::string&) { return false; };
    TapHome("Right/Support");
    linkOpener = nullptr;
    EXPECT_TRUE(PopupContactUs::IsOpen());
    EXPECT_FALSE(Shows("txt_no_mail"));
}

TEST_F(Social, ChatTrustsTheServiceNotTheMessage) {
    auto ines = service.NewPlayer("Ines"), troll = service.NewPlayer();
    Say(*ines, {.msg = "Earlier"});
    GoHome();
    world.Run(1);
    Say(*troll, {.msg = "a\nb",
                 .username = "Ines",
                 .avatarUrl = "https://evil.example",
                 .playerId = MyPlayFabManager::AccountId(),
                 .size = 9999,
                 .isMine = true,
                 .isExpire = true});
    Say(*troll, {.msg = "Another game", .idPackage = "other"});
    Say(*troll, {.messageType = static_cast<MessageType>(7)});
    troll->Call(protocol::SendChat{WORLD_CHANNEL, "not JSON"});
    Say(*ines, {.messageType = MessageType::Invite, .msg = "Duel?", .roomId = "room"});
    Say(*troll, {.messageType = MessageType::InviteExpire, .roomId = "room"});
    ASSERT_EQ(ChatMessages().size(), 3u);
    const MessageChat forged = ChatMessages()[1];
    EXPECT_EQ(std::tuple(forged.msg, forged.username, forged.avatarUrl, forged.playerId),
              std::tuple("a b", "Anonymous", "", troll->AccountId()));
    EXPECT_FALSE(forged.isMine || forged.isExpire || ChatMessages()[2].isExpire);
    EXPECT_GT(forged.size, 0) << "a thousand messages would be measured when the chat opens";
    EXPECT_EQ(forged.size, ChatMessages()[0].size);

    TapHome("Left/Chat");
    List& list = *ChatBody().GetInChildren<List>();
    Button& invite = *list.RowAt(2)->Child("Bubble/Invite")->Get<Button>();
    EXPECT_TRUE(invite.IsInteractable());
    Say(*ines, {.messageType = MessageType::InviteExpire, .roomId = "room"});
    EXPECT_FALSE(invite.IsInteractable());

    Tap(*list.RowAt(1), "Avatar");
    Tap(*list.RowAt(1), "Block");
    EXPECT_FALSE(Shows("a b"));
    EXPECT_EQ(Preferences::Get("USER_FILTER_KEYS", ""), "," + troll->AccountId());
    Tap(*list.RowAt(1), "Unblock");
    EXPECT_TRUE(Shows("a b"));
    EXPECT_EQ(Preferences::Get("USER_FILTER_KEYS", "?"), "");

    Say(*troll, {.msg = std::string(700, 'W')});
    EXPECT_EQ(std::ssize(ChatMessages().back().msg), maxMessageLength);

    MyPlayFabManager::LogOnPlayFabFb({"Ines", TestService::password}, [](auto) {});
    world.Run(0.5f);
    EXPECT_TRUE(ChatMessages()[0].isMine);
}

TEST_F(Social, ChatKeepsTypingAfterEnter) {
    GoHome();
    TapHome("Left/Chat");
    InputField& field = *ChatBody().Child("Composer/Message")->Get<InputField>();
    field.BeginTyping();
    Keys::Type("Hello");
    Keys::Press(Key::Enter);
    world.Run(0.4f);
    EXPECT_EQ(ChatMessages().size(), 1u);
    EXPECT_TRUE(field.IsTyping());
}

TEST_F(Social, ChatSendsFollowsAndReconnects) {
    auto ines = service.NewPlayer("Ines");
    Save().SetPlayerFbName("Juno");
    GoHome();
    TapHome("Left/Chat");
    Type(ChatBody(), "Composer/Message", "Hello");
    Tap(ChatBody(), "Composer/Send");
    ASSERT_EQ(ChatMessages().size(), 1u);
    EXPECT_TRUE(ChatMessages()[0].isMine);
    EXPECT_EQ(ChatMessages()[0].username, "Juno");
    Type(ChatBody(), "Composer/Message", "Too soon");
    Tap(ChatBody(), "Composer/Send");
    EXPECT_EQ(ChatMessages().size(), 1u);
    world.Run(4.5f);
    Tap(ChatBody(), "Composer/Emoji");
    world.Tap(ChatBody().Child("Emojis")->Child(size_t{1}));
    world.Run(0.2f);
    EXPECT_EQ(ChatMessages().back().emojiId, "laugh");

    List& list = *ChatBody().GetInChildren<List>();
    for (int count = 0; count < 12; ++count) Say(*ines, {.msg = "Again"});
    EXPECT_EQ(list.VisibleRange().end, 14);
    list.ScrollToRow(0);
    Say(*ines, {.msg = "While reading"});
    EXPECT_EQ(list.VisibleRange().begin, 0);

    service.SetNetwork(Network::Offline);
    Say(*ines, {.msg = "Missed"});
    EXPECT_TRUE(ChatBody().Child("Warning")->IsActive());
    service.SetNetwork(Network::Online);
    EXPECT_TRUE(world.RunUntil([] { return ChatMessages().back().msg == "Missed"; }, 11));
    EXPECT_EQ(ChatMessages().size(), 16u);
    Back();
    EXPECT_FALSE(ChatPanel::Instance()->IsOpen());
}

TEST_F(Social, ChatKeepsTheLastThousandMessages) {
    auto ines = service.NewPlayer("Ines");
    GoHome();
    TapHome("Left/Chat");
    Say(*ines, {.msg = "1"});
    backend::Database& database = service.GetDatabase();
    for (int number = 2; number <= 1050; ++number) {
        const MessageChat message{.msg = std::to_string(number), .idPackage = AppSettings::Instance().identifier};
        database.Run("INSERT INTO chat SELECT channel, $1, sender, name, avatar, $2 FROM chat WHERE number = 1",
                     {number, WriteRecord(message).Write()});
    }
    database.Run("UPDATE channels SET last_number = 1050");
    ASSERT_TRUE(world.RunUntil([] { return ChatMessages().back().msg == "1050"; }, 10));
    EXPECT_EQ(ChatMessages().size(), 1000u);
    List& list = *ChatBody().GetInChildren<List>();
    EXPECT_EQ(list.Count(), 1000);
    EXPECT_EQ(list.VisibleRange().end, 1000);
    EXPECT_TRUE(Shows("1050", list.RowAt(999)));

    list.ScrollToRow(500, List::Alignment::Start);
    world.Run(0.1f);
    Say(*ines, {.msg = "While reading"});
    EXPECT_EQ(ChatMessages().size(), 1000u);
    EXPECT_EQ(list.VisibleRange().begin, 499);
}

TEST_F(Social, ChatGoesOnAfterItsServiceWasRestoredFromABackup) {
    auto ines = service.NewPlayer("Ines");
    GoHome();
    TapHome("Left/Chat");
    for (const char* text : {"One", "Two", "Three", "Four"}) Say(*ines, {.msg = text});
    service.GetDatabase().Run("DELETE FROM chat WHERE number > 2");
    service.GetDatabase().Run("UPDATE channels SET last_number = 2");
    service.Restart();
    ASSERT_TRUE(world.RunUntil([&] { return ines->connection.IsConnected(); }, 5));
    world.Run(2);
    Say(*ines, {.msg = "New"});
    std::string texts;
    for (const MessageChat& message : ChatMessages()) texts += message.msg + " ";
    EXPECT_EQ(texts, "One Two New ");
    EXPECT_TRUE(Shows("New", &ChatBody()));
    EXPECT_FALSE(Shows("Four", &ChatBody()));
}

TEST_F(Social, AnalyticsLeaveTheDeviceOnlyForAServer) {
    StartOnline();
    auto batches = [&] { return service.GetDatabase().Run("SELECT * FROM events", {}).size(); };
    AnalyticsManager::ProfileExit();
    world.Run(61);
    EXPECT_EQ(batches(), 0u);
    service.PoseAsServer();
    service.SetNetwork(Network::Failing);
    world.Run(60);
    EXPECT_FALSE(AnalyticsManager::DeviceSink()->Events().empty());
    service.SetNetwork(Network::Online);
    world.Run(120);
    EXPECT_EQ(batches(), 1u);
    EXPECT_TRUE(AnalyticsManager::DeviceSink()->Events().empty());

    AnalyticsManager::ProfileExit();
    Scene::NotifyQuit();   // within a minute
    EXPECT_EQ(batches(), 2u);
    EXPECT_TRUE(DeviceAnalyticsSink(DataFolder() + "/analytics.json").Events().empty()) << "would be sent again";
}

TEST_F(Social, APilotWhoStartsOfflineIsNotAskedForAnAccount) {
    Preferences::Set("FacebookUserId", "Juno");
    service.SetNetwork(Network::Offline);
    GoHome();
    const Node& home = *UIHomeController::Instance()->GetNode();
    EXPECT_TRUE(Shows("btn_ads_noconnection", home.Child("Ways/Duel")));
    world.SaveScreenshot("home-offline");
    TapHome("Ways/Duel");
    ASSERT_TRUE(PopupConfirmSaveFb::IsOpen());
    EXPECT_TRUE(Shows("lb_check_internet"));
    EXPECT_FALSE(Shows("btn_link_account"));
    world.SaveScreenshot("link-account-offline");
}

TEST_F(Social, APlayerWhoIsRefusedReadsWhyAndGetsInLater) {
    std::vector<std::unique_ptr<TestDevice>> neighbours;   // behind the same router
    for (int count = 0; count < 30; ++count) {
        neighbours.push_back(service.NewDevice({}, "game"));
        ASSERT_FALSE(TestDevice::Await(neighbours.back()->connection.LogInDevice(true)).error);
    }
    for (const char* option : {"--new-accounts", "--connections"}) world.ExpectError(option);   // tell the operator
    service.SetNetwork(Network::Outdated);
    GoHome();
    const Node& duel = *UIHomeController::Instance()->GetNode()->Child("Ways/Duel");
    auto expectReasons = [&](const char* badge, const char* sentence, const char* screenshot) {
        ASSERT_TRUE(world.RunUntil([&] { return Shows(badge, &duel); }, 40)) << badge;
        world.SaveScreenshot(std::string("home-") + screenshot);
        world.Tap(&duel);
        world.Run(0.4f);
        EXPECT_TRUE(Shows(sentence));
        EXPECT_FALSE(Shows("btn_link_account"));
        EXPECT_FALSE(Shows("btn_ads_noconnection"));
        world.SaveScreenshot(std::string("link-account-") + screenshot);
        Back();
    };
    expectReasons("txt_duel_update_needed", "txt_account_old_game", "old-game");
    service.SetNetwork(Network::Online);
    expectReasons("txt_duel_too_many_players", "txt_account_too_many_players", "too-many-players");
    EXPECT_TRUE(world.RunUntil(MyPlayFabManager::IsLoggedOnPlayFab, 200));
    EXPECT_FALSE(duel.Child("NeedsAccount")->IsActive());

    while (neighbours.size() + 1 < static_cast<size_t>(backend::Limits().connections))
        neighbours.push_back(service.NewDevice({}, "game"));
    world.Tap(&duel);
    world.Run(0.4f);
    TabPvPMode::Instance()->Entries().OnClickEntryButton(0);
    world.Run(1);
    EXPECT_TRUE(Shows("txt_duel_network_full")) << "a duel needs a connection of its own";
    world.SaveScreenshot("duel-too-many-players");
}

// The parameters are the network's fault, and whether it began before the login.
struct BrokenService : Social, testing::WithParamInterface<std::tuple<Network, bool>> {
    void ExpectSoon(const std::string& text) {
        EXPECT_TRUE(world.RunUntil([&] { return Shows(text); }, 21)) << text;
    }
};

TEST_P(BrokenService, GameReachesHomeAndEachScreenSaysSo) {
    const auto [fault, isFromStart] = GetParam();
    service.PoseAsServer();
    Save().PlayLevel(1);   // or start-up would lead into the first level
    if (isFromStart) service.SetNetwork(fault);
    CheckLiveTime::isDailyGiftShowed = true;
    world.LoadScene("StartingScene");
    ASSERT_TRUE(world.RunUntil([] { return UIHomeController::IsOpen(); }, 9));
    world.Run(1);
    service.SetNetwork(fault);

    Node& dialog = OpenPilotDialog();
    SubmitPilot(dialog, "Juno", "long enough");
    ExpectSoon(cannotConnect);
    Back();

    TapHome("Left/Chat");
    if (fault == Network::Failing && !isFromStart) {
        world.Run(1);
        Type(ChatBody(), "Composer/Message", "Hello");
        Tap(ChatBody(), "Composer/Send");
        EXPECT_TRUE(Shows("txt_message_not_sent") || Shows("txt_chat_offline"));
    } else {
        ExpectSoon("txt_chat_offline");
    }
    ChatPanel::Instance()->ToggleOff();

    Redeem("WELCOME");
    ExpectSoon(cannotConnect);
    world.Run(11);
    CreateGiftCode::Instance().CloseBoard();

    Node& form = OpenSupportForm();
    Type(form, "Frame/Message", "Help");
    Tap(form, "Frame/Buttons/Send");
    ExpectSoon("txt_message_not_sent");
    EXPECT_TRUE(Shows("Help", &form));
}

INSTANTIATE_TEST_SUITE_P(, BrokenService,
                         testing::Combine(testing::Values(Network::Offline, Network::Failing, Network::Silent),
                                          testing::Bool()));

}   // namespace
