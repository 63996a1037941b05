// Menu components without behaviour, which prefabs may carry as markers. None is in use.

#include "platform/scene/node.h"

// Marks a listener of the back key. LayerManager is what dispatches the key.
class BackController : public Component {
    PROPERTIES(Component)
};
COMPONENT(BackController)   // dormant

// Marks a tab that slides.
class SlidingTab : public Component {
    PROPERTIES(Component)
};
COMPONENT(SlidingTab)   // dormant

// Marks the button of a level.
class ItemBtnLevel : public Component {
    std::string idLevel;
    PROPERTIES(Component, idLevel)
};
COMPONENT(ItemBtnLevel)   // dormant
