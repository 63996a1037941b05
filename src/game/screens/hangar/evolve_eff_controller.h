#pragma once

#include "game/screens/hangar/craft.h"
#include "game/ui/singleton_layer.h"
#include "platform/graphics/particles.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"

// Celebrates an unlocked or evolved craft. It only shows the change, which has been paid and saved already.
class EvolveEffController : public SingletonLayer<EvolveEffController> {
public:
    // Takes the craft after the change; one in its first form has just been unlocked.
    void ShowPopup(const Craft& craft);
    void Continue();   // ignored until the animation has ended
    bool OnBack() override;

private:
    Coroutine Celebrate(Craft craft);
    Tween GatherPieces(ITEM_NAME piece);
    void Reveal(const Craft& craft);

    Sprite* portrait = nullptr;
    Visual *rays = nullptr, *flash = nullptr;
    Text *title = nullptr, *craftName = nullptr;
    Node *pieces = nullptr, *revealed = nullptr, *objBtnConti = nullptr;
    bool canClose = false;
    METHODS(Continue)
    PROPERTIES(SingletonLayer, portrait, rays, flash, title, craftName, pieces, revealed, objBtnConti)
};
