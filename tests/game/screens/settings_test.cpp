#include "game/core/event_dispatcher.h"
#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/settings/popup_setting_laguage.h"
#include "game/screens/settings/ui_setting_controller.h"
#include "harness/world.h"
#include "platform/input/keys.h"
#include "platform/io/preferences.h"
#include "platform/ui/input_field.h"

namespace {

void PressBack(World& world) {
    Keys::Press(Key::Back);
    world.Run(0.1f);
    world.Run(0.3f);
}

TEST(Settings, ApplyImmediatelyAndPersist) {
    World world("HomeScene");
    world.Run(0.5f);
    UINavigatorController::Instance()->Setting_OnClick();
    world.Run(0.4f);
    world.SaveScreenshot("settings");
    const std::string frame = "UICanvas/Layers/Settings(Clone)/Frame/";
    world.Tap(frame + "Switches/Sound/Switch");
    EXPECT_EQ(Preferences::Get("SoundOn", 1), 0);
    EXPECT_EQ(Preferences::Get("MusicOn", 1), 1);
    for (const auto& [picture, style] : {std::pair{"A", 1}, {"B", 0}, {"B", 0}, {"A", 1}}) {
        world.Tap(frame + "Switches/Control/Styles/" + picture);
        EXPECT_EQ(Preferences::Get("ControlStyle", 1), style) << picture;
    }

    world.Tap(frame + "Player/Name");
    Keys::Type("Stella");
    world.Run(0.3f);
    world.SaveScreenshot("settings-typing");
    auto* field = Scene::Find(frame + "Player/Name")->Get<InputField>();
    field->EndTyping();
    DataKeeper& keeper = Save();
    EXPECT_EQ(keeper.GetPlayerFbName(), "Stella");
    field->BeginTyping();
    for (int letter = 0; letter < 6; ++letter) Keys::Press(Key::Backspace), world.Run(0.05f), world.Run(0.05f);
    EXPECT_EQ(field->Value(), "");
    field->EndTyping();
    EXPECT_EQ(field->Value(), "Stella");

    PressBack(world);
    EXPECT_FALSE(UISettingController::IsOpen());
}

TEST(Settings, LanguageChangeUpdatesText) {
    World world("HomeScene");
    world.Run(0.5f);
    UISettingController::OpenPopup();
    UISettingController::GetInstance()->ChangeLaguage_OnClick();
    EXPECT_FALSE(UISettingController::IsOpen());
    world.Run(0.4f);
    world.SaveScreenshot("language");
    const std::string list = "UICanvas/Layers/Language(Clone)/Frame/List/";
    world.Tap(list + "Russian");
    world.Run(0.3f);
    world.Tap(list + "Russian");
    EXPECT_EQ(Localization::LocalizationManager::Instance().GetLanguage(), 2);
    int selected = 0;
    for (Toggle* toggle : Scene::Find("Language(Clone)")->GetAllInChildren<Toggle>()) selected += toggle->IsOn();
    EXPECT_EQ(selected, 1);
    EXPECT_EQ(Scene::Find("Language(Clone)")->Child("Frame/Title/Text")->Get<Text>()->text,
              UILocalization::GetLocalizedValue("tit_language"));
    PressBack(world);
    EXPECT_FALSE(PopupSettingLaguage::IsOpen());
    UISettingController::OpenPopup();
    world.Run(0.4f);
    world.SaveScreenshot("settings-russian");
}

}   // namespace

TEST(DeveloperPanel, OpensTheLevelAfterThoseWon) {
    World world("HomeScene");
    Save().PlayLevel(1);   // tried, but not won
    Node* panel = Instantiate("UI/Start/ConfigTestPanel", Scene::Find("UICanvas"));
    world.Run(0.5f);
    panel->Child("Frame/LevelUnlock/Input")->Get<InputField>()->Set("33");
    world.Tap(panel->Child("Frame/Buttons/Apply"));
    world.Run(0.1f);
    EXPECT_EQ(Save().GetMaxLevel(), 34);
}
