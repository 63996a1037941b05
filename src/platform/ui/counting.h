#pragma once

#include "platform/graphics/text.h"

namespace engine {

// Counts a displayed number up or down in real time. Finish the tween to skip; use about a second for large amounts.
Tween CountTo(Text* text, int from, int to, std::function<std::string(int)> format, float seconds = 0.6f);

}   // namespace engine
