#include <gtest/gtest.h>

#include "platform/engine.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/group.h"
#include "platform/graphics/text.h"
#include "platform/graphics/window.h"
#include "platform/input/touch.h"
#include "platform/ui/button.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/input_field.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/list.h"
#include "platform/ui/popup_transition.h"
#include "platform/ui/scroll_view.h"

namespace {

// Builds a screen from JSON and simulates touches.
struct UiTest : testing::Test {
    void TearDown() override {
        Touch::CancelAll();
        Window::Resize(720, 1280);
        Scene::AdvanceFrame();
        Scene::Clear();
    }

    static Node* Show(const char* json) {
        Node* node = Prefab::Read(Json::Parse(json), "the test's screen")->Instantiate();
        Run(1);
        return node;
    }
    static void Run(int frames) {
        for (int frame = 0; frame < frames; ++frame) Scene::AdvanceFrame();
    }
    static void Tap(Vec2 canvasPosition) {
        Touch::Press(canvasPosition / canvasUnits);
        Run(3);
        Touch::Release();
        Run(1);
    }
    // `step` is in canvas units per frame.
    static void Drag(Vec2 from, Vec2 step, int frames) {
        Touch::Press(from / canvasUnits);
        for (int frame = 1; frame <= frames; ++frame) {
            Run(1);
            Touch::Move((from + step * static_cast<float>(frame)) / canvasUnits);
        }
        Run(1);
        Touch::Release();
        Run(1);
    }
    // Returns left, top, width and height, measured from the screen's top-left corner.
    static std::array<float, 4> RectOf(Node* node) {
        const Rect& rect = node->Get<Layout>()->LocalRect();
        Vec2 corner = node->ToWorld({rect.min.x, rect.max.y}) * canvasUnits;
        return {std::round(corner.x + Camera::CanvasSize().x / 2), std::round(Camera::CanvasSize().y / 2 - corner.y),
                std::round(rect.Size().x), std::round(rect.Size().y)};
    }
};

}   // namespace

TEST_F(UiTest, AnchorsOnAllScreenSizes) {
    Node* screen = Show(R"({ "Canvas": {}, "children": [
        { "name": "Header", "Layout": { "top": 0, "left": 0, "right": 0, "height": 136 }, "children": [
            { "name": "Avatar", "Layout": { "left": 24, "width": 96, "height": 96 } } ] },
        { "name": "Middle", "Layout": { "top": 136, "bottom": 320 }, "children": [
            { "name": "Ship", "at": [0, 20], "Layout": { "width": 400, "height": 400 } } ] },
        { "name": "Play", "Layout": { "left": 24, "right": 24, "bottom": 176, "width": 800, "height": 136 } },
        { "name": "Group", "children": [
            { "name": "Back", "Layout": { "bottom": 32, "right": 24, "width": 88, "height": 88 } } ] } ] })");
    using Bounds = std::array<float, 4>;
    struct Case {
        int width, height;
        Bounds avatar, ship, play, back;
    };
    for (const Case& phone : {
             Case{720, 1280, {24, 20, 96, 96}, {160, 328, 400, 400}, {24, 968, 672, 136}, {608, 1160, 88, 88}},
             Case{1080, 2340, {24, 20, 96, 96}, {160, 468, 400, 400}, {24, 1248, 672, 136}, {608, 1440, 88, 88}},
             Case{720, 1680, {24, 20, 96, 96}, {160, 528, 400, 400}, {24, 1368, 672, 136}, {608, 1560, 88, 88}},
             Case{960, 1280, {24, 20, 96, 96}, {280, 328, 400, 400}, {80, 968, 800, 136}, {848, 1160, 88, 88}},
         }) {
        SCOPED_TRACE(std::to_string(phone.width) + " x " + std::to_string(phone.height));
        Window::Resize(phone.width, phone.height);
        Run(1);
        EXPECT_EQ(RectOf(screen->Child("Header/Avatar")), phone.avatar);
        EXPECT_EQ(RectOf(screen->Child("Middle/Ship")), phone.ship);
        EXPECT_EQ(RectOf(screen->Child("Play")), phone.play);
        EXPECT_EQ(RectOf(screen->Child("Group/Back")), phone.back);
    }
}

TEST_F(UiTest, RowAndGridLayout) {
    // A row that fits its children, a row with a spacer, and a grid with a short last row.
    Node* screen = Show(R"({ "Canvas": {}, "children": [
        { "name": "Plate", "Layout": { "top": 0, "left": 0 }, "Row": { "padding": [16, 8], "spacing": 10 }, "children": [
            { "name": "A", "Layout": { "width": 50, "height": 40 } },
            { "name": "Hidden", "active": false, "Layout": { "width": 500, "height": 40 } },
            { "name": "B", "Layout": { "width": 30, "height": 60 } },
            { "name": "Dot", "Layout": { "right": -8, "top": -8, "width": 20, "height": 20, "floating": true } } ] },
        { "name": "Line", "Layout": { "left": 0, "right": 0, "top": 100, "height": 40 }, "Row": {}, "children": [
            { "name": "Word", "Layout": { "width": 100 } }, { "Layout": {} }, { "name": "Value", "Layout": { "width": 60 } } ] },
        { "name": "Grid", "Layout": { "left": 0, "top": 200 }, "Grid": { "columns": 2, "spacing": 10 }, "children": [
            { "Layout": { "width": 100, "height": 50 } }, { "Layout": {} }, { "name": "Last", "Layout": {} } ] } ] })");
    using Bounds = std::array<float, 4>;
    EXPECT_EQ(RectOf(screen->Child("Plate")), (Bounds{0, 0, 122, 76}));
    EXPECT_EQ(RectOf(screen->Child("Plate/A")), (Bounds{16, 18, 50, 40}));
    EXPECT_EQ(RectOf(screen->Child("Plate/B")), (Bounds{76, 8, 30, 60}));
    EXPECT_EQ(RectOf(screen->Child("Plate/Dot")), (Bounds{110, -8, 20, 20}));
    EXPECT_EQ(RectOf(screen->Child("Line/Value")), (Bounds{660, 100, 60, 40}));
    EXPECT_EQ(RectOf(screen->Child("Grid")), (Bounds{0, 200, 210, 110}));
    EXPECT_EQ(RectOf(screen->Child("Grid/Last")), (Bounds{0, 260, 100, 50}));

    // Activating a child updates the layout; an offset set earlier is kept.
    screen->Child("Plate/B")->Get<Layout>()->SetOffset({0, -6});
    screen->Child("Plate/Hidden")->SetActive(true);
    screen->Child("Plate/Hidden")->Get<Layout>()->width = 20;
    Run(1);
    EXPECT_EQ(RectOf(screen->Child("Plate/B")), (Bounds{106, 14, 30, 60}));
}

TEST_F(UiTest, PressGoesToNearestHandler) {
    Node* screen = Show(R"({ "Canvas": {}, "children": [
        { "name": "Panel", "Layout": { "width": 600, "height": 600 }, "ColorRect": {}, "Button": {}, "children": [
            { "name": "Inner", "at": [-150, 0], "Layout": { "width": 200, "height": 100 }, "ColorRect": {}, "Button": {}, "children": [
                { "name": "Icon", "at": [-60, 0], "ColorRect": { "size": 40 } } ] },
            { "name": "Off", "at": [150, 0], "Layout": { "width": 200, "height": 100 }, "ColorRect": {}, "Button": { "interactable": false } },
            { "name": "Small", "at": [0, 200], "Layout": { "width": 30, "height": 30 }, "ColorRect": {}, "Button": {} },
            { "name": "Ghost", "at": [0, -200], "FadingGroup": { "blocksTouches": false }, "children": [
                { "Layout": { "width": 100, "height": 100 }, "ColorRect": {}, "Button": {} } ] } ] } ] })");
    std::string tapped;
    for (Button* button : screen->GetAllInChildren<Button>()) {
        button->onTap = [&tapped, button] { tapped += button->GetNode()->name; };
    }
    struct Case {
        const char* what;
        Vec2 position;
        const char* expected;
    };
    for (const Case& tap : {
             Case{"on the panel", {0, 100}, "Panel"},
             Case{"on a button's icon", {-210, 0}, "Inner"},
             Case{"on a disabled button", {150, 0}, ""},
             Case{"beside a small button", {40, 200}, "Small"},
             Case{"on an untouchable group", {0, -200}, "Panel"},
             Case{"on nothing", {0, 500}, ""},
         }) {
        tapped.clear();
        Tap(tap.position);
        EXPECT_EQ(tapped, tap.expected) << tap.what;
    }

    // The release goes to the pressed button: after sliding off, no button is tapped.
    tapped.clear();
    Drag({-150, 0}, {50, 0}, 6);
    EXPECT_EQ(tapped, "");
    Touch::Press({0, 4});
    Run(1);
    EXPECT_FALSE(Touch::IsOverCanvas());
    EXPECT_NE(Touch::SteeringFinger(), nullptr);
}

TEST_F(UiTest, ADoubleClickTapsNothingThatItHasOpened) {
    Node* screen = Show(R"({ "Canvas": {}, "children": [
        { "name": "Open", "Layout": { "width": 200, "height": 100 }, "ColorRect": {}, "Button": {} },
        { "name": "Next", "at": [0, 100], "Layout": { "width": 200, "height": 100 }, "ColorRect": {}, "Button": {} },
        { "name": "Shop", "active": false, "Layout": { "height": 400 }, "ColorRect": {}, "ScrollView": { "content": "Buy" }, "children": [
            { "name": "Buy", "Layout": { "left": 0, "right": 0, "height": 4000 }, "ColorRect": {}, "Button": {} } ] },
        { "name": "Curtain", "active": false, "Layout": {}, "ColorRect": {}, "InputBlocker": {} } ] })");
    int opened = 0, next = 0, bought = 0;
    screen->Child("Open")->Get<Button>()->onTap = [&] { screen->Child("Shop")->SetActive(++opened == 3); };
    screen->Child("Next")->Get<Button>()->onTap = [&] { ++next; };
    screen->Child("Shop/Buy")->Get<Button>()->onTap = [&] { ++bought; };
    Tap({0, 40});
    Tap({0, 60});
    EXPECT_EQ(next, 1) << "it was there before";
    Tap({0, 40});
    Tap({0, 0});
    EXPECT_EQ(opened, 3) << "quick taps on one button all count";
    Tap({20, 30});   // a finger doesn't hit the same point twice
    EXPECT_EQ(bought, 0);
    Tap({20, 30});
    EXPECT_EQ(bought, 1);

    screen->Child("Shop")->SetActive(false);
    Run(30);
    Tap({0, -150});   // on nothing, as if to hasten the shop
    screen->Child("Shop")->SetActive(true);
    Tap({0, -150});
    EXPECT_EQ(bought, 1);

    screen->Child("Shop")->SetActive(false);
    screen->Child("Curtain")->SetActive(true);
    Run(30);
    Tap({0, 100});
    screen->Child("Curtain")->SetActive(false);
    Tap({0, 100});
    EXPECT_EQ(next, 2) << "a tap on a curtain hastens nothing";

    opened = 2;
    Run(30);
    Tap({0, 0});
    Drag({0, 0}, {0, 20}, 5);   // scrolls at once
    EXPECT_GT(screen->GetInChildren<ScrollView>()->Offset(), 50);
}

TEST_F(UiTest, DisabledButtonReportsPressesButNoTap) {
    Node* screen = Show(R"({ "Canvas": {}, "children": [
        { "Layout": { "width": 200, "height": 100 }, "ColorRect": {}, "Button": {} } ] })");
    auto* button = screen->GetInChildren<Button>();
    std::string calls;
    button->onPress = [&](bool isDown) { calls += isDown ? "down " : "up "; };
    button->onTap = [&] { calls += "tap "; };
    for (bool isInteractable : {true, false}) {
        button->SetInteractable(isInteractable);
        Touch::Press({});
        Run(6);
        Touch::Release();
        Run(6);
    }
    EXPECT_EQ(calls, "down up tap down up ");
}

TEST_F(UiTest, TextIsKerned) {
    auto width = [](const char* text) { return TextLayout(text, {}, {}).Size().x; };
    EXPECT_LT(width("AV"), width("A") + width("V") - 0.5f);
    EXPECT_NEAR(width("HH"), 2 * width("H"), 0.01f);
}

// Layout is skipped while its inputs stay the same.
TEST_F(UiTest, StillLayoutNoticesChanges) {
    Node* screen = Show(R"({ "Canvas": {}, "children": [{ "name": "Row", "Layout": {}, "Row": {}, "children": [
        { "name": "Label", "Layout": {}, "Text": { "text": "a" } },
        { "name": "Box", "Layout": { "width": 50, "height": 50 } },
        { "name": "Extra", "active": false, "Layout": { "width": 50, "height": 50 } } ] } ] })");
    Node* row = screen->Child("Row");
    const std::function<void()> changes[] = {
        [&] { row->Child("Label")->Get<Text>()->text = "abc"; },
        [&] { row->Child("Label")->Get<Text>()->fontSize = 60; },
        [&] { row->Child("Box")->Get<Layout>()->width = 80; },
        [&] { row->Get<Row>()->spacing = 9; },
        [&] { row->Child("Extra")->SetActive(true); },
    };
    for (const auto& change : changes) {
        Run(12);
        const float before = row->Get<Layout>()->Size().x;
        change();
        Run(1);
        EXPECT_GT(row->Get<Layout>()->Size().x, before) << "change " << &change - changes;
    }
}

// UpdateLayout places a node without regard to its parent's group, so the frame's own pass must follow every time.
TEST_F(UiTest, RepeatedUpdateLayoutKeepsPlaceInRow) {
    Node* screen = Show(R"({ "Canvas": {}, "children": [{ "name": "Row", "Layout": {}, "Row": {}, "children": [
        { "name": "Box", "Layout": { "width": 50, "height": 50 } }, { "Layout": { "width": 200, "height": 50 } } ] } ] })");
    Node* box = screen->Child("Row/Box");
    Layout::UpdateAll();
    const auto place = RectOf(box);
    for (int frame = 0; frame < 3; ++frame) {
        box->Get<Layout>()->UpdateLayout();
        Layout::UpdateAll();
        EXPECT_EQ(RectOf(box), place) << "frame " << frame;
    }
}

TEST_F(UiTest, PressEndsWhenItsGroupStoppedTakingInput) {
    Node* screen = Show(R"({ "Canvas": {}, "children": [{ "name": "Panel", "FadingGroup": {}, "children": [
        { "Layout": { "width": 200, "height": 200 }, "ColorRect": {}, "Button": {} } ] } ] })");
    auto* button = screen->GetInChildren<Button>();
    std::string calls;
    button->onPress = [&](bool isDown) { calls += isDown ? "down " : "up "; };
    button->onHold = [&](bool) { calls += "hold "; };
    button->onTap = [&] { calls += "tap "; };
    Touch::Press(button->GetNode()->WorldPosition(), 0);
    Run(2);
    screen->GetInChildren<FadingGroup>()->interactable = false;
    Touch::Release(0);
    Run(120);
    EXPECT_EQ(calls, "down up ");
}

TEST_F(UiTest, ScrollViewDragAndTap) {
    Node* screen = Show(R"({ "Canvas": {}, "children": [
        { "name": "Scroll", "Layout": { "width": 600, "height": 800 }, "ColorRect": {}, "ScrollView": { "content": "Content" }, "children": [
            { "name": "Content", "Layout": { "left": 0, "right": 0 }, "List": { "row": "UI/Kit/ButtonQuiet" } } ] } ] })");
    auto* view = screen->GetInChildren<ScrollView>();
    auto* list = screen->GetInChildren<List>();
    int tapped = -1, rowNodes = 0;
    list->fillRow = [&](Node& row, int index) { row.Get<Button>()->onTap = [&tapped, index] { tapped = index; }; };
    list->SetCount(5000);
    Run(2);
    rowNodes = static_cast<int>(list->GetNode()->ChildCount());
    EXPECT_LT(rowNodes, 12);

    Tap({0, 400 - 68});
    EXPECT_EQ(tapped, 0);
    tapped = -1;
    Drag({0, 0}, {0, -40}, 8);   // overscrolls and springs back
    EXPECT_LT(view->Offset(), -50);
    Run(90);
    EXPECT_EQ(view->Offset(), 0);
    Drag({0, 0}, {0, 40}, 8);
    EXPECT_EQ(tapped, -1);
    EXPECT_GT(view->Offset(), 250);
    float atRelease = view->Offset();
    Run(120);
    EXPECT_GT(view->Offset(), atRelease + 100);   // inertia
    EXPECT_FALSE(view->IsMoving());

    list->ScrollToRow(4999);
    Run(2);
    EXPECT_NE(list->RowAt(4999), nullptr);
    EXPECT_EQ(list->RowAt(0), nullptr);
    EXPECT_LE(static_cast<int>(list->GetNode()->ChildCount()), rowNodes + 2);
    Drag({0, 0}, {0, 40}, 8);
    EXPECT_GT(view->Offset(), view->MaxOffset());
    Run(90);
    EXPECT_EQ(view->Offset(), view->MaxOffset());

    list->ScrollToRow(100, List::Alignment::Start);
    EXPECT_EQ(list->VisibleRange().begin, 100);
    list->ScrollToRow(100, List::Alignment::End);
    EXPECT_EQ(list->VisibleRange().end, 101);
    Touch::Press({});
    for (float y : {20, 10}) {   // the view takes the finger, then follows it
        Run(1);
        Touch::Move({0, y / canvasUnits});
    }
    Run(1);
    list->fillRow = [](Node&, int index) { ADD_FAILURE() << "refilled row " << index; };
    list->Append(3);
    EXPECT_EQ(list->Count(), 5003);
    const float top = list->RowAt(100)->WorldPosition().y;
    list->RemoveFirst(60);
    Run(1);
    EXPECT_EQ(list->Count(), 4943);
    EXPECT_EQ(list->VisibleRange().end, 41);
    ASSERT_TRUE(list->RowAt(40));
    EXPECT_NEAR(list->RowAt(40)->WorldPosition().y, top, 0.01f) << "moved under the finger";
    Touch::Release();
    Run(1);

    list->fillRow = nullptr;
    Drag({0, 0}, {0, 40}, 8);
    list->RemoveFirst(1);
    EXPECT_TRUE(view->IsMoving()) << "the fling has stopped";
}

TEST_F(UiTest, InputFieldAcceptsUnicode) {
    auto* input = Instantiate("UI/Kit/Input", Show(R"({ "Canvas": {} })"))->Get<InputField>();
    input->maxLength = 6;
    Tap({0, 0});
    ASSERT_TRUE(input->IsTyping());
    Keys::Type("Đại ");
    Keys::Compose("か");
    Run(1);
    EXPECT_EQ(input->Value(), "Đại ");   // the IME composition isn't committed yet
    Keys::Type("향家x");
    Keys::Press(Key::Left);
    Keys::Press(Key::Backspace);
    Run(1);
    EXPECT_EQ(input->Value(), "Đại 家");
    Keys::Press(Key::Back);
    Run(1);
    EXPECT_FALSE(input->IsTyping());
    EXPECT_FALSE(Keys::WasPressed(Key::Back));   // the field consumed the key
}

TEST_F(UiTest, InputFieldComposesAccentsAndHidesPasswords) {
    auto* input = Instantiate("UI/Kit/Input", Show(R"({ "Canvas": {} })"))->Get<InputField>();
    input->maxLength = 3;
    input->password = true;
    input->BeginTyping();
    for (const char* key : {"V", "i", "e", "\u0302", "\u0323", "t"}) Keys::Type(key);
    Run(1);
    EXPECT_EQ(input->Value(), "Vi\u1EC7");
    EXPECT_TRUE(std::ranges::any_of(input->GetNode()->GetAllInChildren<Text>(),
                                    [](Text* text) { return text->text == "•••"; }));
}

TEST_F(UiTest, InputFieldTakesTapWithinOneFrameAndCommitsOnQuit) {
    auto* input = Instantiate("UI/Kit/Input", Show(R"({ "Canvas": {} })"))->Get<InputField>();
    std::string committed;
    input->onEndTyping = [&](const std::string& value) { committed = value; };
    Touch::Press({0, 0});
    Touch::Release();
    Run(2);
    ASSERT_TRUE(input->IsTyping());
    Keys::Type("Ace");
    Run(1);
    Scene::NotifyQuit();
    EXPECT_EQ(committed, "Ace");
}

TEST_F(UiTest, QuickTapEndsOneInputFieldBeforeTheNextBegins) {
    Node* screen = Show(R"({ "Canvas": {} })");
    auto* name = Instantiate("UI/Kit/Input", screen)->Get<InputField>();
    auto* password = Instantiate("UI/Kit/Input", screen)->Get<InputField>();
    name->GetNode()->Get<Layout>()->SetOffset({0, 300});
    Run(1);
    std::string calls;
    name->onEndTyping = [&](const std::string&) { calls += "end "; };
    password->onBeginTyping = [&] { calls += "begin "; };
    name->BeginTyping();
    Touch::Press({0, 0});
    Touch::Release();
    Run(2);
    EXPECT_EQ(calls, "end begin ");
}

TEST_F(UiTest, TabCyclesThroughTheInputFieldsOfThePopupInFront) {
    Node* screen = Show(R"({ "Canvas": {}, "children": [
        { "name": "Covered" }, { "name": "Popup", "Layout": {}, "ColorRect": {} } ] })");
    Instantiate("UI/Kit/Input", screen->Child("Covered"))->Get<Layout>()->SetOffset({0, -300});
    auto* name = Instantiate("UI/Kit/Input", screen->Child("Popup"))->Get<InputField>();
    auto* password = Instantiate("UI/Kit/Input", screen->Child("Popup"))->Get<InputField>();
    name->GetNode()->Get<Layout>()->SetOffset({0, 300});
    Run(1);
    name->BeginTyping();
    for (const char* key : {"a", "b", "c"}) {
        Keys::Type(key);
        Run(1);
        Keys::Press(Key::Tab);
        Run(1);
    }
    EXPECT_EQ(name->Value(), "ac");
    EXPECT_EQ(password->Value(), "b");
}

TEST_F(UiTest, PagedViewSnapsAndPassesVerticalDrags) {
    Node* screen = Show(R"({ "Canvas": {}, "children": [
        { "name": "Pages", "Layout": { "width": 600, "height": 800 }, "ColorRect": {},
          "PagedView": { "horizontal": true, "content": "Content", "page": 1 }, "children": [
            { "name": "Content", "Layout": {}, "Row": { "spacing": 20 }, "children": [
                { "Layout": { "width": 400, "height": 800 }, "ColorRect": {} },
                { "Layout": { "width": 400, "height": 800 }, "ColorRect": {}, "ScrollView": { "content": "Long" }, "children": [
                    { "name": "Long", "Layout": { "width": 400, "height": 2000 }, "ColorRect": {} } ] },
                { "Layout": { "width": 400, "height": 800 }, "ColorRect": {} } ] } ] } ] })");
    auto* pages = screen->GetInChildren<PagedView>();
    auto* list = screen->Child("Pages/Content")->GetInChildren<ScrollView>();
    float startOffset = pages->Offset();
    EXPECT_EQ(RectOf(list->GetNode())[0], 160);   // the second page is centered

    Drag({0, 0}, {0, 30}, 5);
    Run(60);
    EXPECT_GT(list->Offset(), 100);
    EXPECT_EQ(pages->Offset(), startOffset);

    std::vector<int> pageChanges;
    pages->onPageChange = [&](int page) { pageChanges.push_back(page); };
    Drag({0, 0}, {-10, 0}, 4);   // too short: snaps back
    Run(60);
    EXPECT_EQ(pages->Offset(), startOffset);
    Drag({0, 0}, {-40, 0}, 5);
    Run(60);
    EXPECT_EQ(pages->Offset(), startOffset + 420);
    Drag({0, 0}, {-40, 0}, 5);   // already on the last page
    Run(60);
    EXPECT_EQ(pages->Offset(), startOffset + 420);
    EXPECT_EQ(pageChanges, std::vector{2});
}

TEST_F(UiTest, PopupsWorkWhilePaused) {
    Time::SetScale(0);
    Node* popup = Instantiate("UI/Kit/Popup", Show(R"({ "Canvas": {} })"));
    Run(30);
    EXPECT_EQ(popup->Child("Frame")->LocalScale(), (Vec2{1, 1}));
    Node* close = popup->Child("Frame/Close");
    Vec2 position = close->LocalPosition();
    Touch::Press(close->WorldPosition());
    Run(10);
    EXPECT_NEAR(Distance(close->LocalPosition(), position), 6, 0.001f);
    Touch::Release();
    Run(30);
    EXPECT_FALSE(popup->IsActive());
    popup->SetActive(true);   // reopens in its initial state
    Run(30);
    EXPECT_NEAR(Distance(close->LocalPosition(), position), 0, 0.001f);
    EXPECT_EQ(popup->Get<FadingGroup>()->alpha, 1);

    // While it fades out, its buttons no longer respond.
    popup->Get<PopupTransition>()->Close();
    Touch::Press(close->WorldPosition());
    Run(5);
    ASSERT_TRUE(popup->IsActive());
    EXPECT_NEAR(Distance(close->LocalPosition(), position), 0, 0.001f);
}
