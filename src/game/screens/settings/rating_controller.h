#pragma once

#include "game/ui/singleton_layer.h"

// Asks for a rating of up to five stars. Whoever gives all five is led to the store.
class RatingController : public SingletonLayer<RatingController> {
public:
    void ChoiceRate(int numberStar);   // the first one counts
    void CloseOnClick() { Close(); }

    void Enabled() override;
    bool Back() override;

private:
    Routine ShowPopupThank();

    bool selected = false;
    Node* ratingPanel = nullptr;
    Node* thankPanel = nullptr;
    Node* listSelectRate = nullptr;   // its children are the stars, and their first child is what lights up
    CALLED(ChoiceRate, CloseOnClick)
    AUTHORED(SingletonLayer<RatingController>, ratingPanel, thankPanel, listSelectRate)
};
