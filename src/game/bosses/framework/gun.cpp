#include "game/bosses/framework/gun.h"

#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/bosses/framework/boss_bullet.h"
#include "platform/base/random.h"

namespace {

enum class Leaves { OneByOne, Together, InArms };
enum class Spreads { Straight, Fan, Anywhere, Round };

struct Preset {
    GunPattern pattern;
    bool isAimed;
    Leaves leaves;
    Spreads spreads;
};
constexpr Preset presets[] = {
    {GunPattern::AimedLine, true, Leaves::OneByOne, Spreads::Straight},
    {GunPattern::AimedFan, true, Leaves::Together, Spreads::Fan},
    {GunPattern::AimedSpreadFan, true, Leaves::Together, Spreads::Fan},
    {GunPattern::AimedScatter, true, Leaves::OneByOne, Spreads::Anywhere},
    {GunPattern::Scatter, false, Leaves::OneByOne, Spreads::Anywhere},
    {GunPattern::Ring, false, Leaves::Together, Spreads::Round},
    {GunPattern::MultiSpiral, false, Leaves::InArms, Spreads::Round},
};
const Preset& PresetOf(GunPattern pattern) { return presets[static_cast<size_t>(pattern)]; }

}   // namespace

void Gun::Fire() {
    if (isShooting || !IsLive()) return;
    isShooting = true;
    Start(Shoot());
}

void Gun::Stop() {
    StopRoutines();
    FinishShot();
}

Routine Gun::Shoot() {
    const Leaves leaves = PresetOf(pattern).leaves;
    const int ways = leaves == Leaves::Together ? bulletCount : leaves == Leaves::InArms ? arms : 1;
    const int steps = leaves == Leaves::Together ? 1 : bulletCount;
    float due = 0, now = 0;   // s since the start; several bullets can be due within one frame
    for (int line = 0; line < lineCount; ++line) {
        const float aim = Aim();
        for (int step = 0; step < steps; ++step) {
            for (; due > now + 1e-4f; now += Time::Delta()) co_await NextFrame{};
            for (int way = 0; way < ways; ++way) {
                Emit(aim + AngleOf(way, ways, line * steps + step), SpeedOf(way, ways), now - due);
            }
            due += step + 1 < steps ? bulletDelay : lineDelay;
        }
    }
    FinishShot();
}

float Gun::Aim() const {
    Vec2 own = -GetNode()->Up();
    if (!PresetOf(pattern).isAimed || !target) return own.Angle();
    Vec2 way = target->Position() - GetNode()->Position();
    return (way == Vec2{} ? own : way).Angle();
}

float Gun::AngleOf(int way, int ways, int step) const {
    switch (PresetOf(pattern).spreads) {
        case Spreads::Straight: return baseAngle;
        case Spreads::Fan: return baseAngle + (way - (ways - 1) / 2.0f) * angleBetween;
        case Spreads::Anywhere: return baseAngle + Random::rules.Fraction(-spread / 2, spread / 2);
        case Spreads::Round: break;
    }
    return baseAngle + 360.0f * way / ways + shiftAngle * step;
}

float Gun::SpeedOf(int way, int ways) const {
    if (PresetOf(pattern).spreads == Spreads::Anywhere) return Random::rules.Fraction(randomSpeedMin, randomSpeedMax);
    if (pattern != GunPattern::AimedSpreadFan || ways < 2) return bulletSpeed;
    float middle = (ways - 1) / 2.0f;
    return bulletSpeed * Mix(1, outerSpeed, std::abs(way - middle) / middle);
}

void Gun::Emit(float angle, float speed, float late) const {
    Vec2 direction = FromAngle(angle);
    Vec2 from = GetNode()->Position() + direction * (barrel + speed * late);
    Node* node = Pooling::Instance().SpawnObject(bulletName, from, angle + 90, true, "Bullets/");
    auto* bullet = node ? node->Get<BossBullet>() : nullptr;
    if (!bullet) return LogFault(GetNode()->name + " can't fire \"" + bulletName + "\"");
    bullet->Fly(direction, {speed, acceleration, minSpeed, maxSpeed});
    GameController::Instance()->AddEnemyBullet(bullet);
}

COMPONENT(Gun)
