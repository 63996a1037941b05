#pragma once

#include "platform/graphics/atlas.h"

namespace engine {

class Component;

// The game's pictures by name, without regard to case. An unknown one is told in the log with who asked for it.
const Picture* FindPicture(std::string_view name, const Component* asker = nullptr);
// The moving parts of a drawing, from the back to the front.
std::vector<const Picture*> FindParts(std::string_view drawing);

}   // namespace engine
