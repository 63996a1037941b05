#pragma once

#include "game/screens/home/ui_navigator_controller.h"
#include "game/ui/singleton_layer.h"

// A screen below the tab bar, from which the back key leads home.
template <class Type>
class TabScreen : public SingletonLayer<Type> {
public:
    bool OnBack() override {
        BaseLayer::PlayClick();
        UINavigatorController::Instance()->SwitchTab(TAB_TYPE::TAB_PLAY);
        return true;
    }

    PROPERTIES(SingletonLayer<Type>)
};
