#pragma once

#include "game/ui/singleton_layer.h"

// Asks for a rating of up to five stars. Five stars open the store page.
class RatingController : public SingletonLayer<RatingController> {
public:
    void ChoiceRate(int numberStar);   // only the first choice counts
    void CloseOnClick() { Close(); }

    void Enabled() override;
    bool Back() override;

private:
    Routine ShowPopupThank();

    bool selected = false;
    Node* ratingPanel = nullptr;
    Node* thankPanel = nullptr;
    Node* listSelectRate = nullptr;   // one child per star, whose first child is the lit sprite
    CALLED(ChoiceRate, CloseOnClick)
    AUTHORED(SingletonLayer<RatingController>, ratingPanel, thankPanel, listSelectRate)
};
