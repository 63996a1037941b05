/*
 * Plays the ship by dragging a simulated finger, one scan at a time. Each round first moves the
 * finger toward the target that the round before chose, then turns colliders, warning lines and
 * beams into circles and capsules, and picks the cheapest spot of a fixed grid by danger, benefit
 * and effort. Acting on the previous plan makes the reaction late. The sightings kept between
 * scans give colliders their velocity, which relies on scans being one scan interval apart.
 */
#include "harness/bot.h"

#include "game/battle/effects/warning_line.h"
#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/pickups/item.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/battle/projectiles/toxic_zone.h"
#include "game/bosses/framework/mini_boss.h"
#include "game/bosses/scaled/light_beam.h"

namespace {

constexpr float handSpeed = 8;          // units/s
constexpr float lookAhead = 1.5f;       // s
constexpr float lookAheadStep = 0.1f;   // s
constexpr float flightStep = 0.04f;     // s, while the ship moves, so that it doesn't plan a jump through a shot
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
    // The cap of 3 also applies when no enemy is on screen: all spots then lose the same 3, so
    // aiming doesn't affect the choice.
    float nearestEnemy = 3;
    for (const BaseEnemy* enemy : battle.Enemies()) {
        if (enemy->inScreen)
            nearestEnemy = std::min(nearestEnemy, std::abs(enemy->GetNode()->WorldPosition().x - target.x));
    }
    float gain = aims ? -nearestEnemy : 0;
    for (const Item* item : battle.Items()) {
        Vec2 position = item->GetNode()->WorldPosition();
        // A pickup in the lower half that is 0.5 units from the spot adds 1, and one beyond 1.5
        // units adds nothing.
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
    // A player who looks less often has the same quick hand.
    const float moveTime = std::clamp(Distance(finger, fingerTarget) / handSpeed, scanInterval, skill.scanInterval);
    // A slow player with 0.3 s between scans and 1.2 units to go moves for 0.15 s and then holds
    // still for 0.15 s. A modest one has both limits at 0.12 s, so it covers at most 0.96 units a
    // scan.
    finger = MoveTowards(finger, fingerTarget, handSpeed * moveTime);
    world.DragTo(finger, moveTime);
    world.Run(skill.scanInterval - moveTime);
    const std::vector<Threat> threats = Scan();
    // The ship may lag behind the finger or sit beside it, so the finger aims for the target plus
    // that offset.
    fingerTarget = finger + ChooseTarget(threats) - ShipPosition();
    if (threats.empty() || GameController::Instance()->playerShip->isDead) return;
    auto gap = [this](const Threat& threat) { return threat.Gap(ShipPosition(), skill.scanInterval); };
    nearestThreat = std::ranges::min(threats, {}, gap).source->name;
}

std::vector<Bot::Threat> Bot::Scan() {
    std::vector<Threat> threats;
    std::unordered_map<const Collider*, Sighting> sightings;
    for (Collider* collider : Scene::FindAll<Collider>()) {
        const Collider* group = collider->GetNode()->GetInParents<ColliderGroup>();
        const std::string& layer = (group ? group : collider)->GetNode()->layer.Name();
        bool isMarked = collider->GetNode()->Get<ToxicZone>();   // its ring shows before its collider is enabled
        if (!layer.starts_with("Enemy") || !(collider->IsActiveAndEnabled() || isMarked) || group == collider) continue;
        const Shape shape = collider->WorldShape();
        const Vec2 position = shape.center;
        // A `Ref` that has become null means the collider was reused, and its distance from the
        // old position is no velocity. Such colliders and new ones count as still until the next
        // scan.
        auto previous = lastSightings.find(collider);
        const bool isKnown = previous != lastSightings.end() && previous->second.collider;
        Vec2 velocity = isKnown ? (position - previous->second.position) / skill.scanInterval : Vec2{};
        sightings[collider] = {collider, position};
        const auto [width, length] = std::minmax(shape.halfSize.x, shape.halfSize.y);
        // `axis` must point along the longer side. A box with half sizes 0.1 and 0.5 has 0.5 > 4 *
        // 0.1, so it becomes a capsule of radius 0.1, plus the shape's own, that reaches 0.5 both
        // ways. As a ball it would block the free space beside it.
        const Vec2 axis = shape.halfSize.x > shape.halfSize.y ? shape.axis : shape.axis.Rotated(90);
        if (length > barRatio * width)
            threats.push_back({collider->GetNode(), position, velocity, width + shape.radius, axis * length});
        else
            threats.push_back({collider->GetNode(), position, velocity,
                               std::max(shape.Bounds().Size().x, shape.Bounds().Size().y) / 2});
    }
    for (const WarningLine* line : Scene::FindAll<WarningLine>()) {
        if (line->points.empty()) continue;
        auto toWorld = [line](Vec2 point) { return line->inWorld ? point : line->GetNode()->ToWorld(point); };
        const Vec2 from = toWorld(line->points.front()), to = toWorld(line->points.back());
        // Steps of 0.1 place 11 circles from end to end. The limit of 1.05 keeps the last one
        // despite rounding.
        for (float t = 0; line->width > 0 && t < 1.05f; t += 0.1f)
            threats.push_back({line->GetNode(), Lerp(from, to, t), {}, warningRadius});
        // A wedge marks what a beam or a blade will sweep.
        for (float t = -0.5f; line->endWidth > 0 && t <= 0.5f; t += 0.25f) {
            // Five capsules fan out from `from`. Each is centred halfway and reaches half the way,
            // so it ends at `to` shifted sideways by up to half of `endWidth`.
            const Vec2 reach = (to - from + (to - from).Normalized().Rotated(90) * line->endWidth * t) / 2;
            threats.push_back({line->GetNode(), from + reach, {}, beamRadius, reach});
        }
    }
    for (const LaserBeam* laser : Scene::FindAll<LaserBeam>()) {
        const Node* node = laser->GetNode();
        if (!laser->shooting || !node->GetInParents<BaseEnemy>()) continue;
        const Vec2 reach = node->Up() * (laser->Length() / 2);
        // A miniboss's laser sweeps, so everything within its reach is dangerous.
        if (node->GetInParents<MiniBoss>()) threats.push_back({node, node->WorldPosition(), {}, laser->Length()});
        else threats.push_back({node, node->WorldPosition() + reach, {}, beamRadius, reach});
    }
    for (const LightBeam* strike : Scene::FindAll<LightBeam>()) {
        if (!strike->IsRunning()) continue;
        const std::vector<Vec2>& ends = strike->GetNode()->GetInChildren<Beam>()->points;
        threats.push_back({strike->GetNode(), (ends[0] + ends[1]) / 2, {}, beamRadius, (ends[1] - ends[0]) / 2});
    }
    lastSightings = std::move(sightings);
    return threats;
}

Vec2 Bot::ChooseTarget(const std::vector<Threat>& threats) const {
    Vec2 best = ShipPosition();
    // Staying put costs no effort, not even for height, and a tie keeps the ship where it is.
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
    const float arrival = Distance(ShipPosition(), target) / handSpeed;
    float danger = 0;
    for (const Threat& threat : threats) {
        for (float time = flightStep; time <= lookAhead; time += time < arrival ? flightStep : lookAheadStep) {
            float gap = threat.Gap(MoveTowards(ShipPosition(), target, handSpeed * time), time);
            // An overlap costs 10, a near miss up to 3: a gap of 0.15 gives 3 * (1 - 0.15 / 0.45)
            // = 2. Early harm then weighs more, from 1.66 at 0.04 s to about 0.2 at the end.
            float harm = gap < 0 ? 10 : gap < safetyMargin ? 3 * (1 - gap / safetyMargin) : 0;
            danger += harm * (lookAhead + 0.2f - time);
        }
    }
    return danger;
}

float Bot::Threat::Gap(Vec2 ship, float time) const {
    // The threat may slow down, so test the whole second half of its predicted path.
    Vec2 offset = ship - position, travel = velocity * time;
    // A still threat has zero travel and a circle zero reach, so these steps leave the offset
    // alone. A negative result means overlap.
    offset -= travel * std::clamp(Projection(offset, travel), 0.5f, 1.0f);
    offset -= reach * std::clamp(Projection(offset, reach), -1.0f, 1.0f);
    return offset.Length() - radius - shipRadius;
}
