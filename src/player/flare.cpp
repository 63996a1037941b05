#include "player/flare.h"

void Flare::FlareExplode() {}

void Flare::Created() {}

COMPONENT(Flare)
