/*
 * Derives an int id from clock milliseconds; values recur after about 11.6 days.
 */
#include "game/core/id_generator.h"

#include "platform/base/clock.h"

int IDGenerator::IntIdGenerator() { return static_cast<int>(Clock::Milliseconds() % 1'000'000'000); }
