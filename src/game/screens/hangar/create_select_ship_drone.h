#pragma once

#include <functional>
#include <string>

// Ship and drone selection, for the screens that lead to a battle.
class CreateSelectShipDrone {
public:
    // Opens the popup. The callback runs after every change of ship.
    static void Init(const std::function<void()>& onSelected);

    // Selects the next owned ship, wrapping around.
    static void SelectNextShip();
    // Returns the sprite name of the selected ship at its current evolution.
    static std::string SelectedShipSprite();
};
