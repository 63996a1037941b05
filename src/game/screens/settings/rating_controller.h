#pragma once

#include "game/ui/singleton_layer.h"

// Asks for a rating of up to five stars. Five stars open the store page.
class RatingController : public SingletonLayer<RatingController> {
public:
    void ChoiceRate(int numberStar);   // only the first choice counts
    void CloseOnClick() { Close(); }

    void OnEnable() override;
    bool OnBack() override;

private:
    Coroutine ShowPopupThank();

    bool selected = false;
    Node* ratingPanel = nullptr;
    Node* thankPanel = nullptr;
    Node* listSelectRate = nullptr;   // one child per star, whose first child is the lit sprite
    METHODS(ChoiceRate, CloseOnClick)
    PROPERTIES(SingletonLayer<RatingController>, ratingPanel, thankPanel, listSelectRate)
};
