/*
 * Takes two panels along the same path: an event starts a fade-in, its end sets a flag, and Update
 * turns a touch into a fade-out. After that the first panel starts the level and the second starts
 * the formation's next phase. Both end in GiveControl, which makes the ship vulnerable and lets it
 * shoot.
 */
#include "game/battle/hud/tutorial.h"

#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/waves/wave_controller.h"
#include "game/core/event_dispatcher.h"
#include "game/core/player_prefs_c.h"
#include "platform/input/touch.h"

COMPONENT(Tutorial)

namespace {

// s
constexpr float fadeIn = 1;
constexpr float fadeOut = 0.5f;

Tween Appear(FadingGroup* panel) {
    // Set before the node is activated, so the panel doesn't flash up at full strength.
    panel->alpha = 0;
    panel->GetNode()->SetActive(true);
    return TweenAlpha(panel, 1, fadeIn, {.ease = Ease::Linear, .realTime = true});
}

}   // namespace

void Tutorial::Start() {
    RegisterListener(*this, EventID::ShipInPosition, &Tutorial::OnShipInPosition);
    RegisterListener(*this, EventID::EnemyInFormation, &Tutorial::OnEnemyInFormation);
}

// Touches on a button don't count.
void Tutorial::Update() {
    // With no fingers down none_of is true as well, so this also returns when nothing is touched.
    if (std::ranges::none_of(Touch::Fingers(), [](const Finger& finger) { return finger.owner == nullptr; })) return;
    // Clears the flag at once, because a finger held down is seen again in the next frame.
    if (std::exchange(showPointer, false)) StartCoroutine(HidePointer());
    if (std::exchange(showKillEnemy, false)) StartCoroutine(HideKillEnemyPanel());
}

Coroutine Tutorial::ShowPointer() {
    co_await Appear(pointerCanvas);
    // Set after the fade, so a touch that ends earlier does nothing, but a finger still down
    // counts.
    showPointer = true;
    GameController::Instance()->playerShip->moveAble = true;
}

Coroutine Tutorial::HidePointer() {
    co_await TweenAlpha(pointerCanvas, 0, fadeOut, {.ease = Ease::Linear});
    pointerCanvas->GetNode()->SetActive(false);
    GameController::Instance()->StartLevel();
    GiveControl();
}

Coroutine Tutorial::ShowKillEnemyPanel() {
    co_await Appear(killAllEnemy);
    showKillEnemy = true;
}

Coroutine Tutorial::HideKillEnemyPanel() {
    co_await FadeTo(killAllEnemy, 0, fadeOut);
    killAllEnemy->GetNode()->SetActive(false);
    WaveController::Instance()->FormationPhaseTwo();
    GiveControl();
}

void Tutorial::GiveControl() {
    auto* battle = GameController::Instance();
    battle->playerShip->invulnerable = false;
    battle->playerShip->ShipRevive();
    battle->playerShip->ShipShoot();
    battle->StartWaveTimer();
    battle->showTutorial = false;
    PlayerPrefsC::SetInt("ShowTutorial", 0);
}
