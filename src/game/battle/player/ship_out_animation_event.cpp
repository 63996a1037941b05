#include "game/core/in_game_sound.h"
#include "platform/scene/component.h"

// Plays the sounds for the animation events of a ship's fly-out clip.
class ShipOutAnimationEvent : public Component {
    void EngineCharge(const std::string&) {
        if (auto* sound = InGameSound::Instance()) sound->ShipEngineWarp();
    }
    void FlyOut(const std::string&) {
        if (auto* sound = InGameSound::Instance()) sound->ShipWarpFlight();
    }
    METHODS(EngineCharge, FlyOut)
    PROPERTIES(Component)
};

COMPONENT(ShipOutAnimationEvent)
