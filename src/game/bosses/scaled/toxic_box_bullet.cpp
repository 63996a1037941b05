#include "game/bosses/scaled/toxic_box_bullet.h"

#include "game/battle/pooling.h"
#include "game/battle/projectiles/toxic_zone.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"

namespace {

constexpr float burnTime = 2;    // s
constexpr float margin = 0.5f;   // units beyond the bottom and the sides

ToxicZone* SpawnZone() { return Pooling::Instance().SpawnObject("ToxicZone", "Bullets/")->Get<ToxicZone>(); }

}   // namespace

void ToxicBoxBullet::Shoot(std::vector<Vec2> curve, float floatingSpeed) {
    StartCoroutine(LobIntoZone(GetNode(), std::move(curve), SpawnZone(), floatingSpeed, burnTime,
                               [] { InGameSound::Instance()->BossPoison(); }));
}

void ToxicBoxBullet::ShootAndSpawnToxic(Vec2 direction, float speed, float spawnToxicFreq) {
    StartCoroutine(MoveAndLeaveToxic(direction * speed, spawnToxicFreq));
}

Coroutine ToxicBoxBullet::MoveAndLeaveToxic(Vec2 velocity, float spawnToxicFreq) {
    Vec2 position = GetNode()->WorldPosition();
    float sinceZone = 0;   // s
    do {
        position += velocity * Time::Delta();
        GetNode()->SetWorldPosition(position);
        sinceZone += Time::Delta();
        if (sinceZone >= spawnToxicFreq) {
            SpawnZone()->SpawnAndExplode(position, burnTime);
            InGameSound::Instance()->BossPoison();
            sinceZone = 0;
        }
        co_await NextFrame{};
    } while (position.y > Static::MinY() - margin && std::abs(position.x) < Static::MaxX() + margin);
    Pooling::Instance().ReturnObject(GetNode());
}

COMPONENT(ToxicBoxBullet)
