#include <gtest/gtest.h>

#include "platform/engine.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/group.h"
#include "platform/graphics/text.h"
#include "platform/graphics/window.h"
#include "platform/storage/resources.h"
#include "platform/ui/arrangement.h"
#include "platform/ui/button.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/input_field.h"
#include "platform/ui/list.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/touch.h"

namespace {

// A screen from a text, and a finger on it.
struct UiTest : testing::Test {
    void TearDown() override {
        Touch::LoseAll();
        Window::Resize(720, 1280);
        Stage::AdvanceFrame();
        Stage::Clear();
    }

    static Node* Show(const char* json) {
        Node* node = Template::Read(Json::Parse(json), "the test's screen")->Copy();
        Run(1);
        return node;
    }
    static void Run(int frames) {
        for (int frame = 0; frame < frames; ++frame) Stage::AdvanceFrame();
    }
    static void Tap(Vec2 canvasPlace) {
        Touch::Press(canvasPlace / canvasUnits);
        Run(3);
        Touch::Lift();
        Run(1);
    }
    // In canvas units a frame.
    static void Drag(Vec2 from, Vec2 step, int frames) {
        Touch::Press(from / canvasUnits);
        for (int frame = 1; frame <= frames; ++frame) {
            Run(1);
            Touch::Move((from + step * static_cast<float>(frame)) / canvasUnits);
        }
        Run(1);
        Touch::Lift();
        Run(1);
    }
    // Where it stands on the screen: left, top, width and height, from the upper left corner.
    static std::array<float, 4> RoomOf(Node* node) {
        const Box& room = node->Get<Area>()->Room();
        Vec2 corner = node->ToWorld({room.min.x, room.max.y}) * canvasUnits;
        return {std::round(corner.x + Camera::CanvasSize().x / 2), std::round(Camera::CanvasSize().y / 2 - corner.y),
                std::round(room.Size().x), std::round(room.Size().y)};
    }
};

}   // namespace

TEST_F(UiTest, AreasKeepToTheirEdgesOnEveryPhone) {
    Node* screen = Show(R"({ "Canvas": {}, "children": [
        { "name": "Header", "Area": { "top": 0, "left": 0, "right": 0, "height": 136 }, "children": [
            { "name": "Avatar", "Area": { "left": 24, "width": 96, "height": 96 } } ] },
        { "name": "Middle", "Area": { "top": 136, "bottom": 320 }, "children": [
            { "name": "Ship", "at": [0, 20], "Area": { "width": 400, "height": 400 } } ] },
        { "name": "Play", "Area": { "left": 24, "right": 24, "bottom": 176, "width": 800, "height": 136 } },
        { "name": "Group", "children": [
            { "name": "Back", "Area": { "bottom": 32, "right": 24, "width": 88, "height": 88 } } ] } ] })");
    using Room = std::array<float, 4>;
    struct Case {
        int width, height;
        Room avatar, ship, play, back;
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
        EXPECT_EQ(RoomOf(screen->Child("Header/Avatar")), phone.avatar);
        EXPECT_EQ(RoomOf(screen->Child("Middle/Ship")), phone.ship);
        EXPECT_EQ(RoomOf(screen->Child("Play")), phone.play);
        EXPECT_EQ(RoomOf(screen->Child("Group/Back")), phone.back);
    }
}

TEST_F(UiTest, RowsMakeRoomForTheirChildren) {
    // A plate around two things, a filler between two others, a grid whose last row is short.
    Node* screen = Show(R"({ "Canvas": {}, "children": [
        { "name": "Plate", "Area": { "top": 0, "left": 0 }, "Row": { "padding": [16, 8], "spacing": 10 }, "children": [
            { "name": "A", "Area": { "width": 50, "height": 40 } },
            { "name": "Hidden", "active": false, "Area": { "width": 500, "height": 40 } },
            { "name": "B", "Area": { "width": 30, "height": 60 } },
            { "name": "Dot", "Area": { "right": -8, "top": -8, "width": 20, "height": 20, "free": true } } ] },
        { "name": "Line", "Area": { "left": 0, "right": 0, "top": 100, "height": 40 }, "Row": {}, "children": [
            { "name": "Word", "Area": { "width": 100 } }, { "Area": {} }, { "name": "Value", "Area": { "width": 60 } } ] },
        { "name": "Grid", "Area": { "left": 0, "top": 200 }, "Grid": { "columns": 2, "spacing": 10 }, "children": [
            { "Area": { "width": 100, "height": 50 } }, { "Area": {} }, { "name": "Last", "Area": {} } ] } ] })");
    using Room = std::array<float, 4>;
    EXPECT_EQ(RoomOf(screen->Child("Plate")), (Room{0, 0, 122, 76}));
    EXPECT_EQ(RoomOf(screen->Child("Plate/A")), (Room{16, 18, 50, 40}));
    EXPECT_EQ(RoomOf(screen->Child("Plate/B")), (Room{76, 8, 30, 60}));
    EXPECT_EQ(RoomOf(screen->Child("Plate/Dot")), (Room{110, -8, 20, 20}));
    EXPECT_EQ(RoomOf(screen->Child("Line/Value")), (Room{660, 100, 60, 40}));
    EXPECT_EQ(RoomOf(screen->Child("Grid")), (Room{0, 200, 210, 110}));
    EXPECT_EQ(RoomOf(screen->Child("Grid/Last")), (Room{0, 260, 100, 50}));

    // What is switched on takes its place; what had been moved stays moved.
    screen->Child("Plate/B")->Get<Area>()->SetShift({0, -6});
    screen->Child("Plate/Hidden")->SetActive(true);
    screen->Child("Plate/Hidden")->Get<Area>()->width = 20;
    Run(1);
    EXPECT_EQ(RoomOf(screen->Child("Plate/B")), (Room{106, 14, 30, 60}));
}

TEST_F(UiTest, TheKitIsWhole) {
    int faults = FaultCount();
    for (const std::string& path : ListResources("UI/Kit"))
        Copy(path.substr(0, path.rfind('.')), Show(R"({ "Canvas": {} })"));
    EXPECT_EQ(FaultCount(), faults);
}
