#include "game/battle/enemies/hazards/asteroid_shower.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "platform/base/log.h"

namespace {

constexpr int fullVolleys = 2;   // the sizes of later ones follow the series
constexpr int fullVolleySize = 20;
constexpr float removeMargin = 1;   // units beyond the screen

}   // namespace

// Lines the top and side edges with the wave's minions, and sends them drifting at the ship one by one.
class CrashingAsteroidManager : public AsteroidShower {
    Coroutine Volley(int number) override;
    static BaseEnemy* CreateAsteroid(const std::string& name, Vec2 position);
    static void SendAtShip(BaseEnemy& meteor);
    PROPERTIES(AsteroidShower)
};

Coroutine CrashingAsteroidManager::Volley(int number) {
    std::vector<std::string> names;
    for (const auto& [_, minions] : GameController::Instance()->CurrentGameWave().meAndTheBoys)
        names.insert(names.end(), minions.begin(), minions.end());
    if (names.empty()) {
        if (number == 1) LogError("the wave of a crashing shower names no minions");
        co_return;
    }

    Random& random = Random::gameplay;
    const int size = number <= fullVolleys ? fullVolleySize : GetNumberMeteor(number - fullVolleys);
    const int topCount = static_cast<int>(size * Static::MaxX() / (2 * Static::MaxY()));
    std::vector<Ref<BaseEnemy>> meteors;
    for (MeteorSide side : {MeteorSide::TOP, MeteorSide::LEFT, MeteorSide::RIGHT}) {
        const int count = side == MeteorSide::TOP ? topCount : (size - topCount) / 2;
        for (int index = 0; index < count; ++index) {
            const std::string& name = random.Pick(names);
            meteors.emplace_back(CreateAsteroid(name, LaunchPoint(side, index, count, random)));
        }
    }
    Static::Shuffle(meteors);
    for (const Ref<BaseEnemy>& meteor : meteors) {
        if (meteor) SendAtShip(*meteor);
        co_await Seconds{random.Float(0.4f, 0.6f)};
    }
}

BaseEnemy* CrashingAsteroidManager::CreateAsteroid(const std::string& name, Vec2 position) {
    const GameData& data = *GameData::Instance();
    const Enemy* record = data.enemies.Find(name);
    Node* node = record ? Pooling::Instance().SpawnObject(name, position, true, "Enemies/") : nullptr;
    if (!node) return nullptr;
    const GameWave& wave = GameController::Instance()->CurrentGameWave();
    auto* meteor = node->Get<BaseEnemy>();
    meteor->enemyName = name;
    meteor->enemyType = record->enemyType;
    meteor->SetMiniProp(record->baseHP * wave.waveDifficult.mobHP);
    meteor->ReassignMobBevior(wave.mobDifficult, data.difficultScaling, 1);
    GameController::Instance()->AddEnemy(meteor);
    return meteor;
}

// Aims beside the ship, along one axis. Rocks with guns are slower.
void CrashingAsteroidManager::SendAtShip(BaseEnemy& meteor) {
    Random& random = Random::gameplay;
    const float miss = random.Float(-0.5f, 0.5f);
    const Vec2 offset = random.Chance(0.5f) ? Vec2{miss * Static::MaxX(), 0} : Vec2{0, miss * Static::MaxY()};
    const Vec2 aim = GameController::ShipPosition() + offset;
    const float speed =
        meteor.enemyName.starts_with("MeteorTurret") ? random.Float(1.8f, 2.2f) : random.Float(2.4f, 3.4f);
    AsteroidMovement::Launch(
        meteor,
        {.direction = (aim - meteor.GetNode()->WorldPosition()).Normalized(), .speed = speed, .margin = removeMargin});
}

COMPONENT(CrashingAsteroidManager)
