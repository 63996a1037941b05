/*
 * Draws small scenes into a window and compares single pixels, or whole screenshots, with colours
 * worked out by hand. In the DrawingTest fixture a test places nodes, calls Render to run one
 * frame and capture the window, and then reads that capture through At, which converts scene
 * positions to pixels; after a change it must call Render again. The other tests use a World of
 * their own or need no window at all: they cover repeatable rendering, visibility callbacks, and
 * the line breaks and sizes of text.
 */
#include "harness/world.h"
#include "platform/graphics/batch.h"
#include "platform/graphics/beam.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/glyphs.h"
#include "platform/graphics/group.h"
#include "platform/graphics/painter.h"
#include "platform/graphics/particles.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/graphics/texture.h"
#include "platform/graphics/window.h"
#include "platform/ui/color_rect.h"

namespace {

// A screen pixel; channels are 0 to 255.
struct Pixel {
    int red, green, blue;
    bool operator==(const Pixel&) const = default;
    // Lets a failed comparison print the channels instead of raw bytes.
    friend std::ostream& operator<<(std::ostream& out, Pixel texel) {
        return out << texel.red << ' ' << texel.green << ' ' << texel.blue;
    }
};

class DrawingTest : public testing::Test {
protected:
    DrawingTest() { world.OpenWindow(); }

    void Render() {
        world.Run(Time::frame);
        pixels = Window::CaptureScreenshot();
    }
    // The capture has four bytes per pixel, row by row from the top, and alpha is left out. In a
    // window 720 wide, pixel (10, 2) starts at byte (2 * 720 + 10) * 4 = 5800. The position must
    // be on screen, since the index isn't checked.
    Pixel At(Vec2 position) const {
        Vec2 pixel = Camera::ToWindow(position);
        size_t index =
            (static_cast<size_t>(pixel.y) * static_cast<size_t>(Window::Size().x) + static_cast<size_t>(pixel.x)) * 4;
        return {pixels[index], pixels[index + 1], pixels[index + 2]};
    }

    // A plain square.
    static ColorRect* Square(Vec2 position, Color color, Node* parent = nullptr) {
        Node* node = Node::Create("Square", parent);
        node->SetLocalPosition(position);
        ColorRect* pane = node->Add<ColorRect>();
        pane->SetSize({1, 1});
        pane->color = color;
        return pane;
    }

    World world;
    std::vector<uint8_t> pixels;
};

// Moves at 1 unit/s in physics steps and records where it is drawn.
class SteppedMover : public Visual {
public:
    void FixedUpdate() override { GetNode()->SetLocalPosition(GetNode()->LocalPosition() + Vec2{Time::step, 0}); }
    Rect Bounds() const override { return {{-1, -1}, {1, 1}}; }
    // While the scene is drawn, WorldPosition gives the interpolated position, which can differ
    // from the one that the last physics step set.
    void Paint(Painter&) override { drawnX = GetNode()->WorldPosition().x; }

    float drawnX = 0;
    PROPERTIES(Visual)
};
COMPONENT(SteppedMover)

class PlacedMover : public SteppedMover {
public:
    // The inherited FixedUpdate only moves it to the right from here, so it should never be drawn
    // left of 3.
    void Start() override { GetNode()->SetLocalPosition({3, 0}); }
    PROPERTIES(SteppedMover)
};
COMPONENT(PlacedMover)

// A frame with a white line along its top, much narrower than its art.
class NarrowFrame : public Visual {
public:
    Rect Bounds() const override { return {{-6, -32}, {6, 32}}; }
    void Paint(Painter& painter) override {
        AtlasRegion region = texture.RegionOf({{}, texture.Size()});
        // The art is 64 by 64 and the frame 12 by 64. Across, the 56 texels between the borders
        // are squeezed into 12 - 8 = 4 units, while the height keeps its scale.
        region.borders = {.left = 4, .top = 4, .right = 4, .bottom = 4};
        painter.Draw(region, Bounds());
    }

    PROPERTIES(Visual)

private:
    static Image Art() {
        constexpr int size = 64;
        Image image{.width = size, .height = size};
        for (int pixel = 0; pixel < size * size; ++pixel) {
            // The first two of the 64 rows are white.
            const uint8_t light = pixel < 2 * size ? 255 : 0;
            image.pixels.insert(image.pixels.end(), {light, light, light, 255});
        }
        return image;
    }
    Texture texture{Art()};
};
COMPONENT(NarrowFrame)

constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};
constexpr Pixel black{0, 0, 0}, pureRed{255, 0, 0}, pureGreen{0, 255, 0}, pureBlue{0, 0, 255};

}   // namespace

TEST_F(DrawingTest, BlendModes) {
    Square({-2, 0}, red);
    Square({-2, 0}, blue)->alpha = 0.5f;   // alpha blending
    Square({0, 0}, red);
    Square({0, 0}, blue)->glow = 1;   // additive blending
    ColorRect* flashing = Square({2, 0}, red);
    flashing->flash = 1;
    flashing->flashColor = green;
    Render();
    // Half of 255 is 127.5. The blue on top becomes 128 and leaves 127 of the red below, so
    // together they still make 255.
    EXPECT_EQ(At({-2, 0}), (Pixel{127, 0, 128}));
    EXPECT_EQ(At({0, 0}), (Pixel{255, 0, 255}));
    EXPECT_EQ(At({2, 0}), pureGreen);
    EXPECT_EQ(At({1, 0}), black);
}

// Five physics steps fall into six frames, so without interpolation every sixth frame would stand still.
TEST_F(DrawingTest, MotionIsSmoothBetweenPhysicsSteps) {
    auto* mover = Node::Create("Mover")->Add<SteppedMover>();
    // Gets past the start and the first steps, before which there is nothing to interpolate
    // between.
    world.Run(0.1f);
    Render();
    for (int frame = 0; frame < 6; ++frame) {
        float before = mover->drawnX;
        Render();
        EXPECT_NEAR(mover->drawnX - before, Time::frame, 1e-4f);
    }
}

// Start mostly runs in a physics step, but a list that scrolls to its place there isn't in motion.
TEST_F(DrawingTest, WhatStartPlacesIsThereAtOnce) {
    // Six frames in a row cover each position that a frame can have relative to the physics steps.
    // Interpolating from the spawn position at 0 would draw the mover somewhere left of 3.
    for (int frame = 0; frame < 6; ++frame) {
        auto* mover = Node::Create("Mover")->Add<PlacedMover>();
        Render();
        EXPECT_GE(mover->drawnX, 3);
    }
}

// Large plain pictures, tinted ones and all others take different shaders.
TEST_F(DrawingTest, PicturesLookAlikeWithEachShader) {
    constexpr int size = 64;
    Image image{.width = size, .height = size};
    for (int pixel = 0; pixel < size * size; ++pixel) image.pixels.insert(image.pixels.end(), {200, 100, 50, 255});
    const auto texture = std::make_shared<Texture>(std::move(image));
    auto add = [&](Vec2 position, float scale) {
        auto* sprite = Node::Create("Picture")->Add<Sprite>();
        sprite->SetTexture(texture);
        sprite->GetNode()->SetLocalPosition(position);
        sprite->GetNode()->SetLocalScale({scale, scale});
        return sprite;
    };
    // A texel is one unit at scale 1, and a unit is 128 pixels wide, so this scale maps each texel
    // to one pixel.
    constexpr float natural = 1 / 128.0f;   // a pixel of the window
    add({-2, 0}, natural);
    add({-1, 0}, natural)->GetNode()->SetLocalRotation(30);
    add({0, 0}, natural)->alpha = 0.5f;
    add({0, 2}, natural)->alpha = 0.2f;
    add({1, 0}, natural / 8);
    add({2, 0}, natural)->flash = 0.5f;
    Render();
    const Pixel color{200, 100, 50};
    EXPECT_EQ(At({-2, 0}), color);
    EXPECT_EQ(At({-1, 0}), color);
    // Alpha darkens the picture towards the black background: half of (200, 100, 50) here and a
    // fifth of it below.
    EXPECT_EQ(At({0, 0}), (Pixel{100, 50, 25}));
    EXPECT_EQ(At({0, 2}), (Pixel{40, 20, 10}));
    EXPECT_EQ(At({1, 0}), color);
    // The flash colour is white unless set, and a flash of 0.5 goes half way to it: (200 + 255) /
    // 2 = 227.5, rounded to 228.
    EXPECT_EQ(At({2, 0}), (Pixel{228, 178, 153}));
}

// Otherwise the art would flicker in motion.
TEST_F(DrawingTest, SmallPicturesShowEveryTexel) {
    constexpr int size = 64, reduction = 8;
    Image image{.width = size, .height = size};
    for (int pixel = 0; pixel < size * size; ++pixel) {
        const int column = pixel % reduction;
        const uint8_t light = column == 3 || column == 4 ? 255 : 0;   // where a pixel's centre lies
        image.pixels.insert(image.pixels.end(), {light, light, light, 255});
    }
    auto* sprite = Node::Create("Stripes")->Add<Sprite>();
    sprite->SetTexture(std::make_shared<Texture>(std::move(image)));
    sprite->GetNode()->SetLocalScale(Vec2{1, 1} / (128 * reduction));   // a window's pixel is 1/128
    Render();
    // Each pixel covers 8 texels, of which 2 are white, so the average is a quarter of 255.
    // Sampling only around the pixel's centre would give 255.
    EXPECT_NEAR(At({0, 0}).red, 255 / 4, 2);
}

TEST_F(DrawingTest, NarrowFrameKeepsItsLinesSharp) {
    constexpr float pixel = 1 / 128.0f;
    Node* node = Node::Create("Frame");
    node->Add<NarrowFrame>();
    // One unit of the frame is now one pixel, so its white line fills the two rows from 30 to 32.
    // The points below are centres of pixels, one on the line and one a row clear of it. A shader
    // that averages texels because the width is squeezed would blur the line.
    node->SetLocalScale({pixel, pixel});
    Render();
    EXPECT_EQ(At(Vec2{0.5f, 31.5f} * pixel), (Pixel{255, 255, 255}));
    EXPECT_EQ(At(Vec2{0.5f, 28.5f} * pixel), black);
}

TEST_F(DrawingTest, DrawOrder) {
    // `order` overrides the hierarchy, even when it changes later.
    ColorRect* first = Square({-2, 3}, red);
    first->order = 1;
    ColorRect* second = Square({-2, 3}, blue);
    // A group is sorted as one unit.
    Node* group = Node::Create("Group");
    // The whole group goes behind the blue square, which has order 0. The 5 of its red child
    // counts only within the group, where it puts red over green.
    group->Add<Group>()->order = -1;
    Square({0, 3}, red, group)->order = 5;
    Square({0, 3}, green, group);
    ColorRect* inFront = Square({0, 3}, blue);
    // A canvas is drawn over the world, in hierarchy order, and ignores camera shake.
    Node* canvas = Node::Create("Canvas");
    canvas->Add<Canvas>();
    ColorRect* lower = Square({0, 0}, red, canvas);
    ColorRect* upper = Square({0, 0}, green, canvas);
    // Canvas units are smaller than scene units: 128 of them are as wide as one unit of the world.
    for (ColorRect* pane : {lower, upper}) pane->SetSize({128, 128});
    Square({0, 0}, blue)->layer = DrawLayer::Front;
    // Shifts the world up by one unit, so the squares placed at y = 3 are looked up at y = 4,
    // while the canvas stays at the origin.
    Camera::SetShake({0, 1});
    Render();
    Camera::SetShake({});
    EXPECT_EQ(At({-2, 4}), pureRed);
    EXPECT_EQ(At({0, 4}), pureBlue);
    EXPECT_EQ(At({0, 0}), pureGreen);
    // Listed from back to front. The blue square isn't among them, even though its layer is Front.
    EXPECT_EQ(Renderer::CanvasVisuals(), (std::vector<Visual*>{lower, upper}));

    // Three changes at once: blue gets a higher order than red's 1, the group comes into view
    // behind the hidden square, and the lower pane moves above its sibling.
    second->order = 2;
    inFront->GetNode()->SetActive(false);
    lower->GetNode()->SetSiblingIndex(1);
    Render();
    EXPECT_EQ(At({-2, 3}), pureBlue);
    EXPECT_EQ(At({0, 3}), pureRed);
    EXPECT_EQ(At({0, 0}), pureRed);

    // Once out of its group, it is sorted on its own.
    group->Child(size_t(1))->SetParent(nullptr);
    // The green square now has order 0 on its own, against -1 for the group with the red one.
    Render();
    EXPECT_EQ(At({0, 3}), pureGreen);
}

TEST_F(DrawingTest, TextLooksTheSameWhenItsAtlasHasOverflowed) {
    Node::Create("Text")->Add<Text>()->text = "Удачи, 幸運を";
    Render();
    const std::vector<uint8_t> before = pixels;
    // A reference, so that the checks below see the entry change. A texture of 0 means that the
    // glyph isn't in a sheet at the moment.
    const Glyph& glyph = Glyphs::Find(TextStyle().typeface, U'幸');
    const uint32_t texture = glyph.sdf.texture;
    ASSERT_NE(texture, 0u);
    constexpr int size = 2000;   // nearly a sheet
    for (int count = 0; count < 10; ++count) AlphaAtlas::Add(std::vector<uint8_t>(size * size), size, size);
    Render();
    // The frame after the overflow must look the same although the glyph has lost its place. The
    // next frame adds it again, which must not show either.
    EXPECT_EQ(glyph.sdf.texture, 0u);
    EXPECT_TRUE(pixels == before);
    Render();
    EXPECT_NE(glyph.sdf.texture, 0u);
    EXPECT_TRUE(pixels == before);
}

// A letter from a hostile server can have thousands that no other text has.
TEST_F(DrawingTest, GlyphsOutsideTheScreenCostNothing) {
    Text* text = Node::Create("Text")->Add<Text>();
    const std::string lines(100, '\n');
    text->text = lines + "垃" + lines + "圾";
    Render();
    EXPECT_TRUE(Glyphs::Find(text->typeface, U'垃').sdf.texture);
    EXPECT_FALSE(Glyphs::Find(text->typeface, U'圾').sdf.texture);
}

TEST_F(DrawingTest, WhatAnOpaqueRectCoversIsNotDrawn) {
    const Vec2 view = Camera::Size();
    Square({0, 0}, red)->SetSize(view);
    ColorRect* tilted = Square({2, 0}, blue);
    tilted->alpha = 0.5f;
    tilted->GetNode()->SetLocalRotation(45);
    // Covers x from -2 to 2, so it hides the left half of the tilted square. The right half still
    // shows over the red one.
    Square({0, 0}, green)->SetSize({4, 5});
    Render();
    EXPECT_EQ(At({-2.5f, 0}), pureRed);
    EXPECT_EQ(At({1.9f, 0}), pureGreen);
    EXPECT_EQ(At({2.1f, 0}), (Pixel{127, 0, 128}));

    // Draws the scene once more, just to count what would be drawn. The mode is global, so it has
    // to be set back for the tests that follow.
    Batch::SetMode(Batch::Mode::Skip);
    Scene::Draw();
    Batch::SetMode(Batch::Mode::Draw);
    // Each pixel is painted once, by either the red or the green square. The visible half of the
    // tilted unit square adds 0.5 square units on top.
    EXPECT_NEAR(Batch::Overdraw(), 1 + 0.5f / (view.x * view.y), 1e-4f);   // half of the tilted square
}

TEST_F(DrawingTest, MasksAndGroupAlpha) {
    Node* mask = Node::Create("Mask");
    mask->Add<Mask>()->SetSize({1, 1});
    Square({0.5f, 0}, red, mask)->SetSize({2, 2});
    // Its corners reach 0.71 from the centre, so a rotated child also has to be cut off at the
    // mask's edge of 0.5.
    Square({0, 0}, red, mask)->GetNode()->SetLocalRotation(45);
    Node* group = Node::Create("Group");
    group->Add<Group>()->alpha = 0.5f;
    Square({2, 0}, blue, group);
    Render();
    EXPECT_EQ(At({0.45f, 0.45f}), pureRed);
    EXPECT_EQ(At({0.55f, 0}), black);
    EXPECT_EQ(At({0, 0.55f}), black);
    EXPECT_EQ(At({2, 0}), (Pixel{0, 0, 128}));
}

// A warning line can shrink to such a width. Tiling it to scale would never end.
TEST(ViewTest, HairlineBeamIsDrawnInOneBatch) {
    World world;
    World::OpenWindow();
    auto* beam = Node::Create("Beam")->Add<Beam>();
    beam->SetPicture("Bullets/Enemies/WarningLine");
    beam->SetEnds({0, -4}, {0, 4});
    beam->width = 1e-9f;
    world.Run(Time::frame);
    Window::CaptureScreenshot();
    // The World is new, so the beam is all there is to draw.
    EXPECT_EQ(Batch::DrawCallCount(), 1);
}

TEST_F(DrawingTest, SoftBeamFadesAtBothEnds) {
    auto* beam = Node::Create("Beam")->Add<Beam>();
    beam->soft = true;
    beam->width = 1;
    beam->SetEnds({0, -4}, {0, 4});
    Render();
    const int middle = At({0, 0}).red;
    EXPECT_GT(middle, 100);
    // Both points lie 0.1 inside an end. Checking the two of them catches a fade that works at one
    // end only.
    for (float y : {-3.9f, 3.9f}) EXPECT_LT(At({0, y}).red, middle / 4);
}

TEST(ViewTest, RenderingIsDeterministic) {
    auto draw = [] {
        // Both calls build a World with the same seed and end it before the next begins, so
        // nothing random or left over may tell the pictures apart.
        World world({}, {.seed = 7});
        World::OpenWindow();
        auto* particles = Node::Create("Sparks")->Add<Particles>();
        particles->rate = 200;
        particles->Play();
        auto* sprite = Node::Create("Enemy")->Add<Sprite>();
        sprite->SetPicture("Enemies/Worker1");
        sprite->GetNode()->SetLocalRotation(30);
        Node::Create("Text")->Add<Text>()->text = "Удачи, 幸運を";
        auto* beam = Node::Create("Beam")->Add<Beam>();
        beam->SetPicture("Bullets/Ships/RedTailBeam");
        beam->SetEnds({-2, -4}, {2, 4});
        world.Run(1);
        std::vector<uint8_t> pixels = Window::CaptureScreenshot();
        return pixels;
    };
    std::vector<uint8_t> first = draw(), second = draw();
    EXPECT_TRUE(first == second);
    // Two blank pictures would be equal too. Counting the values between black and full brightness
    // shows that something was drawn.
    EXPECT_GT(std::count_if(first.begin(), first.end(), [](uint8_t part) { return part > 0 && part < 255; }), 20'000);
}

TEST_F(DrawingTest, CameraAndCanvasFitScreen) {
    struct Case {
        int width, height;
        Vec2 camera, canvas;
    };
    // At least 5.625 by 10 units are in view. A taller window keeps the width and gains height:
    // 5.625 * 2520 / 1080 = 13.125. A wider one keeps the height: 10 * 1536 / 2048 = 7.5. The
    // canvas does the same from 720 by 1280.
    for (Case screen : {Case{720, 1280, {5.625f, 10}, {720, 1280}}, Case{1080, 2520, {5.625f, 13.125f}, {720, 1680}},
                        Case{1536, 2048, {7.5f, 10}, {960, 1280}}}) {
        Window::Resize(screen.width, screen.height);
        EXPECT_EQ(Camera::Size(), screen.camera);
        EXPECT_EQ(Camera::CanvasSize(), screen.canvas);
        // Window pixels count down from the top left corner, while y in the scene points up.
        EXPECT_EQ(Camera::FromWindow({0, 0}), (Vec2{-screen.camera.x / 2, screen.camera.y / 2}));
    }
}

// Records visibility callbacks.
class VisibilityRecorder : public Component {
public:
    void OnBecameVisible() override { events += "in "; }
    void OnBecameInvisible() override { events += "out "; }
    std::string events;
    PROPERTIES(Component)
};

TEST(ViewTest, VisibilityCallbacks) {
    World world;
    // The machine draws nothing itself. It counts as visible while at least one part below it is
    // on screen, and its callbacks come only when that changes.
    Node* machine = Node::Create("Machine");
    auto* recorder = machine->Add<VisibilityRecorder>();
    Node* left = Node::Create("Left", machine);
    Node* right = Node::Create("Right", machine);
    for (Node* part : {left, right}) part->Add<ColorRect>()->SetSize({1, 1});
    left->SetLocalPosition({-1, 0});
    right->SetLocalPosition({1, 0});
    // Takes the recorded events and leaves an empty string, so each check sees only what is new.
    auto nextEvents = [&] {
        world.Run(Time::frame);
        return std::exchange(recorder->events, "");
    };
    // Above the screen, which ends at y = 5. There is no "out" at first, since a node starts as
    // not visible.
    machine->SetWorldPosition({0, 8});
    EXPECT_EQ(nextEvents(), "");
    machine->SetWorldPosition({4, 0});   // only the left part is on screen
    EXPECT_EQ(nextEvents(), "in ");
    // The right part joins the left one on screen, which must not report the machine a second
    // time.
    machine->SetWorldPosition({1.5f, 0});
    EXPECT_EQ(nextEvents(), "");
    left->SetActive(false);
    EXPECT_EQ(nextEvents(), "");
    right->SetActive(false);
    EXPECT_EQ(std::exchange(recorder->events, ""), "out ");   // immediately
    left->SetActive(true);
    EXPECT_EQ(nextEvents(), "in ");
    // The left part itself stays on screen, but the machine has no visible part any more.
    left->SetParent(nullptr);
    EXPECT_EQ(nextEvents(), "out ");
    left->SetParent(machine);
    EXPECT_EQ(nextEvents(), "in ");
    machine->SetActive(false);
    EXPECT_EQ(nextEvents(), "out ");
}

// "|" marks the expected line breaks.
TEST(TextLayoutTest, LineBreaking) {
    struct Case {
        const char *text, *lines;
        float width;   // in multiples of the font size
    };
    for (const Case& sample :
         {Case{"one two three", "one two three", 0}, Case{"one two three", "one two|three", 5},
          Case{"one\n\ntwo", "one||two", 0}, Case{"Donaudampfschiff", "Donauda|mpfschiff", 4.6f},
          Case{"次のステージへ進む。", "次のステー|ジへ進む。", 5.5f},
          Case{"船を「強化」する", "船を|「強|化」す|る", 3.5f},   // brackets stay with their contents
          Case{"배를 강화하세요", "배를|강화하세요", 5}}) {
        TextStyle style{.fontSize = 10};
        // A width or height of 0 sets no limit.
        TextLayout layout(sample.text, style, {sample.width * 10, 0});
        std::string lines, text = sample.text;
        float line = layout.CaretAt(0).y;
        // Rebuilds the lines from the caret: wherever it is lower than at the character before, a
        // new line has begun. For "one\n\ntwo" the second line feed and the "t" are each lower,
        // which gives "one||two".
        for (size_t byte = 0; byte < text.size(); ++byte) {
            // Bytes of the form 10xxxxxx continue a UTF-8 character, which has one caret position
            // at its first byte.
            if ((text[byte] & 0xC0) == 0x80) {
                lines += text[byte];
                continue;
            }
            float height = layout.CaretAt(byte).y;
            // The space at which a line was wrapped stays at the end of the upper line, and the
            // expected texts leave it out.
            if (height < line && lines.ends_with(' ')) lines.pop_back();
            if (height < line) lines += '|';
            line = height;
            lines += text[byte] == '\n' ? "" : std::string(1, text[byte]);
        }
        EXPECT_EQ(lines, sample.lines);
        EXPECT_EQ(layout.LineCount(), 1 + std::count(lines.begin(), lines.end(), '|'));
    }
}

TEST(TextLayoutTest, MeasureShrinkAndColorTags) {
    TextStyle style{.fontSize = 40};
    Vec2 normal = TextLayout("Hangar", style).Size();
    EXPECT_NEAR(normal.x, 40 * 3.6f, 20);
    // Text shrinks on one line first, then wraps, and always fits its bounds.
    style.minFontSize = 24;
    // At 0.8 of the width the word fits at 40 * 0.8 = 32, which is above the minimum of 24, so
    // there is no need to wrap.
    TextLayout smaller("Hangar", style, {normal.x * 0.8f, 60});
    EXPECT_EQ(smaller.LineCount(), 1);
    EXPECT_NEAR(smaller.FontSize(), 32, 0.1f);
    TextLayout wrapped("Hangar of the fleet", style, {normal.x, 100});
    EXPECT_GT(wrapped.LineCount(), 1);
    EXPECT_LE(wrapped.Size().x, normal.x * 1.001f);
    EXPECT_LE(wrapped.Size().y, 100.1f);
    // A word is not split if shrinking makes it fit.
    TextLayout unsplit("Hangar Hangar", style, {normal.x * 0.8f, 0});
    EXPECT_EQ(unsplit.LineCount(), 2);
    EXPECT_LE(unsplit.Size().x, normal.x * 0.8f);
    // Tags have no width; malformed tags are plain text.
    EXPECT_EQ(TextLayout("<#FF0000>Han</>gar", {.fontSize = 40}).Size(), normal);
    TextLayout colored("a <red>b</> <3", {});
    EXPECT_EQ(colored.Colors().size(), 1u);
    // Spaces and the valid tags place no glyphs, which leaves "a", "b", "<" and "3".
    EXPECT_EQ(colored.PlacedGlyphs().size(), 4u);
}
