#include "battle/game_controller.h"

#include "core/event_dispatcher.h"
#include "enemies/base_enemy.h"
#include "enemies/projectiles/bullet.h"

void GameController::Created() { instance = this; }

void GameController::AddEnemy(BaseEnemy* enemy) { enemies.push_back(enemy); }

void GameController::RemoveEnemy(BaseEnemy* enemy, bool killed, bool) {
    Tweens::StopAll(*enemy->GetNode());
    enemy->Die(killed);
    enemy->GetNode()->SetActive(false);
    if (std::erase(enemies, enemy) && enemies.empty()) PostEvent(EventID::WaveEnd);
}

void GameController::AddEnemyBullet(Bullet* bullet) { enemyBullets.push_back(bullet); }

void GameController::RemoveEnemyBullet(Bullet* bullet) {
    std::erase(enemyBullets, bullet);
    RemoveBullet(bullet);
}

void GameController::RemoveBullet(Bullet* bullet) { bullet->GetNode()->SetActive(false); }

COMPONENT(GameController)
