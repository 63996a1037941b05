// Prints what the engine costs: the drawing of a full battle against a bare loop that moves and draws the same sprites,
// that battle's rules, the start to the first picture, and memory after ten rounds against after one. Ratios are the
// same on a quick machine and a slow one; the rest is for one core of this one.

#include <malloc.h>
#include <time.h>

#include <cstdio>

#include "platform/base/random.h"
#include "platform/collision/collider.h"
#include "platform/graphics/batch.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/pages.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/view.h"
#include "platform/graphics/window.h"
#include "platform/scene/stage.h"

namespace {

constexpr int enemyShots = 1500, shipShots = 500, enemies = 60, emitters = 10;   // of 30 particles each

double Milliseconds(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) * 1e-6;
}

// Of this thread alone, and the quickest of many rounds: others may keep the machine busy.
template <class Work>
double Quickest(Work work) {
    double quickest = 1e9;
    for (int round = 0; round < 300; ++round) {
        double start = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
        work();
        quickest = std::min(quickest, Milliseconds(CLOCK_THREAD_CPUTIME_ID) - start);
    }
    return quickest;
}

Vec2 Anywhere() {
    Vec2 half = Camera::Size() * 0.5f;
    float x = Random::looks.Fraction(-half.x, half.x);
    return {x, Random::looks.Fraction(-half.y, half.y)};
}

// Flies on and back again within the screen.
void Bounce(Vec2& place, Vec2& speed, float seconds) {
    Vec2 half = Camera::Size() * 0.5f;
    place += speed * seconds;
    if (std::abs(place.x) > half.x) speed.x = std::copysign(speed.x, -place.x);
    if (std::abs(place.y) > half.y) speed.y = std::copysign(speed.y, -place.y);
}

}   // namespace

class BouncingShot : public Component {
public:
    void PhysicsStep() override {
        Vec2 place = GetNode()->Place();
        Bounce(place, speed, Time::step);
        GetNode()->SetPlace(place);
    }
    Vec2 speed;
    AUTHORED(Component, speed)
};

namespace {

void MakeBattle() {
    for (int shot = 0; shot < enemyShots + shipShots; ++shot) {
        std::string kind = shot < enemyShots ? "EnemyShot" : "ShipShot";
        Node* node = Copy("Prefabs/Bench/" + kind, Anywhere(), Random::looks.Fraction(0, 360));
        node->Add<BouncingShot>()->speed = node->Up() * 4;
    }
    for (int enemy = 0; enemy < enemies; ++enemy) {
        Node* node = Copy("Prefabs/Proving/Drifter", Anywhere());
        MoveXTo(node, node->Place().x + 0.5f, 1, {.ease = Ease::InOutSine, .loops = 0, .loop = Loop::BackAndForth});
    }
    // Enemies' shots meet a ship that doesn't mind.
    Node* ship = Node::Make("Ship");
    ship->layer = Layer("Ship");
    ship->Add<CircleCollider>();
    for (int emitter = 0; emitter < emitters; ++emitter) Copy("Prefabs/Bench/Sparks", Anywhere());
    for (int frame = 0; frame < 60; ++frame) Stage::AdvanceFrame();
}

// The same sprites, with nothing around them.
struct Bare {
    Vec2 place, speed, right, up;
    const Picture* picture;
};

std::vector<Bare> CollectBare() {
    std::vector<Bare> sprites;
    auto add = [&](const Matrix& world, const Picture* picture) {
        sprites.push_back({world.origin, Anywhere(), world.right, world.up, picture});
    };
    for (Sprite* sprite : Stage::FindAll<Sprite>())
        add(sprite->GetNode()->World(), Pages::All().Find(sprite->PictureName()));
    for (int particle = 0; particle < emitters * 30; ++particle) {
        add(Matrix::At(Anywhere(), 30, {0.2f, 0.2f}), Pages::All().Find("Effects/Particles/spark"));
    }
    return sprites;
}

void DrawBare(std::vector<Bare>& sprites) {
    Window::BeginPicture();
    Batch::Begin(Camera::Size());
    for (Bare& sprite : sprites) {
        Bounce(sprite.place, sprite.speed, Time::frame);
        const Picture& picture = *sprite.picture;
        const Box &bounds = picture.bounds, &texture = picture.texture;
        Reading how{.unit = Batch::UnitOf(Pages::TextureOf(picture.page))};
        Vertex* corners = Batch::Add();
        auto set = [&](int corner, float x, float y, float across, float down) {
            corners[corner] = {
                sprite.place + sprite.right * x + sprite.up * y, {across, down}, ~0u, 0, std::bit_cast<uint32_t>(how)};
        };
        set(0, bounds.min.x, bounds.max.y, texture.min.x, texture.min.y);
        set(1, bounds.max.x, bounds.max.y, texture.max.x, texture.min.y);
        set(2, bounds.max.x, bounds.min.y, texture.max.x, texture.max.y);
        set(3, bounds.min.x, bounds.min.y, texture.min.x, texture.max.y);
    }
    Batch::End();
}

void CompareDrawing() {
    // A small picture: the graphics processor's work is the same for both, and here it is done by this one.
    Window::Resize(36, 64);
    MakeBattle();
    // Six frames have five physics steps; a frame with a step is what counts.
    double rules = Quickest([] {
        for (int frame = 0; frame < 6; ++frame) Stage::AdvanceFrame();
    });
    rules /= 5;
    double drawing = Quickest([] { Stage::Draw(); });
    std::vector<Bare> sprites = CollectBare();
    double bare = Quickest([&] { DrawBare(sprites); });
    std::printf("%zu sprites in %d draw calls\n", sprites.size(), View::DrawCalls());
    std::printf("drawing against a bare loop: %.2f (aim: below 1.5; %.2f ms against %.2f)\n", drawing / bare, drawing,
                bare);
    std::printf("rules of that frame: %.2f ms (aim: below 2)\n", rules);
    Stage::Clear();
}

void PlayRound() {
    Stage::LoadScene("ProvingGround");
    for (int frame = 0; frame < 20 * 60; ++frame) {
        Stage::AdvanceFrame();
        Stage::EndFrame();
    }
}

void CompareMemory() {
    size_t first = 0;
    for (int round = 1; round <= 10; ++round) {
        PlayRound();
        Stage::Clear();
        if (round == 1) first = mallinfo2().uordblks;
    }
    size_t last = mallinfo2().uordblks;
    std::printf("memory after ten rounds against after one: %.3f (aim: 1.00; %.1f MB)\n",
                static_cast<double>(last) / static_cast<double>(first), static_cast<double>(last) * 1e-6);
}

}   // namespace

int main() {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    double start = Milliseconds(CLOCK_MONOTONIC);
    Window::Open("Bench", 720, 1280);
    Stage::LoadScene("ProvingGround");
    Stage::AdvanceFrame();
    Stage::Draw();
    Window::Present();
    std::printf("start to first picture: %.0f ms (aim: below 1000)\n", Milliseconds(CLOCK_MONOTONIC) - start);
    Stage::Clear();
    CompareDrawing();
    CompareMemory();
}
