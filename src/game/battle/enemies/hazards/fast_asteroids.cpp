#include "game/battle/effects/warning_line.h"
#include "game/battle/enemies/hazards/asteroid_shower.h"
#include "game/battle/enemies/hazards/meteor_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/aiming.h"
#include "game/core/in_game_sound.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "platform/graphics/camera.h"

namespace {

constexpr float asteroidHealth = 2000000;   // can't be shot down
constexpr int sizeCount = 5;                // each a tenth smaller
constexpr float straightRange = 0.1f;       // units; a source this near the middle sends all from the top
constexpr float warningLength = 20;         // units
constexpr float warningWidth = 0.4f;        // units
constexpr float removeMargin = 5;           // units beyond the screen

}   // namespace

// A rock that waits unseen, shows its course and then streaks across the screen.
class FastAsteroidEnemy : public MeteorEnemy {
public:
    void ShowAoeWarning(float seconds, AsteroidMovement::Flight flight) { StartCoroutine(Strike(seconds, flight)); }

    void OnSpawn() override;
    void OnBecameVisible() override {}   // its warning is on screen long before the rock, which is no target yet

private:
    Coroutine Strike(float warningTime, AsteroidMovement::Flight flight);

    WarningLine* lineRendererWarning = nullptr;
    PROPERTIES(MeteorEnemy, lineRendererWarning)
};

// Sends ever larger volleys of parallel rocks. Their layout depends only on the wave's seed, so that both sides of a
// duel get the same.
class FastAsteroidManager : public AsteroidShower {
    Coroutine Volley(int number) override;
    FastAsteroidEnemy* CreateAsteroid(MeteorSide side, int index, int count, Random& random) const;

    EnemyName asteroidName = "FastAsteroid";
    float accelSpeed = 0;                      // units/s²
    float time_warning = 0.3f;                 // s
    float delayTimeBetweenMoveMeteor = 0.2f;   // s
    float cooldownAttack = 1;                  // s after a volley
    PROPERTIES(AsteroidShower, asteroidName, accelSpeed, time_warning, delayTimeBetweenMoveMeteor, cooldownAttack)
};

void FastAsteroidEnemy::OnSpawn() {
    Body()->SetActive(false);
    lineRendererWarning->GetNode()->SetActive(false);
}

Coroutine FastAsteroidEnemy::Strike(float warningTime, AsteroidMovement::Flight flight) {
    const Vec2 start = GetNode()->WorldPosition();
    GetNode()->SetWorldRotation(Facing(flight.direction));
    co_await lineRendererWarning->Warn(start, start + flight.direction * warningLength, warningWidth, warningTime);
    Body()->SetActive(true);
    AsteroidMovement::Launch(*this, flight);
    while (!Camera::PlayArea().Contains(GetNode()->WorldPosition())) co_await NextFrame{};
    inScreen = true;
    InGameSound::Instance()->FastAsteroid();
}

Coroutine FastAsteroidManager::Volley(int number) {
    Random random(static_cast<uint64_t>(std::abs(Static::flags.seedRandomWaveMeteorNew)));
    float lean = 0;
    for (int draw = 0; draw < number; ++draw) lean = random.Float(-1, 1);
    // The source is as high as the frame is wide, so a volley leans 45 degrees at most.
    const Vec2 frame = LaunchFrame(), source{lean * frame.x, frame.x};

    // The top and the side share the rocks by how wide each looks from the source.
    const int count = GetNumberMeteor(number - 1);
    const float topWidth = frame.x * source.y, sideWidth = frame.y * std::abs(source.x);
    const int topCount =
        std::abs(source.x) <= straightRange ? count : static_cast<int>(count * topWidth / (topWidth + sideWidth));
    const MeteorSide side = source.x < 0 ? MeteorSide::LEFT : MeteorSide::RIGHT;
    std::vector<Ref<FastAsteroidEnemy>> rocks;
    for (int index = 0; index < count; ++index) {
        rocks.emplace_back(index < topCount ? CreateAsteroid(MeteorSide::TOP, index, topCount, random)
                                            : CreateAsteroid(side, index - topCount, count - topCount, random));
    }

    const float speed = GameController::Instance()->CurrentGameWave().mobDifficult.fastAsteroidSpeed *
                        GameData::Instance()->difficultScaling.fastAsteroidSpeed;
    const AsteroidMovement::Flight flight{
        .direction = -source.Normalized(), .speed = speed, .acceleration = accelSpeed, .margin = removeMargin};
    Static::Shuffle(rocks);
    for (const Ref<FastAsteroidEnemy>& rock : rocks) {
        if (rock) rock->ShowAoeWarning(time_warning, flight);
        co_await Seconds{delayTimeBetweenMoveMeteor};
    }
    co_await Seconds{cooldownAttack};
}

FastAsteroidEnemy* FastAsteroidManager::CreateAsteroid(MeteorSide side, int index, int count, Random& random) const {
    const float scale = 1 - random.Int(0, sizeCount) * 0.1f;
    Node* node =
        Pooling::Instance().SpawnObject(asteroidName, LaunchPoint(side, index, count, random), true, "Enemies/");
    node->SetLocalScale(scale);
    auto* rock = node->Get<FastAsteroidEnemy>();
    rock->enemyName = asteroidName;
    rock->enemyType = EnemyType::Meteor;
    rock->SetMiniProp(asteroidHealth);
    GameController::Instance()->AddEnemy(rock);
    return rock;
}

COMPONENT(FastAsteroidEnemy)
COMPONENT(FastAsteroidManager)
