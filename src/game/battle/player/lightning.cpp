#include "game/battle/player/lightning.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/bullet.h"
#include "game/data/static.h"
#include "platform/base/random.h"
#include "platform/collision/contacts.h"
#include "platform/graphics/beam.h"

constexpr float fullWidth = 0.5f, shortWidth = 0.32f;   // units; a short bolt is thinner
constexpr float shortLength = 2.5f;

static bool IsWithinHeight(Vec2 position) { return position.y > Static::MinY() && position.y < Static::MaxY(); }

Node* Lightning::NextTarget(Vec2 from, float range, Layers layers, const std::vector<Ref<Node>>& struck) {
    Hits nearby = Contacts::InCircle(from, range, layers);
    Random::rules.Shuffle(nearby.all);
    for (const auto& hit : nearby) {
        if (IsWithinHeight(hit.node->Position()) && std::find(struck.begin(), struck.end(), hit.node) == struck.end())
            return hit.node;
    }
    return nullptr;
}

void Lightning::ChainLightning(End source, End target, int times, bool animate) {
    this->source = source;
    this->target = target;
    hitEnemies.clear();
    Start(Strike(times, animate));
}

Routine Lightning::Strike(int times, bool animate) {
    while (true) {
        hitEnemies.push_back(target.node);
        striking = true;
        lightning->width = Distance(source.place, target.place) < shortLength ? shortWidth : fullWidth;
        lightning->GetNode()->SetActive(true);
        hitEffect->SetActive(true);
        Follow();
        CallLater("Hit", strikeTime / 2);
        int rows = animate ? rowCount : 1;
        for (int row = 1; row <= rows; ++row) {
            int shape = animate ? row : Random::looks.Whole(1, rowCount + 1);
            lightning->SetPicture(drawing + std::to_string(shape));
            co_await Seconds(strikeTime / static_cast<float>(rows));
        }
        striking = false;
        lightning->GetNode()->SetActive(false);
        hitEffect->SetActive(false);
        co_await Seconds(nextStrikeDelay);

        Node* next = --times > 0 ? NextTarget(target.place, chainRange, enemyMask, hitEnemies) : nullptr;
        if (!next) break;
        source = target;
        target = next;
    }
    Pooling::Instance().ReturnObject(GetNode());
}

void Lightning::Hit() {
    Node* hit = target.node;
    if (!hit || !hit->IsLive()) return;
    if (auto* enemy = hit->Get<BaseEnemy>()) enemy->TakeDamage(damage);
    if (auto* bullet = hit->Get<Bullet>()) bullet->HitEnemy(nullptr);
    if (auto* ship = hit->Get<ShipController>()) ship->ShipGetHit();
}

void Lightning::PhysicsStep() {
    if (striking) Follow();
}

void Lightning::Follow() {
    if (source.node && source.node->IsLive()) source.place = source.node->Position();
    bool follows = target.node && target.node->IsLive() && IsWithinHeight(target.node->Position());
    if (follows) target.place = target.node->Position();
    lightning->SetEnds(source.place, target.place);
    hitEffect->SetPosition(target.place);
}

COMPONENT(Lightning)
