/*
 * Moves the ship and takes it through its life in a battle: fly-in, hits, death, revival and
 * fly-out. Update turns the steering finger into a target, and Move goes there within the speed
 * and the screen edges. The stages are coroutines that meet through a few flags: moveAble gives
 * full control, isDead holds back the fly-out, and shipOut makes hits and most power-ups have no
 * effect. A hit either breaks the shield, costs a life and revives the ship, or starts the death,
 * which a revival can still cancel.
 */
#include "game/battle/effects/play_effect.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/drones/drone_controller.h"
#include "game/battle/player/magnet.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/player/ships/base_ship.h"
#include "game/battle/projectiles/bullet.h"
#include "game/core/event_dispatcher.h"
#include "game/core/in_game_sound.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/session/ui_player_infor.h"
#include "platform/collision/contacts.h"
#include "platform/input/touch.h"
#include "platform/io/preferences.h"

constexpr float edgeMargin = 0.5f;        // minimum distance from the screen edges, units
constexpr Vec2 aboveFinger{0, 1};         // ship offset in the second control style
constexpr float vulnerableAfter = 1.5f;   // s after a revived ship arrives

// Touch movement

void ShipController::Update() {
    const Finger* finger = Touch::SteeringFinger();
    // Lifting the finger clears the stored id, so the next touch takes a new offset even if it has
    // the same id.
    std::optional<int> previous = std::exchange(steeringFinger, finger ? std::optional(finger->id) : std::nullopt);
    if (!finger) return;
    if (finger->isNew || finger->id != previous) {
        // A ship that flies back into the battle stays where it arrives until the finger moves.
        transVector = finger->position - (reviveCoroutine.IsRunning() ? inScreenPosition : GetNode()->WorldPosition());
    }
    // Checked after the offset is taken. A touch that starts on the canvas and slides off it then
    // steers from where it began, without a jump.
    if (Touch::IsOverCanvas(finger->position)) return;
    // With the ship at (0, -4) and a finger landing at (1, -5), the offset is (1, -1). Moving the
    // finger to (2, -5) gives the target (1, -4).
    Move(controlStyleA ? finger->position - transVector : finger->position + aboveFinger);
}

void ShipController::Move(Vec2 target) {
    // Both conditions hold during the fly-out, when a touch must not disturb the animation.
    if (!moveAble && shipOut) return;
    Vec2 position = GetNode()->WorldPosition(), limit = Vec2{Static::MaxX() - edgeMargin, Static::MaxY() - edgeMargin};
    target = {std::clamp(target.x, -limit.x, limit.x), std::clamp(target.y, -limit.y, limit.y)};
    // Comes after the clamp, so a ship that is still outside the vertical limits is not pulled
    // inside them.
    if (!moveAble) target.y = position.y;
    Vec2 delta = MoveTowards(position, target, movingSpeed * Time::Delta()) - position;
    // The slowdown shortens the step: at 0.5 the ship covers half of it. It does not apply while
    // the ship can only move sideways.
    GetNode()->SetWorldPosition(position + delta * (moveAble ? slowModifier : 1));
}

bool ShipController::ChangeControlStyle(bool styleA) {
    controlStyleA = styleA;
    Preferences::Set("ControlStyle", styleA ? 1 : 0);
    return controlStyleA;
}

void ShipController::SetSlow(float value) {
    beingSlowed = value < 1;
    // Values above 1 count as 1, so this cannot speed the ship up.
    slowModifier = std::min(value, 1.0f);
}

// Fly-in

Coroutine ShipController::FlyInDone(float time) {
    InitDrone();
    // Clears what the previous battle's fly-out left behind. Otherwise the ship would ignore hits
    // and power-ups, and the next fly-out would end at once.
    shipOut = flyOutRequested = false;
    co_await Seconds(time);
    SpawnDrone();
    if (auto* sound = InGameSound::Instance()) sound->PlayShipEngine(0.1f, false);

    auto* battle = GameController::Instance();
    if (battle->showTutorial) {   // the tutorial gives control to the player
        PostEvent(EventID::ShipInPosition);
        co_return;
    }
    invulnerable = false;
    ShipRevive();
    ShipShoot();
    if (UIPlayerInfor::Instance()->curModePlay == MODE_PLAY::PvP) {
        co_await Until([battle] { return battle->HasMatchStarted(); });
        battle->StartWaveLevel();
    } else {
        battle->StartLevel();
    }
    // After the level has started, because the boosters are written to the battle's record. It
    // also needs shipOut to be false, or the power-ups would be ignored.
    UseBooster();
    PostEvent(EventID::SHIP_IN);
    PostEvent(EventID::SHIP_READY);
    if (Node* panel = Static::flags.inTesting ? Scene::Find("TestController") : nullptr) {
        for (const auto& component : panel->Components()) component->Call("ShowTestPanel");
    }
}

// Hits

void ShipController::OnContactBegin(const Contact& contact) {
    if (!contact.OtherHasTag("Bullet")) return;
    ShipGetHit();
    // Done even when ShipGetHit ignored the hit because of the invulnerability or a broken shield.
    if (auto* bullet = contact.other->Get<Bullet>()) bullet->HitEnemy(nullptr);
}

void ShipController::ShipGetHit() {
    if (invulnerable || isDead || shipOut) return;
    if (shielding) {
        // A broken shield still absorbs hits until its short timer ends.
        if (shieldHit) return;
        PlayEffect("Fx_Enemies_Shield_Hit", GetNode()->WorldPosition(), 1);
        return ShieldHit();
    }

    GameController* battle = GameController::Instance();
    if (!battle || !battle->LoseLife()) {
        // Kept so that Revive can stop it during the two seconds before the defeat.
        deathCoroutine = StartCoroutine(ShipDie());
        return;
    }
    Explode();
    Revive();
}

void ShipController::Explode() {
    PlayEffect("CharacterDie", GetNode()->WorldPosition(), 5);
    if (auto* sound = InGameSound::Instance()) sound->ShipExplode();
}

Coroutine ShipController::ShipDie() {
    isDead = true;
    moveAble = false;
    CancelCalls();   // a pending ShipVulnerable would fire during the next revive
    for (BaseShip* ship : listShips) ship->ShipDie();
    Explode();
    shipGunUpgradeEffect->SetActive(false);
    CancelMagnet();
    magnet->CancelPull();
    // After the models' ShipDie. This also puts the guns back to the level collected so far, so a
    // revived ship does not keep the overload.
    CancelOverload();
    ships->SetActive(false);
    DisableAllHitBox();
    DroneDie();

    co_await Seconds(2);
    GameController::Instance()->GameLose();
}

// Revival

void ShipController::Revive() {
    // Stopped before the check below, so a pending defeat is cancelled even if no new flight is
    // started.
    deathCoroutine.Stop();   // cancels the pending defeat
    if (reviveCoroutine.IsRunning() || shipOut) return;
    ships->SetActive(true);
    invulnerable = true;
    moveAble = false;
    GetNode()->SetWorldPosition(startPosition);
    // The revive shield is shown when training does not provide a real one. Either way the
    // invulnerable flag is what protects the ship.
    reviveShield->SetActive(!gainShieldOnRevive);
    magnet->CheckItem();

    auto* battle = GameController::Instance();
    if (!battle->isGameEnd() && gainShieldOnRevive) ShieldUp();
    DataKeeper& keeper = Save();
    int reached = battle->isHardMode() ? keeper.GetMaxHardLevel() : keeper.GetMaxLevel();
    if (reached >= 2) keeper.CountRevivePerHour();
    reviveCoroutine = StartCoroutine(FlyBack());
}

Coroutine ShipController::FlyBack() {
    co_await TweenWorldPosition(GetNode(), inScreenPosition, 1);
    SpawnDrone();
    isDead = false;
    // Called by name, so the name must stay listed in METHODS. Together with the one-second flight
    // the protection lasts about 2.5 s.
    CallLater("ShipVulnerable", vulnerableAfter);
    if (GameController::Instance()->isGameEnd()) {
        // If a fly-out was already waiting for the ship to live again, clearing isDead lets it go
        // on and this second call returns at once.
        StartCoroutine(ToInfinityAndBeyond());
        co_return;
    }
    ShipRevive();
    ShipShoot();
    PostEvent(EventID::SHIP_READY);
}

void ShipController::ShipRevive() {
    shipGunUpgradeEffect->SetActive(false);
    isDead = false;
    moveAble = true;
    ships->SetActive(true);
    magnet->CheckItem();
    // Undoes the DisableAllHitBox of the death; without it a revived ship could not be hit.
    boxCollider->SetEnabled(true);
}

void ShipController::ShipVulnerable() {
    reviveShield->SetActive(false);
    invulnerable = false;
}

// Fly-out

Coroutine ShipController::ToInfinityAndBeyond() {
    if (flyOutRequested) co_return;   // don't win the level twice
    flyOutRequested = true;
    if (isDead) Revive();
    // FlyBack clears isDead on arrival, so the flight back is finished before the ship leaves.
    co_await Until([this] { return !isDead; });
    auto* battle = GameController::Instance();
    if (!battle->Enemies().empty()) {
        co_await Until([battle] { return battle->Enemies().empty(); });
        co_await Seconds(0.8f);
        co_await Until([this] { return !isDead; });   // the last enemy may have killed the ship
    }

    moveAble = false;
    // From here on hits and new pickups are ignored, so the power-ups ended below cannot be
    // started again.
    shipOut = true;
    DisableAllHitBox();
    ShipStopShooting();
    TurnOffShield();
    CancelMagnet();
    CancelOverload();
    currentShip->PlayFlyOutAnimation();
    co_await TweenWorldPosition(GetNode(), {0, -1}, 0.75f);
    co_await FlyOut();
}

Coroutine ShipController::FlyOut() {
    co_await Seconds(1.25f);
    DroneFlyOut(15, 10.5f);
    // The waits add up to 2.2 s before the win, or 2.95 s counted from the move to the centre.
    co_await Seconds(0.95f);
    if (auto* sound = InGameSound::Instance()) sound->StopShipEngine();
    GameController::Instance()->LevelWin();
}
