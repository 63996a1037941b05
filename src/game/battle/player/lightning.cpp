#include "game/battle/player/lightning.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/bullet.h"
#include "game/data/static.h"
#include "platform/base/random.h"
#include "platform/collision/contacts.h"
#include "platform/graphics/beam.h"

constexpr float fullWidth = 0.5f, shortWidth = 0.65f * fullWidth;   // units; a short bolt is thinner
constexpr float shortLength = 2.5f;

static bool IsWithinHeight(Vec2 position) { return position.y > Static::MinY() && position.y < Static::MaxY(); }

Node* Lightning::NextTarget(Vec2 from, float range, LayerMask layers, const std::vector<Ref<Node>>& struck) {
    Hits nearby = Contacts::OverlapCircle(from, range, layers);
    Random::gameplay.Shuffle(nearby.all);
    for (const auto& hit : nearby) {
        if (IsWithinHeight(hit.node->WorldPosition()) &&
            std::find(struck.begin(), struck.end(), hit.node) == struck.end())
            return hit.node;
    }
    return nullptr;
}

void Lightning::ChainLightning(Endpoint source, Endpoint target, int times, bool animate) {
    this->source = source;
    this->target = target;
    hitEnemies.clear();
    StartCoroutine(Strike(times, animate));
}

Coroutine Lightning::Strike(int times, bool animate) {
    while (true) {
        hitEnemies.push_back(target.node);
        striking = true;
        lightning->width = Distance(source.position, target.position) < shortLength ? shortWidth : fullWidth;
        lightning->GetNode()->SetActive(true);
        hitEffect->SetActive(true);
        UpdateEndpoints();
        CallLater("Hit", strikeTime / 2);
        int rows = animate ? rowCount : 1;
        for (int row = 1; row <= rows; ++row) {
            int shape = animate ? row : Random::cosmetic.Int(1, rowCount + 1);
            lightning->SetPicture(drawing + std::to_string(shape));
            co_await Seconds(strikeTime / static_cast<float>(rows));
        }
        striking = false;
        lightning->GetNode()->SetActive(false);
        hitEffect->SetActive(false);
        co_await Seconds(nextStrikeDelay);

        Node* next = --times > 0 ? NextTarget(target.position, chainRange, enemyMask, hitEnemies) : nullptr;
        if (!next) break;
        source = target;
        target = next;
    }
    Pooling::Instance().ReturnObject(GetNode());
}

void Lightning::Hit() {
    Node* hit = target.node;
    if (!hit || !hit->IsActiveInHierarchy()) return;
    if (auto* enemy = hit->Get<BaseEnemy>()) enemy->TakeDamage(damage);
    if (auto* bullet = hit->Get<Bullet>()) bullet->HitEnemy(nullptr);
    if (auto* ship = hit->Get<ShipController>()) ship->ShipGetHit();
}

void Lightning::FixedUpdate() {
    if (striking) UpdateEndpoints();
}

void Lightning::UpdateEndpoints() {
    if (source.node && source.node->IsActiveInHierarchy()) source.position = source.node->WorldPosition();
    bool follows = target.node && target.node->IsActiveInHierarchy() && IsWithinHeight(target.node->WorldPosition());
    if (follows) target.position = target.node->WorldPosition();
    lightning->SetEnds(source.position, target.position);
    hitEffect->SetWorldPosition(target.position);
}

COMPONENT(Lightning)
