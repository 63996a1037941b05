#pragma once

#include "platform/scene/component.h"

// Plays sounds for the animation events of the wave banner and the boss warning.
class WaveTextEvent : public Component {
public:
    void PlayWaveIn();
    void PlayWaveOut();
    void WarningOn();
    void WarningOff();

    METHODS(PlayWaveIn, PlayWaveOut, WarningOn, WarningOff)
    PROPERTIES(Component)
};
