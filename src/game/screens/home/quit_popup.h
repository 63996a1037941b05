#pragma once

#include "game/ui/dismissible_popup.h"

// Asks whether to quit the game. The back key means no.
class QuitPopup : public DismissiblePopup<QuitPopup> {
public:
    void Yes();

private:
    METHODS(Yes)
    PROPERTIES(DismissiblePopup)
};
