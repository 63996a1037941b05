#pragma once

#include "platform/scene/component.h"

class BaseEnemy;
class Bullet;
class ShipController;

// The battle: who lives, what flies, what has been won.
class GameController : public Component {
public:
    // That of the current scene; none in the menus.
    static GameController* Instance() { return instance; }

    ShipController* playerShip = nullptr;
    Node* shipTransform = nullptr;
    Node* ShipTransform() const { return shipTransform; }

    std::vector<BaseEnemy*> enemies;     // that live, in the order in which they came
    std::vector<Bullet*> enemyBullets;   // in flight
    bool hoarderVanished = false;

    void AddEnemy(BaseEnemy* enemy);
    // The only way out of the battle. A killed one leaves its gold and perhaps a pickup behind.
    void RemoveEnemy(BaseEnemy* enemy, bool killed, bool checkMove);
    void AddEnemyBullet(Bullet* bullet);
    void RemoveEnemyBullet(Bullet* bullet);
    void RemoveBullet(Bullet* bullet);

    void Created() override;

private:
    static inline Ref<GameController> instance;
    AUTHORED(Component, shipTransform)
};
