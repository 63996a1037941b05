// Checks the layout and the tap sounds of every registered ScreenPreview. With SCREENSHOTS=1 in the environment it also saves
// build/pictures/screen-NAME-LANGUAGE-HEIGHT.png.

#include "game/core/ui_localization.h"
#include "game/ui/screen_preview.h"
#include "harness/world.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/group.h"
#include "platform/graphics/text.h"
#include "platform/graphics/visual.h"
#include "platform/graphics/window.h"
#include "platform/ui/button.h"
#include "platform/ui/layout.h"
#include "platform/ui/toggle.h"

namespace {

using Localization::LanguageSetting;

constexpr int phoneWidth = 720, shortestPhone = 1280, tallestPhone = 1680;   // pixels; 9:16 and 9:21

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

// Lists the texts under `screen` that overflow, leave the screen or overlap, and dimmers that leave an edge bright.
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
    for (const Visual* dimmer : screen.GetAllInChildren<Visual>(Node::Filter::Active)) {
        if (dimmer->GetNode()->name != "Dimmer") continue;
        const Vec2 low = dimmer->GetNode()->ToWorld(dimmer->LocalRect().min) * canvasUnits;
        const Vec2 high = dimmer->GetNode()->ToWorld(dimmer->LocalRect().max) * canvasUnits;
        if (low.x > 1 - edge.x || low.y > 1 - edge.y || high.x < edge.x - 1 || high.y < edge.y - 1)
            problems.push_back(PathOf(dimmer->GetNode()) + " doesn't cover the screen");
    }
    if (visible.empty()) problems.push_back(PathOf(&screen) + " shows no text");
    return problems;
}

// Lists the controls under `screen` that make no sound when tapped.
std::vector<std::string> FindSilentControls(const Node& screen) {
    std::vector<std::string> paths;
    for (const Button* button : screen.GetAllInChildren<Button>()) {
        bool isBackdrop = button->GetNode()->GetInParents<Layout>()->Size().x >= phoneWidth;
        if (button->sound.IsEmpty() && !isBackdrop) paths.push_back(PathOf(button->GetNode()));
    }
    for (const Toggle* toggle : screen.GetAllInChildren<Toggle>()) {
        if (toggle->sound.IsEmpty()) paths.push_back(PathOf(toggle->GetNode()));
    }
    return paths;
}

// The parameter is a preview's name.
struct Screens : testing::TestWithParam<std::string> {
    Screens() { preview.Prepare(); }

    // Reloads the scene but keeps the World, which costs more than the check itself.
    void CheckLayout(LanguageSetting language, int height) {
        std::string variant = preview.name + "-" + std::string(EnumName(language)) + "-" + std::to_string(height);
        SCOPED_TRACE(variant);
        Window::Resize(phoneWidth, height);
        UILocalization::SetLanguage(static_cast<int>(language));
        world.LoadScene(preview.scene);
        world.Run(ScreenPreview::openDelay);
        Ref<const Node> root = preview.open();
        world.Run(preview.settleTime);
        ASSERT_TRUE(root) << "the screen isn't open";
        for (const std::string& problem : FindProblems(*root)) ADD_FAILURE() << problem;
        // In a battle, the popups' code chooses the sounds.
        if (preview.scene == "HomeScene") {
            for (const std::string& path : FindSilentControls(*root)) ADD_FAILURE() << path << " is silent";
        }
        if (std::getenv("SCREENSHOTS")) world.SaveScreenshot("screen-" + variant);
    }

    const ScreenPreview& preview = *ScreenPreview::Find(GetParam());
    World world;
};
struct LongScreens : Screens {};

// Russian tends to have the longest texts.
TEST_P(Screens, TextFits) { CheckLayout(LanguageSetting::Russian, shortestPhone); }

TEST_P(LongScreens, TextFitsInEveryLanguage) {
    for (int height : {shortestPhone, tallestPhone}) {
        for (int language = 0; language <= static_cast<int>(LanguageSetting::Portuguese); ++language)
            CheckLayout(static_cast<LanguageSetting>(language), height);
    }
}

auto PreviewNames() {
    std::vector<std::string> names;
    for (const ScreenPreview& preview : ScreenPreview::All()) names.push_back(preview.name);
    return testing::ValuesIn(names);
}

// GoogleTest refuses to start if two previews share a name.
std::string CaseName(const testing::TestParamInfo<std::string>& info) { return info.param; }

INSTANTIATE_TEST_SUITE_P(, Screens, PreviewNames(), CaseName);
INSTANTIATE_TEST_SUITE_P(, LongScreens, PreviewNames(), CaseName);

}   // namespace
