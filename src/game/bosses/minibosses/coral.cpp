#include "game/battle/projectiles/aiming.h"
#include "game/bosses/framework/mini_boss.h"
#include "game/bosses/framework/miniboss_behavior.h"
#include "game/bosses/minibosses/coral_bullets.h"
#include "game/core/in_game_sound.h"
#include "platform/base/random.h"
#include "platform/graphics/particles.h"

namespace {

constexpr float aimedCoolDown = 2, bubbleCoolDown = 5, eggCoolDown = 4;   // s
constexpr int salvos = 2;
constexpr float bubbleSpeed = 4;    // units/s
constexpr float eggBurstTime = 2;   // s

}   // namespace

class Coral : public MiniBoss {
    PROPERTIES(MiniBoss)
};
COMPONENT(Coral)

// Takes turns between aimed salvos from its tubes and a spray of bubbles; once damaged, it also lays bursting eggs. The
// three kinds of Coral differ only in their prefabs.
class CoralBehavior : public MinibossBehavior {
public:
    void StartNewPhase() override {
        StartPhase();
        StartCoroutine(CheckChangePhase(StartCoroutine(Phase1())));
    }

    void Validate(Reader& reader) const override {
        MinibossBehavior::Validate(reader);
        if (pointShooting.empty()) reader.Error("needs pointShooting");
    }

private:
    void StartMoving() override { MoveFlight(flightPath, lapTime); }

    static Bullet* FireAtShip(const BulletName& name, const Node& muzzle, float speed, float deviation = 0) {
        const Vec2 from = muzzle.WorldPosition();
        return FireBullet(name, from, DirectionToShip(from).Rotated(deviation), speed);
    }

    Coroutine Phase1() {
        co_await Seconds{1 - tellTime};
        StartCommonAttacks();
    }

    Coroutine CheckChangePhase(CoroutineHandle firstStage) {
        co_await Seconds{2};
        co_await WaitForSecondStage();
        firstStage.Stop();
        StopRepeatedAttacks();
        RepeatInTurn([this] { return LayEgg(); }, eggCoolDown);
        StartCommonAttacks();
    }

    void StartCommonAttacks() {
        RepeatInTurn([this] { return FireSalvos(); }, aimedCoolDown - tellTime);
        RepeatInTurn([this] { return BlowBubbles(); }, bubbleCoolDown - tellTime);
    }

    Coroutine FireSalvos() {
        co_await Announce(1);
        for (int salvo = 0; salvo < salvos; ++salvo) {
            baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 2});
            for (Particles* muzzle : pointShooting) {
                muzzle->Play();
                InGameSound::Instance()->MiniBossShootSmall();
                FireAtShip(aimedBullet, *muzzle->GetNode(), aimedSpeed);
                co_await Seconds{0.15f};
            }
            co_await Seconds{0.5f};
        }
    }

    Coroutine BlowBubbles() {
        co_await Announce(2);
        baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 2});
        co_await Seconds{0.13f};
        InGameSound::Instance()->BossPoison();
        auto deviation = [this] { return static_cast<float>(Random::gameplay.Int(-bubbleSpread, bubbleSpread)); };
        for (int bubble = 0; bubble < bubbleCount; ++bubble) {
            const float angle = deviation();
            FireAtShip(bubbleBullet, *bubblePoint, bubbleSpeed * (1 + deviation() / 100), angle);
            co_await Seconds{0.09f};
        }
    }

    Coroutine LayEgg() {
        fx_bubble->Play();
        InGameSound::Instance()->MiniBossCharge();
        co_await Seconds{1};
        baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 1});
        co_await Seconds{1};
    }

    // Raised by the egg clip.
    void ShootEgg() {
        if (dead) return;
        Bullet* bullet = FireAtShip(eggBullet, *bubblePoint, eggSpeed);
        if (auto* egg = dynamic_cast<EggBullet*>(bullet)) egg->SetUpBulletEgg(eggBurstTime, eggBurstSpeed);
        InGameSound::Instance()->MiniBossShootMedium();
    }

    std::vector<Particles*> pointShooting;   // the tubes' muzzle flashes, in firing order
    Node* bubblePoint = nullptr;
    Particles* fx_bubble = nullptr;   // charges an egg
    std::string flightPath = "MinibossFlightPath";
    float lapTime = 6;   // s
    BulletName aimedBullet = "BossBullet/CoralBullet", bubbleBullet = "BossBullet/BubbleBullet";
    BulletName eggBullet = "BossBullet/EggBullet";
    float aimedSpeed = 8, eggSpeed = 3, eggBurstSpeed = 5;   // units/s
    int bubbleCount = 15;
    int bubbleSpread = 30;   // degrees of direction and percent of speed, either way
    METHODS(ShootEgg)
    REQUIRED_EVENTS(ShootEgg)
    PROPERTIES(MinibossBehavior, pointShooting, bubblePoint, fx_bubble, flightPath, lapTime, aimedBullet, bubbleBullet,
               eggBullet, aimedSpeed, eggSpeed, eggBurstSpeed, bubbleCount, bubbleSpread)
};
COMPONENT(CoralBehavior)
