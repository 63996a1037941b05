// Movement of a complete formation: swinging from side to side and swapping slots.

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/waves/wave_controller.h"
#include "game/data/static.h"
#include "platform/base/log.h"
#include "platform/collision/contacts.h"

namespace {

constexpr float fullSpeed = 0.55f;     // units/s, of the swing
constexpr float edgeMargin = 0.4f;     // units kept clear beside the outer column
// With 20 live enemies a swap is tried every 0.5 s, with 2 every 5 s, so a thinned-out formation
// shuffles more slowly.
constexpr float swapTime = 10;         // s, divided by the number of live enemies
constexpr float hoarderPause = 1.5f;   // s
constexpr float changeTime = 1;        // s for one swap
constexpr float searchMargin = 0.5f;   // units beyond the distance of two columns

}   // namespace

// A Swing formation also swaps slots if the wave asks for it and isn't a Stalk wave. A Swap
// formation does so whatever wave.swap says.
void WaveController::StartMoving() {
    bool swings = formation->fMovement == FormationMovement::Swing;
    if (swings) StartSwing(true);
    bool swaps = swings && wave.waveType != WaveType::Stalk && wave.swap;
    if (swaps || formation->fMovement == FormationMovement::Swap) StartSwap(true);
}

// The flag is also the stop signal: with false, the coroutine leaves its loop at the next check
// and puts the container back at the center. Setting it after the start is early enough, because
// Swing waits a second before reading it.
void WaveController::StartSwing(bool start) {
    if (start && !swinging) {
        swing.Stop();   // left over from an earlier wave
        swing = StartCoroutine(Swing());
    }
    swinging = start;
}

// Full speed over the middle half of the range, braking towards both ends.
Coroutine WaveController::Swing() {
    LogDebug("swing");
    co_await RealSeconds{1};
    enemyContainer->SetWorldPosition({});
    // How far the container may move to each side. With 5 columns the outer one stands 2 spacings
    // from the center, so that distance and the margin come off the half width of the screen.
    float range = Static::MaxX() - (formation->columnCount * 0.5f - 0.5f) * formation->spacingX - edgeMargin;
    if (range <= 0) co_return;
    // This equals fullSpeed² / range, which brakes from full speed to about zero over half the
    // range. For a range of 1.1 it is 0.275, and 0.55² - 2 * 0.275 * 0.55 = 0.
    float acceleration = fullSpeed / (range / fullSpeed);
    movingRight = false;
    swingSpeed = fullSpeed;
    while (swinging && !GameController::Instance()->Enemies().empty()) {
        Vec2 position = enemyContainer->WorldPosition();
        float side = movingRight ? 1 : -1;
        position.x += side * swingSpeed * Time::Delta();
        float ahead = position.x * side;   // distance past the center
        // Just after a turn, ahead is about -range, so the other branch speeds the formation up
        // again until it is halfway back to the center.
        if (ahead > range / 2) swingSpeed -= acceleration * Time::Delta();
        else if (ahead < -range / 2) swingSpeed += acceleration * Time::Delta();
        if (ahead > range) movingRight = !movingRight;
        enemyContainer->SetWorldPosition(position);
        co_await NextFrame{};
    }
    // The loop also ends when no enemies are left. Clearing the flag then lets StartSwing start a
    // new swing.
    swinging = false;
    enemyContainer->SetWorldPosition({});
}

// With false, Swap ends after its current turn, while CancelSwap stops it at once. Neither ends
// HoarderSwap, which doesn't read the flag.
void WaveController::StartSwap(bool start) {
    if (start && !swapping) {
        swap = StartCoroutine(Swap());
        const auto& enemies = GameController::Instance()->Enemies();
        auto hoarder = std::ranges::find(enemies, "Hoarder", &BaseEnemy::enemyName);
        if (hoarder != enemies.end()) StartCoroutine(HoarderSwap(*hoarder));
    }
    swapping = start;
}

void WaveController::CancelSwap() {
    swapping = false;
    swap.Stop();
}

Coroutine WaveController::Swap() {
    const auto& enemies = GameController::Instance()->Enemies();
    do {
        // Matters on the first pass, where the next line would divide by zero. Later passes have
        // at least two enemies by the loop condition.
        if (enemies.empty()) co_return;
        co_await Seconds{swapTime / static_cast<float>(enemies.size())};
        std::vector<BaseEnemy*> idle;
        for (BaseEnemy* enemy : enemies) {
            if (enemy->enemyType == EnemyType::Creep && enemy->atEndPoint && enemy->isFree()) idle.push_back(enemy);
        }
        // In a do-while loop, continue goes to the condition, so a turn without idle creeps can
        // still end the loop.
        if (idle.empty()) continue;
        BaseEnemy* enemy = Random::gameplay.Pick(idle);
        if (BaseEnemy* neighbour = FindNeighbour(*enemy)) SwapSlots(enemy, neighbour, false);
    } while (swapping && enemies.size() >= 2);
}

// The hoarder keeps swapping slots and takes no commands meanwhile.
Coroutine WaveController::HoarderSwap(Ref<BaseEnemy> hoarder) {
    hoarder->isDoingSomething = true;
    // The hoarder may have gone or been switched off during the pause, so it is tested again
    // before each swap. The pause is longer than changeTime, so one swap has landed before the
    // next begins.
    while (hoarder && hoarder->IsActiveAndEnabled() && GameController::Instance()->Enemies().size() >= 2) {
        if (BaseEnemy* neighbour = FindNeighbour(*hoarder)) SwapSlots(hoarder, neighbour, true);
        co_await Seconds{hoarderPause};
    }
}

// Returns a random idle neighbour that is in its slot, or null.
BaseEnemy* WaveController::FindNeighbour(const BaseEnemy& enemy) const {
    // Full side of the search box, which reaches half of it each way. With a spacing of 1 that is
    // 0.75 units, enough to overlap the edge of a collider in the next column.
    float size = formation->spacingX + searchMargin;
    std::vector<BaseEnemy*> found;
    for (const Hit& hit : Contacts::OverlapBox(enemy.GetNode()->WorldPosition(), {size, size}, 0, enemyMask)) {
        auto* neighbour = hit.node->Get<BaseEnemy>();
        // The box also finds the enemy itself. Enemies under another parent are skipped because
        // SwapSlots exchanges local positions, which match only within one container.
        if (!neighbour || neighbour == &enemy || neighbour->GetNode()->Parent() != enemyContainer) continue;
        if (neighbour->atEndPoint && neighbour->isFree()) found.push_back(neighbour);
    }
    return found.empty() ? nullptr : Random::gameplay.Pick(found);
}

// Slot ids change on arrival, not at the start. For slots 3 and 4, the first send captures 4 and
// the second can still read 3; assigning at once would give both enemies slot 4.
void WaveController::SwapSlots(BaseEnemy* enemy, BaseEnemy* neighbour, bool staysBusy) {
    auto send = [](BaseEnemy* mover, const BaseEnemy* to, bool staysBusy) {
        mover->isDoingSomething = true;
        auto arrived = [mover = Ref<BaseEnemy>(mover), slotId = to->enemySlot.slotId, staysBusy] {
            mover->isDoingSomething = staysBusy;
            mover->enemySlot.slotId = slotId;
        };
        TweenLocalPosition(mover->GetNode(), to->GetNode()->LocalPosition(), changeTime, {.onComplete = arrived});
    };
    // Only the enemy that began the swap can stay busy after it. The neighbour is released when it
    // arrives.
    send(enemy, neighbour, staysBusy);
    send(neighbour, enemy, false);
}
