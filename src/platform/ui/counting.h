#pragma once

#include "platform/graphics/text.h"

namespace engine {

// Counts a shown number up or down in real time; a tap may Finish it. Long sums take a second.
Tween CountTo(Text* text, int from, int to, std::function<std::string(int)> write, float seconds = 0.6f);

}   // namespace engine
