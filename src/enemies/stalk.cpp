/*
 * Defines the Stalk component, whose Action leaves orders without effect.
 */
#include "enemies/stalk.h"

void Stalk::Action(const Order&) {}

COMPONENT(Stalk)
