/*
 * Steers the ship like a person with a limited reaction time. Each round drags the hand toward the
 * plan of the round before, then looks at colliders and warning lines and plans anew, so a
 * decision takes effect one look later. `seen` carries positions from look to look, which turns
 * them into speeds.
 */
#include "harness/modest_player.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/pickups/item.h"
#include "game/bosses/framework/warning_line.h"
#include "platform/collision/contacts.h"

namespace {

constexpr float handSpeed = 8;          // units/s
constexpr float foresight = 1.5f;       // s
constexpr float foresightStep = 0.1f;   // s
constexpr float shipRadius = 0.25f;
constexpr float caution = 0.45f;   // units that it likes to keep between
constexpr float home = -3;         // units, the height at which it likes to be
constexpr float warned = 0.55f;    // units to each side of a warning line that will be struck

Vec2 Ship() { return GameController::Instance()->ShipTransform()->Position(); }

// Being where its shots hit, and where pickups come down.
float Gain(Vec2 target) {
    const GameController& battle = *GameController::Instance();
    // Without an enemy on screen each spot loses the same 3, so this term doesn't affect the
    // choice.
    float farthest = 3;
    for (const BaseEnemy* enemy : battle.enemies) {
        if (enemy->inScreen) farthest = std::min(farthest, std::abs(enemy->GetNode()->Position().x - target.x));
    }
    float gain = -farthest;
    for (const Item* item : battle.items) {
        Vec2 place = item->GetNode()->Position();
        if (place.y < 0) gain += std::max(1.5f - Distance(place, target), 0.0f);
    }
    return gain;
}

}   // namespace

void ModestPlayer::Play() {
    if (!isDown) {
        hand = plan = Ship();
        world.Press(hand);
        isDown = true;
    }
    hand = Towards(hand, plan, handSpeed * look);
    world.MoveTo(hand, look);
    // Keeps the offset between hand and ship, so that the ship and not the hand ends up on the
    // chosen spot.
    plan = hand + Choose(Look()) - Ship();
}

std::vector<ModestPlayer::Threat> ModestPlayer::Look() {
    std::vector<Threat> threats;
    std::unordered_map<const Collider*, Vec2> now;
    for (Collider* collider : Stage::FindAll<Collider>()) {
        const Collider* group = collider->GetNode()->GetAbove<ColliderGroup>();
        const std::string& layer = (group ? group : collider)->GetNode()->layer.Name();
        bool isHostile = layer == "Enemy" || layer == "EnemyBullet" || layer == "EnemyCollisionBullet";
        // A group itself is skipped, while the colliders below it are taken one by one under the
        // group's layer.
        if (!isHostile || !collider->IsLive() || group == collider) continue;
        Box bounds = collider->InWorld().Bounds();
        Vec2 place = bounds.Middle();
        auto before = seen.find(collider);
        // A collider that wasn't seen in the last look counts as still for one round.
        Vec2 speed = before == seen.end() ? Vec2{} : (place - before->second) / look;
        now[collider] = place;
        threats.push_back({place, speed, std::max(bounds.Size().x, bounds.Size().y) / 2});
    }
    for (const WarningLine* line : Stage::FindAll<WarningLine>()) {
        // The circles start 30% along the line, so the stretch near its first point counts as
        // free.
        for (float share = 0.3f; line->width > 0 && share <= 1; share += 0.1f) {
            threats.push_back({Mix(line->points.front(), line->points.back(), share), {}, warned});
        }
    }
    seen = std::move(now);
    return threats;
}

Vec2 ModestPlayer::Choose(const std::vector<Threat>& threats) {
    Vec2 best = Ship();
    float least = Danger(best, threats) - Gain(best);
    for (float x = -2.4f; x <= 2.4f; x += 0.4f) {
        for (float y : {-4.3f, -3.6f, -2.9f, -2.2f}) {
            Vec2 target{x, y};
            float effort = 0.15f * Distance(target, Ship()) + 0.3f * std::abs(y - home);
            float cost = Danger(target, threats) - Gain(target) + effort;
            // Strictly less, so that a tie keeps the ship where it is, which costs no effort.
            if (cost < least) least = cost, best = target;
        }
    }
    return best;
}

float ModestPlayer::Danger(Vec2 target, const std::vector<Threat>& threats) {
    float danger = 0;
    for (const Threat& threat : threats) {
        for (float time = foresightStep; time <= foresight; time += foresightStep) {
            Vec2 ship = Towards(Ship(), target, handSpeed * time), way = threat.speed * time;
            // Anywhere in the second half of its way, since it may brake.
            float share = way == Vec2{} ? 1 : Dot(ship - threat.place, way) / way.SquaredLength();
            // The threat counts at its point closest to the ship, but no earlier than halfway: for
            // a ship abreast of 30% of the way, the point at 50% is used.
            float gap = Distance(ship, threat.place + way * std::clamp(share, 0.5f, 1.0f)) - threat.radius - shipRadius;
            // A touch costs 10, and a gap of 0.15 costs 3 * (1 - 0.15 / 0.45) = 2. The sooner it
            // comes, the more it weighs: 1.6 at 0.1 s, about 0.2 at the end.
            float harm = gap < 0 ? 10 : gap < caution ? 3 * (1 - gap / caution) : 0;
            danger += harm * (foresight + 0.2f - time);
        }
    }
    return danger;
}

std::string ModestPlayer::Nearest() {
    // The result is empty when nothing hostile is within 0.8 units of the ship.
    Hits hits = Contacts::InCircle(Ship(), 0.8f, {"Enemy", "EnemyBullet", "EnemyCollisionBullet"});
    return hits.all.empty() ? "" : "beside " + hits.all.front().node->name;
}
