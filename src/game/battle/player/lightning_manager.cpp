#include "game/battle/player/lightning_manager.h"

#include "game/battle/player/lightning.h"
#include "game/battle/pooling.h"

void LightningManager::ChainLightning(Node* source, Node* target, int strikeTimes, bool hitBullet) {
    StartCoroutine(Strike(source, target, strikeTimes, hitBullet));
}

Coroutine LightningManager::Strike(Ref<Node> source, Ref<Node> target, int strikeTimes, bool hitBullet) {
    LayerMask layers = enemyMask;
    if (hitBullet) layers.bits |= bulletMask.bits;
    float damage = lightningDamage;
    std::vector<Ref<Node>> struck;
    Lightning::Endpoint from(source), to(target);
    for (int strike = 1;; ++strike) {
        auto* lightning = Pooling::Instance().SpawnObject(lightningName, "Bullets/")->Get<Lightning>();
        lightning->SetDamage(damage);
        lightning->StrikeOne(from, to);
        struck.push_back(to.node);
        if (strike == strikeTimes) co_return;
        co_await Seconds(strikeDelay);

        Node* next = Lightning::NextTarget(to.position, chainRange, layers, struck);
        if (!next) co_return;
        if (strike == 1) damage /= 2;
        from = to;
        to = next;
    }
}

COMPONENT(LightningManager)
