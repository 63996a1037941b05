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
    panel->alpha = 0;
    panel->GetNode()->SetActive(true);
    return AlphaTo(panel, 1, fadeIn, {.ease = Ease::Linear, .realTime = true});
}

}   // namespace

void Tutorial::Started() {
    RegisterListener(*this, EventID::ShipInPosition, &Tutorial::OnShipInPosition);
    RegisterListener(*this, EventID::EnemyInFormation, &Tutorial::OnEnemyInFormation);
}

// Touches on a button don't count.
void Tutorial::Frame() {
    if (std::ranges::none_of(Touch::Fingers(), [](const Finger& finger) { return finger.holder == nullptr; })) return;
    if (std::exchange(showPointer, false)) Start(HidePointer());
    if (std::exchange(showKillEnemy, false)) Start(HideKillEnemyPanel());
}

Routine Tutorial::ShowPointer() {
    co_await Appear(pointerCanvas);
    showPointer = true;
    GameController::Instance()->playerShip->moveAble = true;
}

Routine Tutorial::HidePointer() {
    co_await AlphaTo(pointerCanvas, 0, fadeOut, {.ease = Ease::Linear});
    pointerCanvas->GetNode()->SetActive(false);
    GameController::Instance()->StartLevel();
    HandOver();
}

Routine Tutorial::ShowKillEnemyPanel() {
    co_await Appear(killAllEnemy);
    showKillEnemy = true;
}

Routine Tutorial::HideKillEnemyPanel() {
    co_await FadeTo(killAllEnemy, 0, fadeOut);
    killAllEnemy->GetNode()->SetActive(false);
    WaveController::Instance()->FormationPhaseTwo();
    HandOver();
}

void Tutorial::HandOver() {
    auto* battle = GameController::Instance();
    battle->playerShip->invulnerable = false;
    battle->playerShip->ShipRevive();
    battle->playerShip->ShipShoot();
    battle->StartWaveTimer();
    battle->showTutorial = false;
    PlayerPrefsC::SetInt("ShowTutorial", 0);
}
