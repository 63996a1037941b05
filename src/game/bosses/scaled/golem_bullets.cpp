/*
 * Moves and shapes the golem's three kinds of projectile. The spike gets its orders from its
 * spawner and then runs on tweens: a delayed thrust, and later a retreat that ends with the node
 * switched off. The meteor and the shock wave set themselves up each time they are enabled, so a
 * node that is used again doesn't depend on what its last use left behind.
 */
#include "game/bosses/scaled/golem_bullets.h"

#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/area_damage.h"
#include "game/bosses/framework/boss_bullet.h"
#include "game/data/static.h"
#include "platform/base/random.h"
#include "platform/collision/contacts.h"
#include "platform/graphics/sprite.h"

namespace {

constexpr float rootHeight = 0.5f;     // units above the bottom edge, where a spike's pivot stops
constexpr float minRise = 1;           // units; a spike points upwards even at a ship on the bottom edge
constexpr float warningWidth = 0.8f;   // units
constexpr float retractTime = 0.5f;    // s

constexpr float waveStart = 0.3f, waveFull = 1.55f, waveEnd = 1.8f;   // scales
constexpr float growthTime = 0.5f, flashTime = 0.02f;                 // s

}   // namespace

void GolemRockSpike::SpawnSpike(Side side, float moveDuration, bool targetOnPlayerShip) {
    Random& random = Random::gameplay;
    const float edge = side == Side::Left ? Static::MinX() : Static::MaxX();
    // Scaling the side's own edge by a random factor keeps the spike on that side of x = 0.
    const Vec2 spikePosition{edge * random.Float(), Static::MinY() + rootHeight};
    Vec2 target = targetOnPlayerShip ? GameController::ShipPosition() : Vec2{edge * random.Float(), 0};
    // Keeps direction.y above zero, which the division for the entry point needs. With the bottom
    // edge at -5 the pivot stops at -4.5, and a ship at -4.8 is aimed at as if it were at -3.5.
    target.y = std::max(target.y, spikePosition.y + minRise);
    Head((target - spikePosition).Normalized());
    // For a spike that points straight up, the pivot starts 4.9 - 0.5 = 4.4 units below the edge,
    // and the tip, 3.2 units ahead of it, 1.2 below.
    startPoint = spikePosition - direction * spikeLength;
    GetNode()->SetWorldPosition(startPoint);

    // Steps back along the path to where it crosses the bottom edge. For a direction of (0.6, 0.8)
    // that is 0.5 / 0.8 = 0.625 units: 0.375 sideways and 0.5 down.
    const Vec2 entry = spikePosition - direction * (rootHeight / direction.y);
    warning->Warn(entry, spikePosition + direction * reach, warningWidth, warningTime + moveDuration);
    rubble->GetNode()->SetWorldPosition(entry);
    rubble->Play();
    TweenWorldPosition(GetNode(), spikePosition, moveDuration, {.ease = Ease::Linear, .delay = warningTime});
}

void GolemRockSpike::SpikeOff() {
    // A thrust that is still waiting out its delay would otherwise push the spike up again during
    // or after the retreat.
    Tweens::StopAll(*GetNode());
    warning->GetNode()->SetActive(false);
    TweenWorldPosition(GetNode(), startPoint, retractTime, {.onComplete = [this] { GetNode()->SetActive(false); }});
}

void GolemRockSpike::OnContactBegin(const Contact& contact) {
    if (!HitShip(*contact.other)) DestroyShot(*contact.other);
}

// A tumbling rock of random size.
class GolemMeteor : public BossBullet {
public:
    void OnEnable() override {
        Random& random = Random::gameplay;
        // The default range of 10 to 11 can only give 10, a scale of 1; a range of 8 to 13 would
        // give 0.8 to 1.2.
        const float scale = static_cast<float>(random.Int(randomRange[0], randomRange[1])) / 10;
        GetNode()->SetLocalScale({scale, scale});
        if (rotateRange.size() > 1) rotateSpeed = static_cast<float>(random.Int(rotateRange[0], rotateRange[1]));
    }
    void Update() override {
        if (stone) stone->SetLocalRotation(stone->LocalRotation() + rotateSpeed * Time::Delta());
    }

    void Validate(Reader& reader) const override {
        // OnEnable reads both entries without checking the size itself.
        if (randomRange.size() != 2) reader.Error("randomRange needs two numbers");
    }

private:
    std::vector<int> randomRange{10, 11};   // scale in tenths; the end is excluded
    std::vector<int> rotateRange;           // degrees/s
    float rotateSpeed = 0;                  // degrees/s, without a range
    Optional<Node*> stone;
    PROPERTIES(BossBullet, randomRange, rotateRange, rotateSpeed, stone)
};

// A ring of the Golem's roar.
class GolemShockWave : public BossBullet {
public:
    void OnCreate() override {
        BossBullet::OnCreate();
        // Grow leaves the node at another scale, so OnEnable starts from this value and sizes
        // don't build up from use to use.
        prefabScale = GetNode()->LocalScale().x;
    }
    void OnEnable() override {
        SetScale(prefabScale + (isRandomScale ? static_cast<float>(Random::gameplay.Int(-2, 2)) / 10 : 0));
        // Grow switches the collider off, so a ring that is used again needs it back.
        GetNode()->Get<Collider>()->SetEnabled(true);
    }
    void OnBecameVisible() override {
        if (isScaleMoved) StartCoroutine(Grow());
    }

private:
    // It can hit only while it grows; then it flashes out.
    Coroutine Grow() {
        SetScale(waveStart);
        co_await TweenLocalScale(GetNode(), waveFull, growthTime, {.ease = Ease::Linear});
        GetNode()->Get<Collider>()->SetEnabled(false);
        // Not awaited, so the ring fades while its last bit of growth runs; both take 0.02 s.
        TweenAlpha(GetNode()->Get<Sprite>(), 0, flashTime);
        co_await TweenLocalScale(GetNode(), waveEnd, flashTime);
        GetNode()->SetActive(false);   // the pool reclaims it
    }
    void SetScale(float scale) { GetNode()->SetLocalScale({scale, scale}); }

    bool isScaleMoved = false;   // grows once it is in view
    bool isRandomScale = false;
    float prefabScale = 1;
    PROPERTIES(BossBullet, isScaleMoved, isRandomScale)
};

COMPONENT(GolemRockSpike)
COMPONENT(GolemMeteor)
COMPONENT(GolemShockWave)
