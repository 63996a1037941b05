/*
 * Counts a timer down, storing negative infinity at the end so that expiry is reported once.
 */
#include "game/core/ulvo.h"

#include "platform/scene/time.h"

int Ulvo::ManualCoutdown(float& value, float manualTime) {
    if (value == StopValue) return -1;
    value -= manualTime > 0 ? 0.1f : Time::Delta();
    if (value > 0) return 0;
    value = StopValue;
    return 1;
}
