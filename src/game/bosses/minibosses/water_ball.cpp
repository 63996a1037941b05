#include "game/battle/effects/play_effect.h"
#include "game/battle/modes/game_controller.h"
#include "game/bosses/framework/bouncing_ball.h"
#include "game/bosses/framework/mini_boss.h"
#include "game/bosses/framework/miniboss_behavior.h"
#include "game/core/in_game_sound.h"

namespace {

constexpr float splitAngle = 50;       // degrees to either side of straight up
constexpr float minBounceAngle = 30;   // degrees
constexpr float firstWait = 1;         // s

}   // namespace

// One ball of the WaterBall, of any size.
class WaterBallChild : public MiniBossHitBox {
public:
    BouncingBall flight;
    float radius = 1, speedMove = 2;       // units, units/s
    std::vector<WaterBallChild*> halves;   // what it splits into
    EffectName deadEffectName = "WaterBallSplash";
    PROPERTIES(MiniBossHitBox, radius, speedMove, halves, deadEffectName)
};
COMPONENT(WaterBallChild)

class WaterBall : public MiniBoss {
    PROPERTIES(MiniBoss)
};
COMPONENT(WaterBall)

// A bouncing ball that splits in two when it breaks, each half with half of its health, until the smallest ones pop. The
// balls are the hit boxes of one phase. The miniboss's own node follows the oldest, so that homing weapons find a ball.
class WaterBallManager : public MinibossBehavior {
public:
    void StartPhase() override {
        currentPhase->StartPhase();
        // The balls of each size have the same health in all.
        float sizes = 1;
        for (const WaterBallChild* ball = firstWBChild; !ball->halves.empty(); ball = ball->halves.front()) ++sizes;
        listBall.clear();
        const Vec2 ship = GameController::ShipPosition();
        Release(*firstWBChild, GetNode()->WorldPosition(), FromAngle(ship.x > 0 ? -130 : -50),
                baseEnemy->health.maxHealth / sizes);
        StartCoroutine(Fly());
    }

    void HitBoxBroken(Node* damagedPart, MiniBossHitBox* hitBox) override {
        WaterBallChild& ball = *static_cast<WaterBallChild*>(hitBox);
        PlayEffect(ball.deadEffectName, ball.flight.position);
        InGameSound::Instance()->BossPartExplode();
        std::erase(listBall, &ball);
        // Upwards, so that they don't land on the ship that is firing from below.
        float angle = splitAngle;
        for (WaterBallChild* half : ball.halves) {
            Release(*half, ball.flight.position, FromAngle(90 + angle), ball.health.maxHealth / 2);
            angle = -angle;
        }
        if (listBall.empty()) MoveTo(ball);   // for the explosions and the gold
        MinibossBehavior::HitBoxBroken(damagedPart, hitBox);
        if (dead) ball.PlayAnimationState(AnimatorState::Dead);
        else ball.GetNode()->SetActive(false);
    }

private:
    void StartMoving() override {}

    void MoveTo(WaterBallChild& ball) {
        GetNode()->SetWorldPosition(ball.flight.position);
        ball.GetNode()->SetWorldPosition(ball.flight.position);
    }

    void Release(WaterBallChild& ball, Vec2 position, Vec2 direction, float health) {
        ball.GetNode()->SetWorldPosition(position);
        ball.GetNode()->SetActive(true);
        ball.flight = {position, direction, ball.speedMove, ball.radius, minBounceAngle};
        ball.Init(this, health);
        ball.invulnerable = false;
        listBall.push_back(&ball);
    }

    Coroutine Fly() {
        firstWBChild->PlayAnimationState(AnimatorState::Attack, {.index = 1});
        co_await Seconds{firstWait};
        for (;;) {
            for (WaterBallChild* ball : listBall) ball->flight.Advance(Time::step);
            MoveTo(*listBall.front());
            for (WaterBallChild* ball : listBall) ball->GetNode()->SetWorldPosition(ball->flight.position);
            co_await NextStep{};
        }
    }

    std::vector<WaterBallChild*> listBall;   // in play, oldest first
    WaterBallChild* firstWBChild = nullptr;
    PROPERTIES(MinibossBehavior, firstWBChild)
};
COMPONENT(WaterBallManager)
