/*
 * Turns a gun's settings into timed bullets. Fire starts the Shoot coroutine, which walks through
 * lines and steps, asks Aim, AngleOf and SpeedOf for each bullet's course and hands it to Emit.
 * Emit takes the bullet from the pool and registers it with the GameController. The isShooting
 * flag spans the whole shot and must be cleared through FinishShot, or the gun won't fire again.
 */
#include "game/bosses/framework/gun.h"

#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/bosses/framework/boss_bullet.h"
#include "platform/base/random.h"

namespace {

// A pattern is a preset of three choices: whether it aims, when its bullets are emitted and how they spread. A shot
// is `lineCount` lines, a line is one or more steps, and each step emits one bullet per direction.
enum class Emission { OneByOne, Together, Spiral };
enum class Distribution { Straight, Fan, Scatter, Circle };

struct Preset {
    GunPattern pattern;
    bool isAimed;
    Emission emission;
    Distribution distribution;
};
// PresetOf uses the pattern's value as an index, so the rows must stay in the order of GunPattern,
// with one row for each.
constexpr Preset presets[] = {
    {GunPattern::AimedLine, true, Emission::OneByOne, Distribution::Straight},
    {GunPattern::AimedFan, true, Emission::Together, Distribution::Fan},
    {GunPattern::AimedSpreadFan, true, Emission::Together, Distribution::Fan},
    {GunPattern::AimedScatter, true, Emission::OneByOne, Distribution::Scatter},
    {GunPattern::Scatter, false, Emission::OneByOne, Distribution::Scatter},
    {GunPattern::Ring, false, Emission::Together, Distribution::Circle},
    {GunPattern::MultiSpiral, false, Emission::Spiral, Distribution::Circle},
};
const Preset& PresetOf(GunPattern pattern) { return presets[static_cast<size_t>(pattern)]; }

}   // namespace

void Gun::Validate(Reader& reader) const {
    const Prefab* bullet = Prefab::Load(bulletName.Path());
    if (bullet && bullet->InstantiateDetached()->Get<BossBullet>()) return;
    Reader::Scope scope(reader, "bulletName");
    reader.Error("\"" + bulletName + "\" is not a BossBullet");
}

void Gun::Fire() {
    if (isShooting || !IsActiveAndEnabled()) return;
    isShooting = true;
    StartCoroutine(Shoot());
}

void Gun::Stop() {
    StopCoroutines();
    // A stopped Shoot never reaches its own FinishShot, so the flags are cleared here.
    FinishShot();
}

Coroutine Gun::Shoot() {
    // These three are fixed for the whole shot, while lineCount, delays, angles and speeds are
    // read as it goes. A fan of 5 is one step with 5 directions; a spiral with 3 arms and a
    // bulletCount of 20 is 20 steps with 3 directions.
    const Emission emission = PresetOf(pattern).emission;
    const int directionCount = emission == Emission::Together ? bulletCount : emission == Emission::Spiral ? arms : 1;
    const int steps = emission == Emission::Together ? 1 : bulletCount;
    float due = 0, now = 0;   // s since the start; several bullets can be due within one frame
    for (int line = 0; line < lineCount; ++line) {
        const float aim = Aim();
        for (int step = 0; step < steps; ++step) {
            // The tolerance keeps a rounding error from costing a frame. With a bulletDelay of
            // 0.02 and frames of 0.05 s, the bullets due at 0.02 and 0.04 both leave at 0.05,
            // overdue by 0.03 and 0.01.
            for (; due > now + 1e-4f; now += Time::Delta()) co_await NextFrame{};
            for (int directionIndex = 0; directionIndex < directionCount; ++directionIndex) {
                Emit(aim + AngleOf(directionIndex, directionCount, line * steps + step),
                     SpeedOf(directionIndex, directionCount), now - due);
            }
            due += step + 1 < steps ? bulletDelay : lineDelay;
        }
    }
    FinishShot();
}

float Gun::Aim() const {
    Vec2 forward = -GetNode()->Up();
    if (!PresetOf(pattern).isAimed || !target) return forward.Angle();
    // A target exactly at the gun's position gives no direction, so the gun's own is used.
    Vec2 toTarget = target->WorldPosition() - GetNode()->WorldPosition();
    return (toTarget == Vec2{} ? forward : toTarget).Angle();
}

float Gun::AngleOf(int directionIndex, int directionCount, int step) const {
    switch (PresetOf(pattern).distribution) {
        case Distribution::Straight: return baseAngle;
        // Centred on the aim: 5 bullets 12 degrees apart leave at -24, -12, 0, 12 and 24, and 4
        // bullets 10 apart at -15, -5, 5 and 15.
        case Distribution::Fan: return baseAngle + (directionIndex - (directionCount - 1) / 2.0f) * angleBetween;
        case Distribution::Scatter: return baseAngle + Random::gameplay.Float(-spread / 2, spread / 2);
        case Distribution::Circle: break;
    }
    // The step count runs on across lines, so a spiral continues where the last line ended. A ring
    // has one step per line, so each ring is turned by shiftAngle from the one before.
    return baseAngle + 360.0f * directionIndex / directionCount + shiftAngle * step;
}

float Gun::SpeedOf(int directionIndex, int directionCount) const {
    if (PresetOf(pattern).distribution == Distribution::Scatter)
        return Random::gameplay.Float(randomSpeedMin, randomSpeedMax);
    // A single bullet has a center of 0, which the division below couldn't take.
    if (pattern != GunPattern::AimedSpreadFan || directionCount < 2) return bulletSpeed;
    float center = (directionCount - 1) / 2.0f;
    // With 5 bullets, a bulletSpeed of 3 and an outerSpeed of 0.6, the speeds are 1.8, 2.4, 3, 2.4
    // and 1.8.
    return bulletSpeed * Lerp(1, outerSpeed, std::abs(directionIndex - center) / center);
}

void Gun::Emit(float angle, float speed, float timeOverdue) const {
    Vec2 direction = FromAngle(angle);
    // An overdue bullet starts where it would have flown by now, which keeps the spacing even at
    // any frame rate: 0.03 s late at speed 3 is 0.09 units further on.
    Vec2 from = GetNode()->WorldPosition() + direction * (barrel + speed * timeOverdue);
    Node* node = Pooling::Instance().SpawnObject(bulletName, from, angle + 90, true, "Bullets/");
    auto* bullet = node ? node->Get<BossBullet>() : nullptr;
    if (!bullet) return LogError(GetNode()->name + " can't fire \"" + bulletName + "\": not a BossBullet prefab");
    bullet->Fly(direction, {speed, acceleration, minSpeed, maxSpeed});
    GameController::Instance()->AddEnemyBullet(bullet);
}

COMPONENT(Gun)
