#pragma once

#include "game/ui/singleton_layer.h"

// Asks whether to leave the game. The back key stays.
class QuitPopup : public SingletonLayer<QuitPopup> {
public:
    void Yes();
    void No() { Close(); }
    bool Back() override;

private:
    CALLED(Yes, No)
    AUTHORED(SingletonLayer)
};
