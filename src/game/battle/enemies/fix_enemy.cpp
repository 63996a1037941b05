#include "game/core/references.h"
#include "platform/animation/animator.h"
#include "platform/graphics/sprite.h"
#include "platform/scene/node.h"
#include "platform/scene/prefab.h"

// Marks a model that FixEnemy has given a head.
class FixSprite : public Component {
    PROPERTIES(Component)
};

// Authoring aid: attaches a head prefab beside each model below it that shows the matching picture.
class FixEnemy : public Component {
    struct Head {
        SpriteName picture;
        EnemyName prefab;
        RECORD(picture, prefab)
    };

    void Fix();

    std::vector<Head> heads;
    METHODS(Fix)
    PROPERTIES(Component, heads)
};

void FixEnemy::Fix() {
    for (Animator* animator : GetNode()->GetAllInChildren<Animator>()) {
        Node* model = animator->GetNode();
        const std::vector<Sprite*> sprites = model->GetAllInChildren<Sprite>();
        for (const Head& head : heads) {
            auto showsHead = [&](const Sprite* sprite) { return sprite->PictureName() == head.picture; };
            if (std::ranges::none_of(sprites, showsHead)) continue;
            Instantiate(head.prefab.Path(), model->Parent())->SetLocalPosition({});
            model->GetOrAdd<FixSprite>();
        }
    }
}

COMPONENT(FixSprite)   // dormant
COMPONENT(FixEnemy)    // dormant
