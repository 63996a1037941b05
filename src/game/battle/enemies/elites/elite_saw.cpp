#include "game/battle/enemies/elites/elite_saw.h"

void EliteSaw::AddSawBullet(EliteSawBullet* blade) {
    std::erase_if(listBullet, [](const Ref<EliteSawBullet>& other) { return !other; });
    listBullet.emplace_back(blade);
}

void EliteSaw::Die(bool killed) {
    GunnerElite::Die(killed);
    for (EliteSawBullet* blade : std::exchange(listBullet, {})) {
        if (blade) blade->HitEnemy(nullptr);
    }
}

void EliteSawBullet::FixedUpdate() {
    GetNode()->SetLocalRotation(GetNode()->LocalRotation() + rotateSpeed * Time::step);
    Bullet::FixedUpdate();
}

COMPONENT(EliteSaw)
COMPONENT(EliteSawBullet)
