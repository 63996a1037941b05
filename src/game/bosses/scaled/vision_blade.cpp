#include "game/bosses/scaled/vision_blade.h"

#include "game/battle/modes/game_controller.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"

namespace {

constexpr int fallCount = 3;
constexpr float beyondEdge = 2;                        // units, where a fall starts and ends
constexpr float warningWidth = 0.9f;                   // units
constexpr float returnTime = 1, recallTime = 0.25f;    // s, after the last fall and at a phase's end
constexpr float catchFade = 0.5f, cancelFade = 0.3f;   // s

}   // namespace

void VisionBlade::OnSpawn() {
    bladeReady = isInHand = true;
    parentSprite->SetEnabled(true);
}

void VisionBlade::BladePrepairtoThrow(float time) {
    bladeReady = false;
    bladeTrail->SetActive(true);
    Glowing(true, time);
}

void VisionBlade::Throw(float speed) {
    if (bladeReady || !isInHand) return;   // the charge was cancelled, or it is already out
    isInHand = false;
    GetNode()->SetParent(nullptr);
    parentSprite->SetEnabled(false);
    bladeHeadHeat->SetActive(true);
    StartCoroutine(Fall(speed));
}

Coroutine VisionBlade::Fall(float speed) {
    for (int fall = 0; fall < fallCount; ++fall) {
        if (fall > 0) JumpAboveScreen(GameController::ShipPosition().x);
        const Vec2 from = GetNode()->WorldPosition(), to{from.x, Static::MinY() - beyondEdge};
        const float time = Static::DurationFromSpeed(from, to, speed);
        if (fall > 0) warning->Warn(from, to, warningWidth, time);
        InGameSound::Instance()->BossClawThrough();
        edge->SetEnabled(true);
        co_await TweenWorldPosition(GetNode(), to, time, {.ease = Ease::Linear});
        edge->SetEnabled(false);   // or its swept collider would hit everything on the way up
    }
    JumpAboveScreen(holder->WorldPosition().x);
    co_await ReturnToHand(returnTime);
}

void VisionBlade::JumpAboveScreen(float x) {
    GetNode()->SetWorldPosition({x, Static::MaxY() + beyondEdge});
    trail->Clear();
}

Coroutine VisionBlade::ReturnToHand(float seconds) {
    GetNode()->SetParent(holder);
    co_await TweenLocalPosition(GetNode(), {}, seconds);
    Settle(catchFade);
    if (onCatch) onCatch();
}

void VisionBlade::TurnBack() {
    if (isInHand) return Settle(cancelFade);
    StopCoroutines();
    Tweens::StopAll(*GetNode());
    edge->SetEnabled(false);
    warning->GetNode()->SetActive(false);
    bladeHeadHeat->SetActive(false);
    StartCoroutine(ReturnToHand(recallTime));
}

void VisionBlade::Settle(float fadeTime) {
    bladeReady = isInHand = true;
    parentSprite->SetEnabled(true);
    bladeTrail->SetActive(false);
    bladeHeadHeat->SetActive(false);
    Glowing(false, fadeTime);
}

void VisionBlade::Glowing(bool on, float time) {
    glow.Stop();
    glow = TweenAlpha(mySprite, on ? 1 : 0, time, {.ease = Ease::Linear});
}

COMPONENT(VisionBlade)
