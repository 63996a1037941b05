#pragma once

#include "game/battle/enemies/elites/elite.h"

// An elite with a cannon for heavy shots, which an animation clip can start.
class GunnerElite : public Elite {
public:
    // One heavy shot, or repeated ones.
    Coroutine BigShot();
    Coroutine BigShots();

private:
    Node* shootPoint = nullptr;
    METHODS(BigShot, BigShots)
    PROPERTIES(Elite, shootPoint)
};
