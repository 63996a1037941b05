/*
 * Keeps the figures of a dive and derives the top speed: an initial speed of 4 gives 6.
 */
#include "enemies/dive.h"

void Dive::SetDiveStat(float initialSpeed, float diveTurnRate, float acceleration) {
    this->initialSpeed = initialSpeed;
    this->diveTurnRate = diveTurnRate;
    this->acceleration = acceleration;
    maxSpeed = 1.5f * initialSpeed;
}

void Dive::Action(const Order&) {}

void Dive::SpecialAction() {}

COMPONENT(Dive)
