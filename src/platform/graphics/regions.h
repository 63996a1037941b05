#pragma once

#include "platform/graphics/atlas.h"

namespace engine {

class Component;

// Looks up an atlas region by name, case-insensitively. An unknown name logs an error that names the requester, and
// returns null.
const AtlasRegion* FindRegion(std::string_view name, const Component* requester = nullptr);
// The moving parts of a drawing, back to front.
std::vector<const AtlasRegion*> FindParts(std::string_view drawing);

}   // namespace engine
