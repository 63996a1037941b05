#pragma once

#include "game/core/singleton.h"

// Runs coroutines for objects that aren't components. They keep running across scene changes:
//
//     CoroutineHandle download = CoroutineRunner::Instance().StartCoroutine(Download());
class CoroutineRunner : public TSingleton<CoroutineRunner> {
    PROPERTIES(TSingleton<CoroutineRunner>)
};
