#include "harness/bot.h"

#include "game/battle/effects/warning_line.h"
#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/pickups/item.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/battle/projectiles/toxic_zone.h"
#include "game/bosses/framework/mini_boss.h"
#include "game/bosses/scaled/light_beam.h"
#include "platform/collision/contacts.h"

namespace {

constexpr float handSpeed = 8;          // units/s
constexpr float lookAhead = 1.5f;       // s
constexpr float lookAheadStep = 0.1f;   // s
constexpr float shipRadius = 0.25f;
constexpr float safetyMargin = 0.45f;    // units, preferred distance from threats
constexpr float preferredY = -3;         // units, preferred y
constexpr float warningRadius = 0.55f;   // units, half-width of the danger zone around a warning line
constexpr float beamRadius = 0.25f;      // units
constexpr float barRatio = 4;            // length to width, from which a box counts as a bar rather than a ball

// The multiple of `direction` that is nearest to `point`.
float Projection(Vec2 point, Vec2 direction) {
    return direction == Vec2{} ? 0 : Dot(point, direction) / direction.SquaredLength();
}

Vec2 ShipPosition() { return GameController::Instance()->ShipTransform()->WorldPosition(); }

// Scores a position: higher below an enemy and near falling pickups.
float Benefit(Vec2 target, bool aims) {
    const GameController& battle = *GameController::Instance();
    float nearestEnemy = 3;
    for (const BaseEnemy* enemy : battle.Enemies()) {
        if (enemy->inScreen)
            nearestEnemy = std::min(nearestEnemy, std::abs(enemy->GetNode()->WorldPosition().x - target.x));
    }
    float gain = aims ? -nearestEnemy : 0;
    for (const Item* item : battle.Items()) {
        Vec2 position = item->GetNode()->WorldPosition();
        if (position.y < 0) gain += std::max(1.5f - Distance(position, target), 0.0f);
    }
    return gain;
}

}   // namespace

void Bot::Play() {
    if (!isDown) {
        finger = fingerTarget = ShipPosition();
        world.Press(finger);
        isDown = true;
    }
    finger = MoveTowards(finger, fingerTarget, handSpeed * skill.scanInterval);
    world.DragTo(finger, skill.scanInterval);
    fingerTarget = finger + ChooseTarget(Scan()) - ShipPosition();
}

std::vector<Bot::Threat> Bot::Scan() {
    std::vector<Threat> threats;
    std::unordered_map<const Collider*, Vec2> positions;
    for (Collider* collider : Scene::FindAll<Collider>()) {
        const Collider* group = collider->GetNode()->GetInParents<ColliderGroup>();
        const std::string& layer = (group ? group : collider)->GetNode()->layer.Name();
        bool isMarked = collider->GetNode()->Get<ToxicZone>();   // its ring shows before its collider is enabled
        if (!layer.starts_with("Enemy") || !(collider->IsActiveAndEnabled() || isMarked) || group == collider) continue;
        const Shape shape = collider->WorldShape();
        const Vec2 position = shape.center;
        auto previous = lastPositions.find(collider);
        Vec2 velocity = previous == lastPositions.end() ? Vec2{} : (position - previous->second) / skill.scanInterval;
        positions[collider] = position;
        const auto [width, length] = std::minmax(shape.halfSize.x, shape.halfSize.y);
        const Vec2 axis = shape.halfSize.x > shape.halfSize.y ? shape.axis : shape.axis.Rotated(90);
        if (length > barRatio * width) threats.push_back({position, velocity, width + shape.radius, axis * length});
        else threats.push_back({position, velocity, std::max(shape.Bounds().Size().x, shape.Bounds().Size().y) / 2});
    }
    for (const WarningLine* line : Scene::FindAll<WarningLine>()) {
        for (float t = 0.3f; line->width > 0 && t <= 1; t += 0.1f) {
            threats.push_back({Lerp(line->points.front(), line->points.back(), t), {}, warningRadius});
        }
    }
    for (const LaserBeam* laser : Scene::FindAll<LaserBeam>()) {
        const Node* node = laser->GetNode();
        if (!laser->shooting || !node->GetInParents<BaseEnemy>()) continue;
        const Vec2 reach = node->Up() * (laser->Length() / 2);
        // A miniboss's laser sweeps, so everything within its reach is dangerous.
        if (node->GetInParents<MiniBoss>()) threats.push_back({node->WorldPosition(), {}, laser->Length()});
        else threats.push_back({node->WorldPosition() + reach, {}, beamRadius, reach});
    }
    for (const LightBeam* strike : Scene::FindAll<LightBeam>()) {
        if (!strike->IsRunning()) continue;
        const std::vector<Vec2>& ends = strike->GetNode()->GetInChildren<Beam>()->points;
        threats.push_back({(ends[0] + ends[1]) / 2, {}, beamRadius, (ends[1] - ends[0]) / 2});
    }
    lastPositions = std::move(positions);
    return threats;
}

Vec2 Bot::ChooseTarget(const std::vector<Threat>& threats) const {
    Vec2 best = ShipPosition();
    float bestCost = Danger(best, threats) - Benefit(best, skill.aims);
    for (float x = -2.4f; x <= 2.4f; x += 0.4f) {
        for (float y : {-4.3f, -3.6f, -2.9f, -2.2f}) {
            Vec2 target{x, y};
            float effort = 0.15f * Distance(target, ShipPosition()) + 0.3f * std::abs(y - preferredY);
            float cost = Danger(target, threats) - Benefit(target, skill.aims) + effort;
            if (cost < bestCost) bestCost = cost, best = target;
        }
    }
    return best;
}

float Bot::Danger(Vec2 target, const std::vector<Threat>& threats) {
    float danger = 0;
    for (const Threat& threat : threats) {
        for (float time = lookAheadStep; time <= lookAhead; time += lookAheadStep) {
            Vec2 ship = MoveTowards(ShipPosition(), target, handSpeed * time), travel = threat.velocity * time;
            // The threat may slow down, so test the whole second half of its predicted path.
            Vec2 offset = ship - threat.position;
            offset -= travel * std::clamp(Projection(offset, travel), 0.5f, 1.0f);
            offset -= threat.reach * std::clamp(Projection(offset, threat.reach), -1.0f, 1.0f);
            float gap = offset.Length() - threat.radius - shipRadius;
            float harm = gap < 0 ? 10 : gap < safetyMargin ? 3 * (1 - gap / safetyMargin) : 0;
            danger += harm * (lookAhead + 0.2f - time);
        }
    }
    return danger;
}

std::string Bot::DescribeNearestThreat() {
    Hits hits = Contacts::OverlapCircle(ShipPosition(), 0.8f, {"Enemy", "EnemyBullet", "EnemyCollisionBullet"});
    return hits.all.empty() ? "" : "near " + hits.all.front().node->name;
}
