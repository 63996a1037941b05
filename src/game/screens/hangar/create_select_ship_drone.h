#pragma once

#include <functional>
#include <string>

// Where players choose their ship. Until that panel is there, the next one of theirs steps forward.
class CreateSelectShipDrone {
public:
    static void Init(const std::function<void()>& chosen);

    // After the last one comes the first.
    static void TakeNextShip();
    // The chosen one, as far as it has evolved.
    static std::string Picture();
};
