// Engine benchmark. Measures the CPU side of rendering a crowded battle against a minimal loop that moves and draws the
// same sprites, that battle's simulation, the game's own start-up, a real level's frames, and memory after ten rounds of
// it against after one. The graphics driver is left out of the drawing times. Absolute times are for one core.

#include <malloc.h>
#include <time.h>

#include <cstdio>

#include "game/app/engine_settings.h"
#include "game/app/managers.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/session/ui_player_infor.h"
#include "online_bench.h"
#include "platform/base/random.h"
#include "platform/collision/collider.h"
#include "platform/graphics/batch.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/page_cache.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/window.h"
#include "platform/io/files.h"
#include "platform/io/preferences.h"
#include "platform/scene/scene.h"

namespace {

constexpr int enemyShots = 1500, shipShots = 500, enemies = 60, emitters = 10;   // of 30 particles each

double Milliseconds(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) * 1e-6;
}

// Thread CPU time, best of many rounds, to filter out other load on the machine.
template <class Work>
double BestTime(Work work) {
    double best = 1e9;
    for (int round = 0; round < 300; ++round) {
        double start = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
        work();
        best = std::min(best, Milliseconds(CLOCK_THREAD_CPUTIME_ID) - start);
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
        SampleMode mode{.textureUnit = Batch::TextureUnitOf(PageCache::TextureOf(region.page))};
        Vertex* corners = Batch::AddQuad();
        auto set = [&](int corner, float x, float y, float u, float v) {
            corners[corner] = {
                sprite.position + sprite.right * x + sprite.up * y, {u, v}, ~0u, 0, std::bit_cast<uint32_t>(mode)};
        };
        set(0, bounds.min.x, bounds.max.y, texture.min.x, texture.min.y);
        set(1, bounds.max.x, bounds.max.y, texture.max.x, texture.min.y);
        set(2, bounds.max.x, bounds.min.y, texture.max.x, texture.max.y);
        set(3, bounds.min.x, bounds.min.y, texture.min.x, texture.max.y);
    }
    Batch::End();
}

void CompareDrawing() {
    CreateBattle();
    // Six frames contain five physics steps; report the cost of a frame with a step.
    double simulation = BestTime([] {
        for (int frame = 0; frame < 6; ++frame) Scene::AdvanceFrame();
    });
    simulation /= 5;
    double drawing = BestTime([] { Scene::Draw(); });
    std::vector<BareSprite> sprites = CollectBare();
    double bare = BestTime([&] { DrawBare(sprites); });
    std::printf("%zu sprites in %d draw calls\n", sprites.size(), Renderer::DrawCalls());
    std::printf("rendering vs. a bare loop: %.2f (target: below 3; %.2f ms vs. %.2f)\n", drawing / bare, drawing, bare);
    std::printf("simulation per frame: %.2f ms (target: below 2)\n", simulation);
    Scene::Clear();
}

// The first 40 seconds of a level, with an invulnerable ship that holds still.
struct RoundTimes {
    double simulation = 0, drawing = 0, slowest = 0;   // ms per frame
};
RoundTimes PlayRound() {
    constexpr int frames = 40 * 60;
    UIPlayerInfor::Instance()->SetCurrentLevel(8);
    UIPlayerInfor::Instance()->SetCurrentModePlay(MODE_PLAY::CAMPAIGN);
    Scene::LoadScene("SceneInGame");
    Scene::AdvanceFrame();
    RoundTimes times;
    for (int frame = 0; frame < frames; ++frame) {
        GameController::Instance()->playerShip->invulnerable = true;
        const double start = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
        Scene::AdvanceFrame();
        const double simulated = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
        Scene::Draw();
        const double drawn = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
        Scene::EndFrame();
        times.simulation += (simulated - start) / frames;
        times.drawing += (drawn - simulated) / frames;
        times.slowest = std::max(times.slowest, drawn - start);
    }
    return times;
}

// A software driver keeps its textures here too, and large blocks move between the heap and their own mappings.
size_t AllocatedBytes() { return mallinfo2().uordblks + mallinfo2().hblkhd; }

void MeasureLevel() {
    size_t first = 0;
    for (int round = 1; round <= 10; ++round) {
        SeedRandomGenerators(1);
        const RoundTimes times = PlayRound();
        if (round == 1) {
            std::printf(
                "level 8 per frame: simulation %.2f ms, drawing %.2f ms; slowest, with texture uploads, %.1f ms\n",
                times.simulation, times.drawing, times.slowest);
        }
        if (round == 1) first = AllocatedBytes();
    }
    size_t last = AllocatedBytes();
    std::printf("memory after ten rounds vs. one: %.3f (target: 1.00; %.1f MB)\n",
                static_cast<double>(last) / static_cast<double>(first), static_cast<double>(last) * 1e-6);
}

// A new player's start, which leads into the first level. Frames run as fast as they can, so the waits are reported
// separately, in game time.
void MeasureStartUp() {
    const double start = Milliseconds(CLOCK_MONOTONIC);
    Preferences::Load();
    Window::Open("Bench", 720, 1280);
    Scene::LoadScene("StartingScene");
    auto showFrame = [] {
        Scene::Draw();
        Window::Present();
    };
    Scene::AdvanceFrame();
    showFrame();
    std::printf("start-up to the first frame: %.0f ms (target: below 1000)\n", Milliseconds(CLOCK_MONOTONIC) - start);
    int frames = 0;
    for (; Scene::SceneName() != "SceneInGame" && frames < 3600; ++frames) {
        Scene::AdvanceFrame();
        Scene::EndFrame();
    }
    showFrame();
    std::printf("start-up to %s: %.0f ms of work and %.1f s of game time\n", Scene::SceneName().c_str(),
                Milliseconds(CLOCK_MONOTONIC) - start, frames / 60.0);
}

}   // namespace

int main(int argc, char** argv) {
    const std::string only = argc > 1 ? argv[1] : "";
    if (argc > 2 || (only != "" && only != "engine" && only != "online")) {
        std::fputs("usage: bench [engine|online]\n", stderr);
        return 2;
    }
    if (only != "engine") MeasureOnlineService();
    if (only == "online") return 0;

    SetEngineSettings(GameEngineSettings());
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const std::string folder = CreateTempFolder();
    SetDataFolder(folder);
    MeasureStartUp();
    Batch::SetMode(Batch::Mode::Skip);
    MeasureLevel();
    Scene::Clear();
    CompareDrawing();
    std::filesystem::remove_all(folder);
}
