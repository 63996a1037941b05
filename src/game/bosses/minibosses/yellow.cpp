/*
 * Runs a miniboss whose attacks share a single turn, so that they don't overlap. StartGunAttacks
 * registers the fan and the side guns as repeating attacks; at half health Phase2 cancels them,
 * registers them again with longer delays and adds a shard attack. That attack takes the turn in
 * Phase2, fires when its animation clip raises ShootAttack3, and gives the turn back only when
 * enough shards are stuck in the screen's edge. Shards look after their own flight, pinning and
 * expiry, and the boss clears those left over when it dies or is disabled.
 */
#include "game/battle/effects/play_effect.h"
#include "game/battle/modes/game_controller.h"
#include "game/bosses/framework/boss_bullet.h"
#include "game/bosses/framework/gun.h"
#include "game/bosses/framework/mini_boss.h"
#include "game/bosses/framework/miniboss_behavior.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/animator.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/particles.h"

namespace {

constexpr int fanWaves = 2, fanBullets = 7, sideTurns = 8, sideBullets = 5;
constexpr int sideShards = 3;                                            // twice as many from the top
constexpr float fanAngle = 7;                                            // degrees between bullets
constexpr float fanCoolDown = 2, sideCoolDown = 5, shardCoolDown = 15;   // s
constexpr float pinDepth = 0.15f;                                        // units from the edge
constexpr float pinnedTime = 10, growTime = 3;                           // s

// The values are passed on as animation indices, so the order matters: LeanIn is 2 and Fan is 6.
enum AttackClip { Shards = 1, LeanIn, ShootLeft, ShootRight, LeanOut, Fan };

}   // namespace

// A crystal shard. It sticks in the edge of the screen and stays dangerous for a while.
class MiniBossYellowBullet2 : public BossBullet {
public:
    bool IsPinned() const { return isPinned; }
    void DestroyBullet() {
        PlayEffect("MiniBossYellow_Shard_Destroy", GetNode()->WorldPosition());
        GameController::Instance()->RemoveEnemyBullet(this);
    }

    // Hitting something doesn't use a shard up.
    void HitEnemy(BaseEnemy*) override {}
    void OnSpawn() override {
        BossBullet::OnSpawn();
        // A reused shard that was still marked as pinned would never move, because FixedUpdate
        // returns at once for it.
        isPinned = false;
    }
    void FixedUpdate() override {
        // Skipping the base update holds the shard in place, and also ensures that StayPinned is
        // started just once.
        if (isPinned) return;
        BossBullet::FixedUpdate();
        // The area is shrunk by pinDepth on each side. With its right edge at x = 5, a shard
        // sticks once it is past 4.85.
        isPinned = !Camera::PlayArea().Expanded(-pinDepth).Contains(GetNode()->WorldPosition());
        if (isPinned) StartCoroutine(StayPinned());
    }

private:
    Coroutine StayPinned() {
        co_await Seconds{pinnedTime};
        DestroyBullet();
    }

    bool isPinned = false;
    PROPERTIES(BossBullet)
};
COMPONENT(MiniBossYellowBullet2)

// A shard that grows to its full size.
class MiniBossYellowBullet : public MiniBossYellowBullet2 {
public:
    void OnEnable() override { TweenLocalScale(GetNode(), 1, growTime); }
    PROPERTIES(MiniBossYellowBullet2)
};
COMPONENT(MiniBossYellowBullet)

class MiniBossYellow : public MiniBoss {
    PROPERTIES(MiniBoss)
};
COMPONENT(MiniBossYellow)

// Takes turns between a double fan and a series of shots from its side guns. From half health on it also scatters shards.
class MiniBossYellowBihavior : public SwingingMinibossBehavior {
public:
    void StartNewPhase() override {
        StartPhase();
        // The handle of the first stage goes to Phase2, which has to stop it. Fans are registered
        // after 1 s and the side guns 0.5 s later.
        StartCoroutine(Phase2(StartCoroutine(StartGunAttacks(1, 0.5f))));
    }

    void BossDie() override {
        MinibossBehavior::BossDie();
        for (MiniBossYellowBullet2* shard : ShardsInPlay()) shard->DestroyBullet();
    }

    void OnDisable() override {
        MinibossBehavior::OnDisable();
        // Unlike in BossDie, the shards go without their breaking effect.
        for (Bullet* shard : ShardsInPlay()) GameController::Instance()->RemoveEnemyBullet(shard);
    }

private:
    static std::vector<MiniBossYellowBullet2*> ShardsInPlay() {
        // Callers remove bullets while they loop, so they get a list of their own instead of the
        // controller's. It is empty if there is no controller, and then their loops don't touch
        // one either.
        std::vector<MiniBossYellowBullet2*> shards;
        if (!GameController::Instance()) return shards;
        for (Bullet* bullet : GameController::Instance()->EnemyBullets()) {
            if (auto* shard = dynamic_cast<MiniBossYellowBullet2*>(bullet)) shards.push_back(shard);
        }
        return shards;
    }

    static void Fire(Gun* gun, int bullets) {
        if (auto* muzzle = gun->GetNode()->GetInChildren<Particles>()) muzzle->Play();
        // The count is set for each shot, so the gun's configured number has no effect here.
        gun->bulletCount = bullets;
        gun->Fire();
    }

    void Play(AttackClip clip) { baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = clip}); }

    Coroutine StartGunAttacks(float fanDelay, float sideDelay) {
        co_await Seconds{fanDelay};
        // FireFans opens with a tell, so tellTime is taken off the pause before it.
        RepeatInTurn([this] { return FireFans(); }, fanCoolDown - tellTime);
        co_await Seconds{sideDelay};
        RepeatInTurn([this] { return FireSides(); }, sideCoolDown);
    }

    Coroutine Phase2(CoroutineHandle firstStage) {
        co_await WaitForHalfHealth();
        // Both stops are needed: half health may be reached before the first stage has registered
        // its two attacks, and those already registered no longer depend on its coroutine.
        firstStage.Stop();
        StopRepeatedAttacks();
        // FireSides clears this flag only at its end, so a series that is cut short would leave it
        // set.
        animator->Set("Flying", false);
        StartCoroutine(StartGunAttacks(2, 3));
        for (;;) {
            // Nothing in this loop ends the turn. That is left to EndTurnOncePinned, which
            // ShootAttack3 starts.
            co_await WaitForTurn();
            InGameSound::Instance()->MiniBossCharge();
            Play(Shards);
            // Counted from the start of the clip, so the time until the shards are pinned is
            // included.
            co_await Seconds{shardCoolDown};
        }
    }

    Coroutine FireFans() {
        co_await Announce(Fan);
        // Seven bullets have six gaps of 7 degrees between them, so a fan spans 42 degrees.
        attackGunMiddle->angleBetween = fanAngle;
        for (int wave = 0; wave < fanWaves; ++wave) {
            Fire(attackGunMiddle, fanBullets);
            InGameSound::Instance()->MiniBossShootMedium();
            co_await Seconds{0.2f};
        }
    }

    // Holds the turn for 1.5 + 8 * 0.75 + 1 = 8.5 s, with four shots from each side, the left gun
    // first.
    Coroutine FireSides() {
        animator->Set("Flying", true);
        Play(LeanIn);
        co_await Seconds{1.5f};
        for (int turn = 0; turn < sideTurns; ++turn) {
            const bool isLeft = turn % 2 == 0;
            Play(isLeft ? ShootLeft : ShootRight);
            Fire(isLeft ? attackGunLeft : attackGunRight, sideBullets);
            InGameSound::Instance()->MiniBossShootSmall();
            co_await Seconds{0.75f};
        }
        Play(LeanOut);
        animator->Set("Flying", false);
        co_await Seconds{1};
    }

    // Raised by the shard clip.
    void ShootAttack3() {
        // A clip that is still playing at death could otherwise scatter new shards after BossDie
        // has removed the old ones.
        if (dead) return;
        Fire(attackGunShardLeft, sideShards);
        Fire(attackGunShardRight, sideShards);
        Fire(attackGunShardTop, 2 * sideShards);
        InGameSound::Instance()->BossBulletHell();
        StartCoroutine(EndTurnOncePinned());
    }

    // A revive clears the shards, and must not leave it waiting for them.
    Coroutine EndTurnOncePinned() {
        co_await Until{[] {
            // Collected anew at each check, so shards that have gone no longer count. Of the 3 + 3
            // + 6 = 12 fired, three pinned ones are enough; with none left, 0 equals 0 and the
            // wait ends as well.
            const auto shards = ShardsInPlay();
            const auto pinned = std::ranges::count_if(shards, &MiniBossYellowBullet2::IsPinned);
            return pinned >= sideShards || pinned == std::ssize(shards);
        }};
        EndTurn();
    }

    Gun *attackGunMiddle = nullptr, *attackGunLeft = nullptr, *attackGunRight = nullptr;
    Gun *attackGunShardLeft = nullptr, *attackGunShardRight = nullptr, *attackGunShardTop = nullptr;
    METHODS(ShootAttack3)
    REQUIRED_EVENTS(ShootAttack3)
    PROPERTIES(SwingingMinibossBehavior, attackGunMiddle, attackGunLeft, attackGunRight, attackGunShardLeft,
               attackGunShardRight, attackGunShardTop)
};
COMPONENT(MiniBossYellowBihavior)
