/*
 * Sets up a bare battle in which tests can spawn an enemy, wear it down and count its shots. The
 * constructor builds the field and runs one frame. Spawn only starts the enemy's entrance, so the
 * world has to run on before it acts, either directly or through Fight.
 */
#include "harness/arena.h"

#include <gtest/gtest.h>

#include "game/battle/projectiles/bullet.h"
#include "game/bosses/framework/hit_box.h"

namespace {

constexpr const char* arena = R"({
    "InGameSound": {}, "EmptyBattle": {"shipTransform": "Ship"},
    "children": [
        {"name": "Far", "Sprite": {"picture": "Backgrounds/Map1/nebula", "layer": "Background", "tiled": true, "size": [5.625, 13.2]}},
        {"name": "Ship", "at": [0.3, -3.2], "tag": "Ship", "layer": "Ship", "drawing": "Ships/Valiant/1"}]})";

// Stands in for enemies that the game data doesn't list. Spawn passes it on by reference, so it
// has static storage.
const Enemy unlistedEnemy{.baseHP = 1000, .enemyName = {}, .behaviors = {}, .evolveTo = {}};

}   // namespace

Arena::Arena() {
    Instantiate("UI/Battle/Display");
    Node* node = Prefab::Read(Json::Parse(arena), "Arena")->Instantiate();
    battle = node->Get<EmptyBattle>();
    battle->currentLevelNumber = 8;
    ship = node->Child("Ship");
    world.Run(Time::frame);
}

BaseEnemy* Arena::Spawn(const std::string& name, Vec2 position) {
    const Enemy* record = GameData::Instance()->enemies.Find(name);
    if (!record) record = &unlistedEnemy;
    Node* node = Pooling::Instance().SpawnEnemy(name, false);
    auto* enemy = node->Get<BaseEnemy>();
    enemy->enemyName = name;
    enemy->Init(*record, {});
    enemy->SetProp(*record, {}, {}, GameData::Instance()->difficultScaling);
    // Set after SetProp, which therefore can't overwrite it.
    enemy->goldCarry = 100;
    battle->AddEnemy(enemy);
    // Enters at height 8 above its place and descends at speed 3: a target height of 2 takes 2
    // seconds. Its own behavior starts only on arrival.
    node->SetWorldPosition({position.x, 8});
    node->SetActive(true);
    enemy->StartBossFight();
    TweenWorldPosition(node, position, TweenDuration::FromSpeed(3),
                       {.onComplete = [enemy] { enemy->StartSelfBehavior(); }});
    return enemy;
}

// Returns the seconds fought, 0 for a boss already beaten and about maxSeconds if it holds out.
float Arena::Fight(BaseEnemy& boss, float damagePerSecond, float maxSeconds) {
    float seconds = 0;
    for (; seconds < maxSeconds && !boss.IsBeaten(); seconds += 0.1f) {
        world.Run(0.1f);
        for (HitBox* box : boss.GetNode()->GetAllInChildren<HitBox>()) {
            // Only the first open box is hit in each step. At 50 damage per second that is 5 per
            // step, however many boxes are open.
            if (box->CanBeHurt()) {
                box->TakeDamage(damagePerSecond / 10);
                break;
            }
        }
    }
    return seconds;
}

// Each removal has to shorten its list, or these loops wouldn't end.
void Arena::Clear() {
    while (!battle->EnemyBullets().empty()) battle->RemoveEnemyBullet(battle->EnemyBullets().back());
    while (!battle->Items().empty()) battle->RemoveDropItem(battle->Items().back());
}

// Matches by prefix, so a "(Clone)" suffix doesn't matter and an empty name counts every enemy
// shot.
long Arena::CountShots(std::string_view name) const {
    return std::ranges::count_if(battle->EnemyBullets(),
                                 [name](const Bullet* shot) { return shot->GetNode()->name.starts_with(name); });
}
