/*
 * Holds only the COMPONENT entry for CoroutineRunner, which adds no methods.
 */
#include "game/core/coroutine_runner.h"

COMPONENT(CoroutineRunner)   // dormant
