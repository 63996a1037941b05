#include "harness/world.h"
#include "platform/graphics/beam.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/group.h"
#include "platform/graphics/painter.h"
#include "platform/graphics/particles.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/graphics/view.h"
#include "platform/graphics/window.h"
#include "platform/ui/pane.h"

namespace {

// What the screen shows at a place of the world, from 0 to 255.
struct Texel {
    int red, green, blue;
    bool operator==(const Texel&) const = default;
    friend std::ostream& operator<<(std::ostream& out, Texel texel) {
        return out << texel.red << ' ' << texel.green << ' ' << texel.blue;
    }
};

class DrawingTest : public testing::Test {
protected:
    DrawingTest() { world.OpenWindow(); }

    void Look() {
        world.Run(Time::frame);
        picture = Window::ReadPicture();
    }
    Texel At(Vec2 place) const {
        Vec2 pixel = Camera::ToWindow(place);
        size_t index =
            (static_cast<size_t>(pixel.y) * static_cast<size_t>(Window::Size().x) + static_cast<size_t>(pixel.x)) * 4;
        return {picture[index], picture[index + 1], picture[index + 2]};
    }

    // A plain square.
    static Pane* Square(Vec2 place, Color color, Node* parent = nullptr) {
        Node* node = Node::Make("Square", parent);
        node->SetPlace(place);
        Pane* pane = node->Add<Pane>();
        pane->SetSize({1, 1});
        pane->color = color;
        return pane;
    }

    World world;
    std::vector<uint8_t> picture;
};

constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};
constexpr Texel black{0, 0, 0}, pureRed{255, 0, 0}, pureGreen{0, 255, 0}, pureBlue{0, 0, 255};

}   // namespace

TEST_F(DrawingTest, ColorsMixAsTheirLookSays) {
    Square({-2, 0}, red);
    Square({-2, 0}, blue)->alpha = 0.5f;   // covers half
    Square({0, 0}, red);
    Square({0, 0}, blue)->glow = 1;   // adds its light
    Pane* flashing = Square({2, 0}, red);
    flashing->flash = 1;
    flashing->flashColor = green;
    Look();
    EXPECT_EQ(At({-2, 0}), (Texel{127, 0, 128}));
    EXPECT_EQ(At({0, 0}), (Texel{255, 0, 255}));
    EXPECT_EQ(At({2, 0}), pureGreen);
    EXPECT_EQ(At({1, 0}), black);
}

TEST_F(DrawingTest, WhatLiesInFront) {
    // By order, whatever the tree says, also when it changes later.
    Pane* first = Square({-2, 3}, red);
    first->order = 1;
    Pane* second = Square({-2, 3}, blue);
    // A group lies before or behind as one thing.
    Node* group = Node::Make("Group");
    group->Add<Group>()->order = -1;
    Square({0, 3}, red, group)->order = 5;
    Square({0, 3}, green, group);
    Pane* before = Square({0, 3}, blue);
    // A canvas lies before the world; on it the tree decides, and a shaken camera doesn't move it.
    Node* canvas = Node::Make("Canvas");
    canvas->Add<Canvas>();
    Pane* lower = Square({0, 0}, red, canvas);
    Pane* upper = Square({0, 0}, green, canvas);
    for (Pane* pane : {lower, upper}) pane->SetSize({128, 128});
    Square({0, 0}, blue)->layer = DrawLayer::Front;
    Camera::SetShake({0, 1});
    Look();
    Camera::SetShake({});
    EXPECT_EQ(At({-2, 4}), pureRed);
    EXPECT_EQ(At({0, 4}), pureBlue);
    EXPECT_EQ(At({0, 0}), pureGreen);
    EXPECT_EQ(View::OnCanvas(), (std::vector<Visual*>{lower, upper}));

    second->order = 2;
    before->GetNode()->SetActive(false);
    lower->GetNode()->SetSiblingIndex(1);
    Look();
    EXPECT_EQ(At({-2, 3}), pureBlue);
    EXPECT_EQ(At({0, 3}), pureRed);
    EXPECT_EQ(At({0, 0}), pureRed);

    // Out of its group it is drawn for itself.
    group->Child(size_t(1))->SetParent(nullptr);
    Look();
    EXPECT_EQ(At({0, 3}), pureGreen);
}

TEST_F(DrawingTest, MasksCutAndGroupsFade) {
    Node* mask = Node::Make("Mask");
    mask->Add<Mask>()->SetSize({1, 1});
    Square({0.5f, 0}, red, mask)->SetSize({2, 2});
    Square({0, 0}, red, mask)->GetNode()->SetTurn(45);
    Node* group = Node::Make("Group");
    group->Add<Group>()->alpha = 0.5f;
    Square({2, 0}, blue, group);
    Look();
    EXPECT_EQ(At({0.45f, 0.45f}), pureRed);
    EXPECT_EQ(At({0.55f, 0}), black);
    EXPECT_EQ(At({0, 0.55f}), black);
    EXPECT_EQ(At({2, 0}), (Texel{0, 0, 128}));
}

TEST(ViewTest, TheSameGameGivesTheSamePicture) {
    auto draw = [] {
        World world({}, {.seed = 7});
        World::OpenWindow();
        auto* particles = Node::Make("Sparks")->Add<Particles>();
        particles->rate = 200;
        particles->Play();
        auto* sprite = Node::Make("Enemy")->Add<Sprite>();
        sprite->SetPicture("Enemies/Worker1");
        sprite->GetNode()->SetTurn(30);
        Node::Make("Text")->Add<Text>()->text = "Удачи, 幸運を";
        auto* beam = Node::Make("Beam")->Add<Beam>();
        beam->SetPicture("Bullets/Ships/laser");
        beam->SetEnds({-2, -4}, {2, 4});
        world.Run(1);
        std::vector<uint8_t> picture = Window::ReadPicture();
        EXPECT_EQ(View::DrawCalls(), 1);
        return picture;
    };
    std::vector<uint8_t> first = draw(), second = draw();
    EXPECT_TRUE(first == second);
    EXPECT_GT(std::count_if(first.begin(), first.end(), [](uint8_t part) { return part > 0 && part < 255; }), 20'000);
}

TEST_F(DrawingTest, CameraAndCanvasSuitEveryScreen) {
    struct Case {
        int width, height;
        Vec2 camera, canvas;
    };
    for (Case screen : {Case{720, 1280, {5.625f, 10}, {720, 1280}}, Case{1080, 2520, {5.625f, 13.125f}, {720, 1680}},
                        Case{1536, 2048, {7.5f, 10}, {960, 1280}}}) {
        Window::Resize(screen.width, screen.height);
        EXPECT_EQ(Camera::Size(), screen.camera);
        EXPECT_EQ(Camera::CanvasSize(), screen.canvas);
        EXPECT_EQ(Camera::FromWindow({0, 0}), (Vec2{-screen.camera.x / 2, screen.camera.y / 2}));
    }
}

// Tells what it was told.
class Onlooker : public Component {
public:
    void BecameVisible() override { seen += "in "; }
    void BecameInvisible() override { seen += "out "; }
    std::string seen;
    AUTHORED(Component)
};

TEST(ViewTest, TellsWhatComesIntoSight) {
    World world;
    Node* machine = Node::Make("Machine");
    auto* onlooker = machine->Add<Onlooker>();
    Node* left = Node::Make("Left", machine);
    Node* right = Node::Make("Right", machine);
    for (Node* part : {left, right}) part->Add<Pane>()->SetSize({1, 1});
    left->SetPlace({-1, 0});
    right->SetPlace({1, 0});
    auto told = [&] {
        world.Run(Time::frame);
        return std::exchange(onlooker->seen, "");
    };
    machine->SetPosition({0, 8});
    EXPECT_EQ(told(), "");
    machine->SetPosition({4, 0});   // the left part alone
    EXPECT_EQ(told(), "in ");
    machine->SetPosition({1.5f, 0});
    EXPECT_EQ(told(), "");
    left->SetActive(false);
    EXPECT_EQ(told(), "");
    right->SetActive(false);
    EXPECT_EQ(std::exchange(onlooker->seen, ""), "out ");   // at once
    left->SetActive(true);
    EXPECT_EQ(told(), "in ");
    left->SetParent(nullptr);
    EXPECT_EQ(told(), "out ");
    left->SetParent(machine);
    EXPECT_EQ(told(), "in ");
    machine->SetActive(false);
    EXPECT_EQ(told(), "out ");
}

// Lines as they are broken, parted by "|".
TEST(TextLayoutTest, BreaksLinesAsEachLanguageDoes) {
    struct Case {
        const char *text, *lines;
        float width;   // in sizes of the type
    };
    for (const Case& sample :
         {Case{"one two three", "one two three", 0}, Case{"one two three", "one two|three", 5},
          Case{"one\n\ntwo", "one||two", 0}, Case{"Donaudampfschiff", "Donauda|mpfschiff", 4.6f},
          Case{"次のステージへ進む。", "次のステー|ジへ進む。", 5.5f},
          Case{"船を「強化」する", "船を|「強|化」す|る", 3.5f},   // brackets stay with what they hold
          Case{"배를 강화하세요", "배를|강화하세요", 5}}) {
        TextStyle style{.typeSize = 10};
        TextLayout layout(sample.text, style, {sample.width * 10, 0});
        std::string lines, text = sample.text;
        float line = layout.CaretAt(0).y;
        for (size_t byte = 0; byte < text.size(); ++byte) {
            if ((text[byte] & 0xC0) == 0x80) {
                lines += text[byte];
                continue;
            }
            float height = layout.CaretAt(byte).y;
            if (height < line && lines.ends_with(' ')) lines.pop_back();
            if (height < line) lines += '|';
            line = height;
            lines += text[byte] == '\n' ? "" : std::string(1, text[byte]);
        }
        EXPECT_EQ(lines, sample.lines);
        EXPECT_EQ(layout.LineCount(), 1 + std::count(lines.begin(), lines.end(), '|'));
    }
}

TEST(TextLayoutTest, MeasuresShrinksAndColors) {
    TextStyle style{.typeSize = 40};
    Vec2 usual = TextLayout("Hangar", style).Size();
    EXPECT_NEAR(usual.x, 40 * 3.6f, 20);
    // First smaller on one line, then more lines, each time within its room.
    style.leastSize = 24;
    TextLayout smaller("Hangar", style, {usual.x * 0.8f, 60});
    EXPECT_EQ(smaller.LineCount(), 1);
    EXPECT_NEAR(smaller.TypeSize(), 32, 0.1f);
    TextLayout broken("Hangar of the fleet", style, {usual.x, 100});
    EXPECT_GT(broken.LineCount(), 1);
    EXPECT_LE(broken.Size().x, usual.x * 1.001f);
    EXPECT_LE(broken.Size().y, 100.1f);
    // No word is split as long as a smaller one fits.
    TextLayout whole("Hangar Hangar", style, {usual.x * 0.8f, 0});
    EXPECT_EQ(whole.LineCount(), 2);
    EXPECT_LE(whole.Size().x, usual.x * 0.8f);
    // Marks have no width, what only looks like one is text.
    EXPECT_EQ(TextLayout("<#FF0000>Han</>gar", {.typeSize = 40}).Size(), usual);
    TextLayout colored("a <red>b</> <3", {});
    EXPECT_EQ(colored.Colors().size(), 1u);
    EXPECT_EQ(colored.Letters().size(), 4u);
}
