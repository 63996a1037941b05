#pragma once

#include "game/ui/singleton_layer.h"

// Asks whether to quit the game. The back key means no.
class QuitPopup : public SingletonLayer<QuitPopup> {
public:
    void Yes();
    void No() { Close(); }
    bool Back() override;

private:
    CALLED(Yes, No)
    AUTHORED(SingletonLayer)
};
