#pragma once

#include "game/ui/singleton_layer.h"

// A popup that the back key, or a button that calls "Dismiss", closes.
template <class Type>
class DismissiblePopup : public SingletonLayer<Type> {
public:
    virtual void Dismiss() { SingletonLayer<Type>::Close(); }

    bool OnBack() override {
        BaseLayer::PlayClick();
        Dismiss();
        return true;
    }

    METHODS(Dismiss)
    PROPERTIES(SingletonLayer<Type>)
};
