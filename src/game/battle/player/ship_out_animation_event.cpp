#include "game/core/in_game_sound.h"
#include "platform/scene/component.h"

// The sounds that a ship's fly-out clip asks for.
class ShipOutAnimationEvent : public Component {
    void EngineCharge(const std::string&) {
        if (auto* sound = InGameSound::Instance()) sound->ShipEngineWarp();
    }
    void FlyOut(const std::string&) {
        if (auto* sound = InGameSound::Instance()) sound->ShipWarpFlight();
    }
    CALLED(EngineCharge, FlyOut)
    AUTHORED(Component)
};

COMPONENT(ShipOutAnimationEvent)
