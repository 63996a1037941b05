#pragma once

#include "game/ui/dismissible_popup.h"

// Asks for a rating of up to five stars. Five stars open the store page.
class RatingController : public DismissiblePopup<RatingController> {
public:
    void ChoiceRate(int numberStar);   // only the first choice counts

    void OnEnable() override;

private:
    Coroutine ShowPopupThank();

    bool selected = false;
    Node* ratingPanel = nullptr;
    Node* thankPanel = nullptr;
    Node* listSelectRate = nullptr;   // one child per star, whose first child is the lit sprite
    METHODS(ChoiceRate)
    PROPERTIES(DismissiblePopup, ratingPanel, thankPanel, listSelectRate)
};
