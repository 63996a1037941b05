#include "game/core/event_dispatcher.h"
#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/home/popup_announce.h"
#include "game/screens/home/quit_popup.h"
#include "game/screens/home/ui_home_controller.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/map/popup_level_confirm.h"
#include "game/screens/settings/create_customer_support.h"
#include "game/screens/settings/customer_support_controller.h"
#include "game/screens/settings/popup_setting_laguage.h"
#include "game/screens/settings/ui_setting_controller.h"
#include "game/ui/popup_manager.h"
#include "game/ui/popup_not_enought.h"
#include "harness/world.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/group.h"
#include "platform/graphics/text.h"
#include "platform/ui/layout.h"

namespace {

// A visible text and the bounds of its glyphs, in canvas units.
struct VisibleText {
    const Text* text;
    Rect glyphBounds;
};

Rect GlyphBoundsOf(const Text& text) {
    Vec2 size = text.GetTextLayout().Size();
    const Rect& rect = text.LocalRect();
    Vec2 center = rect.Center();
    float margin = std::max(rect.Size().x - size.x, 0.0f) / 2;
    if (text.align == Align::Left) center.x -= margin;
    if (text.align == Align::Right) center.x += margin;
    Vec2 half = size * 0.5f;
    Vec2 low = text.GetNode()->ToWorld(center - half), high = text.GetNode()->ToWorld(center + half);
    return {low * canvasUnits, high * canvasUnits};
}

bool IsVisible(const Text& text) {
    for (const Node* node = text.GetNode(); node; node = node->Parent()) {
        const auto* group = node->Get<Group>();
        if (group && group->alpha < 0.5f) return false;
    }
    // A scroll view clips whatever is outside it.
    if (auto* mask = text.GetNode()->GetInParents<Mask>()) {
        const Rect& rect = mask->GetNode()->GetInParents<Layout>()->LocalRect();
        Vec2 position = mask->GetNode()->ToLocal(text.GetNode()->WorldPosition());
        if (position.y < rect.min.y || position.y > rect.max.y) return false;
    }
    return text.GetNode()->IsActiveInHierarchy() && text.alpha > 0 && !text.text.empty();
}

bool Overlap(const Rect& one, const Rect& other) {
    constexpr float tolerance = 2;   // canvas units
    return one.min.x + tolerance < other.max.x && other.min.x + tolerance < one.max.x &&
           one.min.y + tolerance < other.max.y && other.min.y + tolerance < one.max.y;
}

std::string PathOf(const Node* node) { return node->Parent() ? PathOf(node->Parent()) + "/" + node->name : node->name; }

// Lists the texts under `screen` that overflow, leave the screen or overlap.
std::vector<std::string> FindProblems(const Node& screen) {
    std::vector<std::string> problems;
    std::vector<VisibleText> visible;
    Vec2 edge = Camera::CanvasSize() * 0.5f;
    for (Text* text : screen.GetAllInChildren<Text>(Node::Filter::Active)) {
        if (!IsVisible(*text)) continue;
        std::string name = PathOf(text->GetNode()) + " \"" + text->text + "\"";
        Vec2 size = text->GetTextLayout().Size(), rect = text->LocalRect().Size();
        if (size.x > rect.x + 1 || size.y > std::max(rect.y, text->fontSize * 1.6f) + 1) {
            problems.push_back(name + " overflows its rect");
        }
        Rect glyphBounds = GlyphBoundsOf(*text);
        if (glyphBounds.min.x < -edge.x || glyphBounds.max.x > edge.x) problems.push_back(name + " leaves the screen");
        for (const VisibleText& other : visible) {
            if (Overlap(glyphBounds, other.glyphBounds))
                problems.push_back(name + " overlaps \"" + other.text->text + "\"");
        }
        visible.push_back({text, glyphBounds});
    }
    return problems;
}

void WinLevels(int count) {
    DataKeeper& keeper = *GameData::Instance()->dataKeeper();
    for (int level = 1; level <= count; ++level)
        keeper.UpdateLevelProgress(level, true, true, level % 3 > 0, false, false);
    keeper.SetCurrentLevelUnlock(count);
}

const Node* Show(MODE_PLAY mode) {
    if (mode == MODE_PLAY::HOME) UINavigatorController::Instance().BackMenu_OnClick();
    else UINavigatorController::Instance().SwitchToPlay(mode);
    return Scene::Find("UICanvas/Layers");
}

const Node* Confirm(int level, MODE_PLAY mode) {
    PopupLevelConfirm* popup = PopupLevelConfirm::GetInstance();
    popup->ShowPopup(level, mode);
    popup->Show(LAYER_TYPE::POPUP);
    return popup->GetNode();
}

template <class Layer>
const Node* Popup() {
    Layer::GetInstance()->Show(LAYER_TYPE::POPUP);
    return Layer::GetInstance()->GetNode();
}

const Node* NotEnough() {
    PopupNotEnought::Offer("txt_tooltip_not_enought_piece", "btn_gotogacha", [] {});
    PopupNotEnought* popup = PopupNotEnought::GetInstance();
    popup->SetTextLeftButton("btn_later");
    popup->SetActionLeftButton([] {});
    popup->SetTextRightButton("btn_gotoshop");
    popup->SetActionRightButton([] {});
    return popup->GetNode();
}

const Node* Message() {
    PopupManager::Instance().Show("lb_inform", "lb_require_update", PopupType::Confirm, "btn_update", "btn_later");
    return PopupManager::Instance().GetNode();
}

const Node* Saves() {
    PopupManager::Instance().ShowSaveFileCompare({}, {.maxCampainLevel = 104, .gold = 99999999}, {});
    return PopupManager::Instance().GetNode();
}

const Node* Support() {
    CreateCustomerSupport::Instance().Init();
    return Scene::Find("CustomerSupport(Clone)");
}

void CloseAll() {
    std::vector<Ref<BaseLayer>> layers = LayerManager::Instance().Stack();
    for (BaseLayer* layer : layers) {
        if (layer && layer->LayerType() == LAYER_TYPE::POPUP) LayerManager::Instance().RemoveLayer(layer);
    }
    CreateCustomerSupport::Instance().CloseBoard();
    PopupManager::Instance().ClosePopup();
}

struct Screen {
    const char* name;
    std::function<const Node*()> open;
    int levelsWon = 24;
};
const Screen screens[] = {
    {"home, early", [] { return Show(MODE_PLAY::HOME); }, 0},
    {"map, early", [] { return Show(MODE_PLAY::CAMPAIGN); }, 0},
    {"home", [] { return Show(MODE_PLAY::HOME); }},
    {"map", [] { return Show(MODE_PLAY::CAMPAIGN); }},
    {"hard map", [] { return Show(MODE_PLAY::HARD_CAMPAIGN); }},
    {"level", [] { return Confirm(3, MODE_PLAY::CAMPAIGN); }},
    {"level without its stars", [] { return Confirm(96, MODE_PLAY::CAMPAIGN); }},
    {"hard level", [] { return Confirm(16, MODE_PLAY::HARD_CAMPAIGN); }},
    {"settings", Popup<UISettingController>},
    {"language", Popup<PopupSettingLaguage>},
    {"support", Support},
    {"support form", Popup<PopupContactUs>},
    {"not enough", NotEnough},
    {"quit", Popup<QuitPopup>},
    {"news", Popup<PopupAnnounce>},
    {"link account", Popup<PopupConfirmSaveFb>},
    {"message", Message},
    {"saves", Saves},
};

}   // namespace

// In every language, on the shortest and the tallest phone.
TEST(Screens, AllTextIsReadable) {
    constexpr int languages = 7;
    for (int height : {1280, 1680}) {
        for (int won : {0, 24}) {
            World world({}, {.height = height});
            WinLevels(won);
            Static::typePackInHome = TypeCrystalsPacks::ReinforcementPack;
            world.LoadScene("HomeScene");
            world.Run(0.3f);
            for (int language = 0; language < languages; ++language) {
                UILocalization::SetLanguage(language);
                PostEvent(EventID::CHANGE_LANG);
                for (const Screen& screen : screens) {
                    if (screen.levelsWon != won) continue;
                    const Node* root = screen.open();
                    world.Run(0.4f);
                    for (const std::string& problem : FindProblems(*root)) {
                        ADD_FAILURE() << screen.name << ", language " << language << ", " << height
                                      << " high: " << problem;
                    }
                    if (language % 3 == 1) {
                        world.SaveScreenshot("screen-" + std::string(screen.name) + "-" + std::to_string(language) +
                                             "-" + std::to_string(height));
                    }
                    CloseAll();
                    world.Run(0.2f);
                }
            }
            UILocalization::SetLanguage(0);
            Static::typePackInHome = TypeCrystalsPacks::None;
        }
    }
}
