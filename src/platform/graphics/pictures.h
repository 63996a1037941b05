#pragma once

#include "platform/graphics/atlas.h"

namespace engine {

class Component;

// Looks up an atlas region by name, case-insensitively. An unknown name logs an error that names the requester, and
// returns null.
const Picture* FindPicture(std::string_view name, const Component* requester = nullptr);
// The moving parts of a drawing, back to front.
std::vector<const Picture*> FindParts(std::string_view drawing);

}   // namespace engine
