#pragma once

#include <functional>
#include <string>

// Ship selection. Until the panel exists, it selects the next owned ship.
class CreateSelectShipDrone {
public:
    static void Init(const std::function<void()>& onSelected);

    // Selects the next owned ship, wrapping around.
    static void SelectNextShip();
    // Returns the sprite name of the selected ship at its current evolution.
    static std::string SelectedShipSprite();
};
