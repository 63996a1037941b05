/*
 * Common base for boss fights: it collects the boss's parts once and offers tools to aim, fire,
 * move and turn them and to spawn minions. Tweens of parts are kept per node in movingObjects and
 * rotatingObjects, so a new one replaces the old, and the stop and query methods read the same
 * maps. EndAttacks breaks off the current attacks and kills free minions, EndFight closes the
 * whole fight, and OnDisable removes the minions that remain.
 */
#include "game/bosses/framework/fight_behavior.h"

#include "game/battle/effects/play_effect.h"
#include "game/battle/effects/warning_line.h"
#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/aiming.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/bosses/framework/boss_movement.h"
#include "game/bosses/framework/gun.h"
#include "game/bosses/framework/torn_parts.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "platform/animation/animator.h"
#include "platform/graphics/particles.h"

namespace {

constexpr float overkill = 1e15f;   // damage

constexpr size_t fragmentColors = 3;   // emitters in the effect "Debris"
constexpr int mostParts = 12;          // that fly off in the final explosion
constexpr float largestPart = 1.7f;    // units; larger ones break into fragments
constexpr float partForce = 1.7f;
constexpr float debrisTime = 2.6f;   // s
constexpr float smokeTint = 0.4f;    // share of the hull's colour in the smoke

// Keeps two tweens from pulling at the same node. The result is both stored in the map and
// returned, so the caller can wait for it.
Tween Replace(Tween& running, Tween next) {
    running.Stop();
    return running = next;
}

}   // namespace

// ThrowDebris uses each colour's index to pick a child of the effect and takes the first colour
// for the smoke, so a wrong count would miss emitters or reach past them.
void FightBehavior::Validate(Reader& reader) const {
    if (hullColors.size() != fragmentColors) reader.Error("needs " + std::to_string(fragmentColors) + " hullColors");
}

void FightBehavior::OnCreate() {
    animator = GetNode()->GetInChildren<Animator>();
    baseEnemy = GetNode()->Get<BaseEnemy>();
    bossMovement = GetNode()->Get<BossMovement>();
    guns = GetNode()->GetAllInChildren<Gun>();
    // One BreakApart throws one "Debris" and breaks off at most mostParts parts, hence these
    // counts.
    Pooling::Instance().Prewarm("Debris", "Effects/", 1);
    Pooling::Instance().Prewarm("Wreck", "Effects/", mostParts);
}

void FightBehavior::OnSpawn() {
    dead = false;
    currentPhaseIndex = 0;
    for (Animator* partAnimator : GetNode()->GetAllInChildren<Animator>()) partAnimator->Reset();
    // The first spawn records the node's state. Later spawns of the same node return to it,
    // undoing what the last fight changed.
    if (initialState) initialState->Restore();
    else initialState.emplace(*GetNode());
}

Vec2 FightBehavior::ToShip() const { return GameController::ShipPosition() - Position(); }

void FightBehavior::AimGunsAtShip() {
    for (Gun* gun : guns) gun->target = GameController::Instance()->ShipTransform();
}

void FightBehavior::StartMoving() {
    if (bossMovement) bossMovement->StartMovement(BossMovementType::Swing);
    baseEnemy->Bob(true, false);
}

void FightBehavior::UseClips(const ClipSet& clips) {
    for (const auto& [name, clip] : clips) animator->OverrideClip(name, clip);
}

void FightBehavior::FireLaser(LaserBeam* laser, float warningTime, float duration, LoopingSound::Switch sound) {
    // Builds the two callbacks for the start and the end of the laser. The sound instance is
    // looked up when they run, since it may not exist then.
    auto setPlaying = [sound](bool play) {
        return [sound, play] {
            if (InGameSound* catalogue = InGameSound::Instance()) (catalogue->*sound)(play);
        };
    };
    laser->ShootLaser(duration, true, warningTime, setPlaying(true), setPlaying(false));
}

// Returns null if nothing could be spawned, so callers must check. Health and position are set
// before the node is switched on, so it doesn't start with old values.
BaseEnemy* FightBehavior::SpawnMinion(const std::string& name, float health) {
    Node* node = Pooling::Instance().SpawnEnemy(name, false);
    if (!node) return nullptr;
    auto* minion = node->Get<BaseEnemy>();
    minion->SetPreference();
    minion->InitMinion();
    minion->SetMiniProp(health);
    node->SetWorldPosition(Position());
    node->SetActive(true);
    // Drops references to minions that no longer exist, which would otherwise pile up during a
    // long fight.
    std::erase_if(minions, [](BaseEnemy* other) { return !other; });
    minions.emplace_back(minion);
    return minion;
}

void FightBehavior::EndAttacks() {
    // Coroutines go first, so that none of them can fire a gun or start a tween again after the
    // calls below.
    StopCoroutines();
    StopWeapons();
    StopPartTweens();
    baseEnemy->ExitAttackLoop();
    baseEnemy->ExitActionLoop();
    for (BaseEnemy* minion : minions) {
        // Minions that aren't free are spared here and stay in the list, where OnDisable still
        // finds them.
        if (minion && minion->isFree()) minion->TakeDamage(overkill);
    }
}

void FightBehavior::StopWeapons() {
    for (Gun* gun : guns) gun->Stop();
    for (LaserBeam* laser : GetNode()->GetAllInChildren<LaserBeam>()) laser->CancelLaser();
    for (WarningLine* line : GetNode()->GetAllInChildren<WarningLine>()) line->GetNode()->SetActive(false);
    for (Particles* particles : GetNode()->GetAllInChildren<Particles>()) {
        // Effects that play from the moment they are enabled belong to the boss's normal look and
        // keep running. Those started by an attack are stopped.
        if (!particles->playOnEnable) particles->Stop();
    }
}

void FightBehavior::StopPartTweens() {
    Tweens::StopAll(*this);
    // The maps cover tweens on the nodes of parts. Stopped entries stay in them and are replaced
    // by the next move or turn.
    for (auto& [_, move] : movingObjects) move.Stop();
    for (auto& [_, rotation] : rotatingObjects) rotation.Stop();
}

// The boss may be removed in mid-fight. Its own parts stop when they are disabled with it.
void FightBehavior::OnDisable() {
    GameController* battle = GameController::Instance();
    // Emptying the list first means that nothing RemoveEnemy sets off can change it during the
    // loop.
    for (BaseEnemy* minion : std::exchange(minions, {})) {
        if (minion && battle) battle->RemoveEnemy(minion, false, false);
    }
}

// The object jumps to the first point at once, so the path must not be empty and should begin
// where the object is if no jump is wanted. The first point is read before the path is moved into
// the tween.
Tween FightBehavior::MoveObject(Node* object, std::vector<Vec2> path, float duration, PathOptions pathOptions,
                                TweenOptions options) {
    if (pathOptions.local) object->SetLocalPosition(path.front());
    else object->SetWorldPosition(path.front());
    return Replace(movingObjects[object],
                   TweenPath(object, std::move(path), duration, pathOptions, std::move(options)));
}

Tween FightBehavior::MoveObjectLocal(Node* object, std::vector<Vec2> path, float duration, PathOptions pathOptions,
                                     TweenOptions options) {
    pathOptions.local = true;
    return MoveObject(object, std::move(path), duration, pathOptions, std::move(options));
}

bool FightBehavior::IsObjectMoving(const Node* object) const {
    auto found = movingObjects.find(object);
    return found != movingObjects.end() && found->second.IsRunning();
}

Tween FightBehavior::RotateTo(Node* object, float localRotation, float duration, TweenOptions options) {
    return Replace(rotatingObjects[object], TweenLocalRotation(object, localRotation, duration, std::move(options)));
}

Tween FightBehavior::RotateToHour(Node* object, int hour, float duration, TweenOptions options) {
    // Treats the rotation as a clock hand that points to 6 at 0 degrees: hour 3 gives 90 and hour
    // 12 gives -180. The angle is local, so the clock face turns with the parent.
    return RotateTo(object, 180 - 30.0f * static_cast<float>(hour), duration, std::move(options));
}

// Angles grow counterclockwise, hence the minus: 90 clockwise from 30 ends at -60. It counts from
// the present rotation, even if an earlier turn is still under way.
Tween FightBehavior::Rotate(Node* object, float clockwise, float duration, TweenOptions options) {
    return RotateTo(object, object->LocalRotation() - clockwise, duration, std::move(options));
}

Tween FightBehavior::RotateToCoordinate(Node* object, Vec2 direction, float offset, float duration,
                                        TweenOptions options) {
    // The sign flips because Rotate counts clockwise. If AngleToFace gives 40 and the offset is
    // 10, Rotate receives -30 and the rotation grows by 30.
    return Rotate(object, offset - AngleToFace(*object, direction), duration, std::move(options));
}

bool FightBehavior::IsObjectRotating(const Node* object) const {
    auto found = rotatingObjects.find(object);
    return found != rotatingObjects.end() && found->second.IsRunning();
}

std::vector<Vec2> FightBehavior::PathFromOriginalPath(const std::string& pathName, const Node* object) {
    const PathData* path = GameData::Instance()->paths.Find(pathName);
    // An unknown name yields a single point at the object's position, so MoveObject still gets the
    // non-empty path it needs.
    return path ? path->StartingAt(object->WorldPosition()) : std::vector{object->WorldPosition()};
}

Vec2 FightBehavior::GetObjCoordinate(const Node* object) {
    // Percent of the way from the center to the screen edge: with a MaxX of 3, an x of 1.5 becomes
    // 50, and positions to the left are negative.
    return object->WorldPosition() * Vec2{100 / Static::MaxX(), 100 / Static::MaxY()};
}

Coroutine FightBehavior::Shoot(Gun* gun) {
    gun->Fire();
    co_await Until{[gun] { return !gun->isShooting; }};
}

bool FightBehavior::GunIsShooting(const Gun* gun) { return gun->isShooting; }

void FightBehavior::ThrowDebris(float size) const {
    Node* debris = PlayEffect("Debris", Position(), debrisTime);
    debris->SetLocalScale(size);
    for (size_t index = 0; index < hullColors.size(); ++index)
        debris->Child(index)->Get<Particles>()->color = hullColors[index];
    debris->Child("smoke")->Get<Particles>()->color = Lerp(Color{}, hullColors.front(), smokeTint);
}

void FightBehavior::BreakApart(float size) const {
    ThrowDebris(size);
    std::vector<const Sprite*> parts = GetNode()->GetAllInChildren<const Sprite>(Node::Filter::Active);
    // Keeps enabled hull pictures that are small enough to fly off whole. The length is the
    // diagonal: a 1 by 1 sprite measures 1.41 and stays, one of 1.5 by 1 measures 1.80 and is
    // dropped.
    std::erase_if(parts, [](const Sprite* part) {
        const std::string& picture = part->PictureName();
        const bool isHull = picture.starts_with("Bosses/") || picture.starts_with("Minibosses/");
        const float length = part->Bounds().Size().Length() * part->GetNode()->WorldScale().x;
        return !isHull || !part->IsEnabled() || length > largestPart;
    });
    // Shuffling before the cut makes the chosen parts random. The min keeps resize from padding a
    // shorter list with null pointers.
    Random::cosmetic.Shuffle(parts);
    parts.resize(std::min<size_t>(parts.size(), mostParts));
    for (const Sprite* part : parts) Wreck::BreakOff(*part, Position(), partForce);
}

void FightBehavior::EndFight() {
    StopWeapons();
    dead = true;
    GameController& battle = *GameController::Instance();
    battle.waveTiming = false;
    // The escort falls with its leader. After the last fight the ship holds its fire and could never finish it.
    for (BaseEnemy* enemy : std::vector<Ref<BaseEnemy>>(battle.Enemies().begin(), battle.Enemies().end())) {
        if (enemy && enemy->enemyType == EnemyType::Elite) enemy->TakeDamage(overkill);
    }
    // Before the last wave the ship has to fight on, so it is disarmed and protected only after
    // it.
    if (!battle.IsLastWave() || !battle.playerShip) return;
    battle.playerShip->ShipStopShooting();
    battle.playerShip->invulnerable = true;
    battle.playerShip->DisableAllHitBox();
}
