#pragma once

#include "platform/scene/component.h"

// Lets the clips of the wave banner and the boss warning sound.
class WaveTextEvent : public Component {
public:
    void PlayWaveIn();
    void PlayWaveOut();
    void WarningOn();
    void WarningOff();

    CALLED(PlayWaveIn, PlayWaveOut, WarningOn, WarningOff)
    AUTHORED(Component)
};
