// A synthetic battle, far more crowded than the game's: its simulation, and its rendering against a minimal loop that
// moves and draws the same sprites. The graphics driver is left out.

#include <cstdio>

#include "bench/benchmarks.h"
#include "bench/stopwatch.h"
#include "platform/base/random.h"
#include "platform/collision/collider.h"
#include "platform/graphics/batch.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/page_cache.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/window.h"
#include "platform/io/resources.h"
#include "platform/scene/scene.h"

namespace {

constexpr int enemyShots = 1500, shipShots = 500, enemies = 60, emitters = 10;   // of 30 particles each

// In ms; the best of many rounds, to filter out other load on the machine.
template <class Work>
double BestTime(Work work) {
    double best = 1e9;
    for (int round = 0; round < 300; ++round) {
        Stopwatch stopwatch;
        work();
        best = std::min(best, stopwatch.Lap().own);
    }
    return best;
}

Vec2 RandomPoint() {
    Vec2 half = Camera::Size() * 0.5f;
    float x = Random::cosmetic.Float(-half.x, half.x);
    return {x, Random::cosmetic.Float(-half.y, half.y)};
}

// Moves a point, bouncing it off the screen edges.
void Bounce(Vec2& position, Vec2& velocity, float seconds) {
    Vec2 half = Camera::Size() * 0.5f;
    position += velocity * seconds;
    if (std::abs(position.x) > half.x) velocity.x = std::copysign(velocity.x, -position.x);
    if (std::abs(position.y) > half.y) velocity.y = std::copysign(velocity.y, -position.y);
}

}   // namespace

class BouncingShot : public Component {
public:
    void FixedUpdate() override {
        Vec2 position = GetNode()->LocalPosition();
        Bounce(position, velocity, Time::step);
        GetNode()->SetLocalPosition(position);
    }
    Vec2 velocity;
    PROPERTIES(Component, velocity)
};

namespace {

void CreateBattle() {
    for (int shot = 0; shot < enemyShots + shipShots; ++shot) {
        std::string kind = shot < enemyShots ? "EnemyShot" : "ShipShot";
        Node* node = Instantiate("Prefabs/Bench/" + kind, RandomPoint(), Random::cosmetic.Float(0, 360));
        node->Add<BouncingShot>()->velocity = node->Up() * 4;
    }
    for (int enemy = 0; enemy < enemies; ++enemy) {
        Node* node = Instantiate("Prefabs/Proving/Drifter", RandomPoint());
        TweenLocalX(node, node->LocalPosition().x + 0.5f, 1,
                    {.ease = Ease::InOutSine, .loops = 0, .loop = Loop::PingPong});
    }
    // An invulnerable ship for the enemy shots to collide with.
    Node* ship = Node::Create("Ship");
    ship->layer = Layer("Ship");
    ship->Add<CircleCollider>();
    for (int emitter = 0; emitter < emitters; ++emitter) Instantiate("Prefabs/Bench/Sparks", RandomPoint());
    for (int frame = 0; frame < 60; ++frame) Scene::AdvanceFrame();
}

// The baseline: the same sprites without the engine.
struct BareSprite {
    Vec2 position, velocity, right, up;
    const AtlasRegion* region;
};

std::vector<BareSprite> CollectBare() {
    std::vector<BareSprite> sprites;
    auto add = [&](const Matrix& world, const AtlasRegion* region) {
        sprites.push_back({world.origin, RandomPoint(), world.right, world.up, region});
    };
    for (Sprite* sprite : Scene::FindAll<Sprite>())
        add(sprite->GetNode()->WorldMatrix(), PageCache::GetAtlas().Find(sprite->PictureName()));
    for (int particle = 0; particle < emitters * 30; ++particle) {
        add(Matrix::FromTransform(RandomPoint(), 30, {0.2f, 0.2f}),
            PageCache::GetAtlas().Find("Effects/Particles/spark"));
    }
    return sprites;
}

void DrawBare(std::vector<BareSprite>& sprites) {
    Window::BeginFrame();
    Batch::Begin(Camera::Size());
    for (BareSprite& sprite : sprites) {
        Bounce(sprite.position, sprite.velocity, Time::frame);
        const AtlasRegion& region = *sprite.region;
        const Rect &bounds = region.bounds, &texture = region.uv;
        Batch::UseTexture(PageCache::TextureOf(region.page));
        Vertex* corners = Batch::AddQuad();
        auto set = [&](int corner, float x, float y, float u, float v) {
            corners[corner] = {sprite.position + sprite.right * x + sprite.up * y, {u, v}, ~0u, 0, 0};
        };
        set(0, bounds.min.x, bounds.max.y, texture.min.x, texture.min.y);
        set(1, bounds.max.x, bounds.max.y, texture.max.x, texture.min.y);
        set(2, bounds.max.x, bounds.min.y, texture.max.x, texture.max.y);
        set(3, bounds.min.x, bounds.min.y, texture.min.x, texture.max.y);
    }
    Batch::End();
}

}   // namespace

void MeasureCrowd() {
    IncludeTestResources();
    Window::Open("Bench", 720, 1280);
    Batch::SetMode(Batch::Mode::Skip);
    SetDriverWork(DriverWork::None);
    CreateBattle();
    // Six frames contain five physics steps; report the cost of a frame with a step.
    double simulation = BestTime([] {
        for (int frame = 0; frame < 6; ++frame) Scene::AdvanceFrame();
    });
    simulation /= 5;
    double drawing = BestTime([] { Scene::Draw(); });
    std::vector<BareSprite> sprites = CollectBare();
    double bare = BestTime([&] { DrawBare(sprites); });
    std::printf("a crowd of %zu sprites in %d draw calls\n", sprites.size(), Batch::DrawCallCount());
    std::printf("  drawing per frame: %.2f ms (a bare loop: %.2f)\n", drawing, bare);
    std::printf("  simulation per frame: %.2f ms (target: below 2)\n", simulation);
    Scene::Clear();
}
