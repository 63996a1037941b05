#pragma once

#include "game/ui/singleton_layer.h"

// Asks whether to quit the game. The back key means no.
class QuitPopup : public SingletonLayer<QuitPopup> {
public:
    void Yes();
    void No() { Close(); }
    bool OnBack() override;

private:
    METHODS(Yes, No)
    PROPERTIES(SingletonLayer)
};
