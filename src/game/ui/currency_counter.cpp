/*
 * Shows a balance and animates larger gains: Show decides between writing at once and starting
 * CountUp, and both end in Write, which keeps `shown` equal to the label.
 */
#include "game/ui/currency_counter.h"

#include "game/data/static.h"

namespace {

constexpr int minCountedGain = 25;
constexpr int steps = 5;
constexpr float stepTime = 0.05f;   // s

void Pulse(Node* node, float scale, float seconds) {
    Tweens::StopAll(*node);
    node->SetLocalScale(scale);
    TweenLocalScale(node, 1, seconds, {.realTime = true});
}

}   // namespace

void CurrencyCounter::Show(int amount) {
    // A repeated amount must not restart a running count, but a count that was cut short goes on
    // from `shown`.
    if (shown && amount == target && (counting.IsRunning() || *shown == amount)) return;
    target = amount;
    counting.Stop();
    if (shown && amount - *shown >= minCountedGain) counting = StartCoroutine(CountUp());
    if (!counting.IsRunning()) Write(amount);
}

Coroutine CurrencyCounter::CountUp() {
    effect->SetActive(false);   // restarts the particles
    effect->SetActive(true);
    Pulse(icon, 1.35f, steps * stepTime);
    for (int stepsLeft = steps; stepsLeft > 0; --stepsLeft) {
        // Dividing by the steps left spreads the rounding and ends exactly on the target: 100 to
        // 127 gives 105, 110, 115, 121, 127.
        Write(*shown + (target - *shown) / stepsLeft);
        Pulse(label->GetNode(), 1.1f, stepTime);
        co_await RealSeconds(stepTime);
    }
}

void CurrencyCounter::Write(int amount) {
    shown = amount;
    label->text = Static::FormatNumberAddChar(amount, ",", limit);
}

COMPONENT(CurrencyCounter)
