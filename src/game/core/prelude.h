#pragma once

// Precompiled and included ahead of every game and test source file, so that game code uses engine names unqualified.

#include "platform/engine.h"

using namespace engine;
