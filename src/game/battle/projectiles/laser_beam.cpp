/*
 * Runs each shot as one coroutine: an optional thinning warning line, then the beam, then the
 * clean-up in End. Both kinds of shot start through Begin, which ends a shot that is still
 * running, so the lines and sounds belong to one shot at a time. The coroutine switches the lines
 * and times them, while LateUpdate checks which line is enabled and does the aiming, the raycast
 * and the continuous damage. A shot at a target damages it once, from its coroutine, and
 * LateUpdate then just keeps the line on it.
 */
#include "game/battle/projectiles/laser_beam.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/projectiles/area_damage.h"
#include "game/battle/projectiles/bullet.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"

COMPONENT(LaserBeam)

namespace {

constexpr int beamOrder = 12;
constexpr float warningWidth = 0.5f;   // initial width, relative to the line's own

}   // namespace

void LaserBeam::OnCreate() {
    if (laserLength <= 0) laserLength = 2 * Static::MaxY();
    if (!lineRenderer) lineRenderer = GetNode()->Get<Beam>();
    lineRenderer->order = beamOrder;
    for (Beam* line : {lineRenderer, laserWarningRenderer}) {
        if (line) line->inWorld = true;
    }
    auto makeEdge = [this](Optional<Node*>& edge, const char* name, float x) {
        if (!edge) edge = Node::Create(name, GetNode());
        edge->SetLocalPosition({x, 0});
        edge->SetLocalRotation(0);
    };
    makeEdge(leftEdge, "LeftEdge", -laserWidth);
    makeEdge(rightEdge, "RightEdge", laserWidth);
    Show(false);
    if (!laserWarningRenderer) return;
    laserWarningRenderer->SetEnabled(false);
    // Warn overwrites the line's width, so the prefab's value is kept for later shots.
    fullWarningWidth = laserWarningRenderer->width;
}

void LaserBeam::ShootLaser(float damage, float duration, bool hasWarning, float warningTime, Sound play, Sound stop) {
    damagePerSecond = damage;
    ShootLaser(duration, hasWarning, warningTime, std::move(play), std::move(stop));
}

void LaserBeam::ShootLaser(float duration, bool hasWarning, float warningTime, Sound play, Sound stop) {
    Begin(nullptr, std::move(stop));
    firing = StartCoroutine(Laser(duration, hasWarning, warningTime, std::move(play)));
}

void LaserBeam::ShootAtTarget(Node* newTarget, float damage, float duration, bool hasWarning, float warningTime) {
    Begin(newTarget, {});
    firing = StartCoroutine(LaserShootAtTarget(damage, duration, hasWarning, warningTime));
}

// Cancels any earlier shot, since both would use the same line.
void LaserBeam::Begin(Node* newTarget, Sound stop) {
    // This has to come before the fields are set: it plays the earlier shot's stop sound through
    // StopLaserSoundAction and clears `shooting`.
    if (shooting) CancelLaser();
    GetNode()->SetActive(true);
    target = newTarget;
    isLocked = newTarget != nullptr;
    StopLaserSoundAction = std::move(stop);
    shooting = true;
}

Coroutine LaserBeam::Laser(float duration, bool hasWarning, float warningTime, Sound play) {
    if (hasWarning) co_await Warn(warningTime);
    Show(true);
    soundPlaying = true;
    if (play) play();
    else if (InGameSound* sound = InGameSound::Instance()) sound->LaserLaser(true);
    co_await Burn(duration);
    End();
}

Coroutine LaserBeam::LaserShootAtTarget(float damage, float duration, bool hasWarning, float warningTime) {
    if (hasWarning) co_await Warn(warningTime);
    Show(true);
    // The target may have gone during the warning, hence the check. One that DamageEnemy doesn't
    // accept is handled as a shot.
    if (target && !DamageEnemy(*target, damage)) DestroyShot(*target);
    co_await Burn(duration);
    End();
}

Coroutine LaserBeam::Warn(float seconds) {
    if (!laserWarningRenderer) {
        co_await Seconds(seconds);
        co_return;
    }
    Beam& line = *laserWarningRenderer;
    line.SetEnabled(true);
    // Stopping half a frame early avoids an extra frame for a tiny rounding remainder. The width
    // shrinks linearly from half the prefab's: with 1 s left of 2 s it is 0.5 * 1 / 2, a quarter.
    // A time of 0 skips the loop and with it the division.
    for (float left = seconds; left > Time::frame / 2; left -= Time::Delta()) {
        line.width = fullWarningWidth * warningWidth * left / seconds;
        co_await NextFrame();
    }
    line.SetEnabled(false);
}

Coroutine LaserBeam::Burn(float duration) {
    // `untilCancelled` is negative, so the loop below ends at once after this wait.
    if (duration == untilCancelled) co_await Until([this] { return !shooting; });
    for (float left = duration; shooting && left > Time::frame / 2; left -= Time::Delta()) co_await NextFrame();
}

// Runs after everything that moves the beam.
void LaserBeam::LateUpdate() {
    bool warning = laserWarningRenderer && laserWarningRenderer->IsEnabled(), burning = lineRenderer->IsEnabled();
    if (!warning && !burning) return;
    Vec2 start = GetNode()->WorldPosition(), end = EndPoint();
    if (warning) PositionLine(*laserWarningRenderer, end);
    // No damage while the game is paused.
    if (burning && shooting && !isLocked && Time::Delta() > 0) {
        Hit hit = Contacts::Raycast(start, GetNode()->Up(), laserLength, collideMask);
        if (hit) LaserHitObject(hit, start, end);
        lastEnd = end;
    }
    // A free beam is drawn to `lastEnd` rather than `end`, so during a pause it still stops at the
    // obstacle found in the last running frame.
    if (burning) PositionLine(*lineRenderer, isLocked ? end : lastEnd);
}

// The end is set at the hit's distance along the beam's axis, which keeps the line straight even
// if the hit point lies beside it. An enemy's damage is scaled by the frame time: 50 per second
// over 0.02 s is 1. The ship is hit without an amount, whatever `damagePerSecond` is.
void LaserBeam::LaserHitObject(const Hit& hit, Vec2 startPoint, Vec2& endPoint) {
    endPoint = Static::GetPointFromPoint(Distance(hit.point, GetNode()->WorldPosition()), GetNode()->Up(), startPoint);
    if (hit.node->tag == "Enemy") {
        if (auto* enemy = hit.node->Get<BaseEnemy>()) enemy->TakeDamage(damagePerSecond * Time::Delta());
    } else if (hit.node->tag == "Ship") {
        GameController::Instance()->playerShip->ShipGetHit();
    }
}

// The end point, ignoring obstacles. If the target is gone, it stays where it was.
Vec2 LaserBeam::EndPoint() const {
    if (!isLocked) return GetNode()->WorldPosition() + GetNode()->Up() * laserLength;
    // An inactive target counts as gone too.
    return target && target->IsActiveInHierarchy() ? target->WorldPosition() : lastEnd;
}

void LaserBeam::PositionLine(Beam& line, Vec2 end) {
    Vec2 start = GetNode()->WorldPosition();
    line.SetEnds(start, end);
    lastEnd = end;
    // Both lines update `lastEnd`, but the glow and hit effects belong to the beam alone.
    if (&line != lineRenderer) return;
    if (glowEffect) glowEffect->SetWorldPosition(start);
    if (hitEffect) hitEffect->SetWorldPosition(end);
}

void LaserBeam::Show(bool on) {
    lineRenderer->SetEnabled(on);
    // Without this the line would show the previous shot's ends until the next LateUpdate.
    if (on) PositionLine(*lineRenderer, EndPoint());
    if (glowEffect) glowEffect->SetActive(on);
    if (hitEffect) hitEffect->SetActive(on);
}

void LaserBeam::StopSound() {
    // Clearing the flag lets End run again, for instance from OnDisable, without a second stop
    // sound. ShootAtTarget doesn't set the flag, so its shots end silently.
    if (!std::exchange(soundPlaying, false)) return;
    if (StopLaserSoundAction) StopLaserSoundAction();
    else if (InGameSound* sound = InGameSound::Instance()) sound->LaserLaser(false);
}

// Clean-up for every way a beam can end.
void LaserBeam::End() {
    shooting = false;
    if (laserWarningRenderer) laserWarningRenderer->SetEnabled(false);
    Show(false);
    StopSound();
    // A shot that runs its full time calls End from inside this very coroutine, so stopping it
    // comes after the rest of the clean-up.
    firing.Stop();
}

void LaserBeam::CancelLaser() { End(); }

// Leaves the beam's line and effects on for one more frame. Deactivating the node then triggers
// OnDisable, whose CancelLaser hides them.
void LaserBeam::CancelResizeLaser(float) {
    shooting = false;
    if (laserWarningRenderer) laserWarningRenderer->SetEnabled(false);
    StopSound();
    firing.Stop();
    StartCoroutine(SetOffHitEffect());
}

Coroutine LaserBeam::SetOffHitEffect() {
    co_await NextFrame();
    // A new shot may have begun during that frame, and it needs the node active.
    if (!shooting) GetNode()->SetActive(false);
}
