/*
 * Resolves region names through the atlas of PageCache; a successful FindRegion also requests the
 * region's page, while FindParts only returns the list.
 */
#include "platform/graphics/regions.h"

#include "platform/base/log.h"
#include "platform/graphics/page_cache.h"
#include "platform/scene/node.h"

namespace engine {

const AtlasRegion* FindRegion(std::string_view name, const Component* requester) {
    // An empty name counts as no region, so it gives null without logging an error.
    if (name.empty()) return nullptr;
    const AtlasRegion* found = PageCache::GetAtlas().Find(name);
    if (found) {
        PageCache::Request(found->page);
        return found;
    }
    std::string prefix;
    if (requester) prefix = requester->GetNode()->name + ": " + std::string(requester->ClassName()) + ": ";
    LogError(prefix + "unknown atlas region \"" + std::string(name) + "\"");
    return nullptr;
}

std::vector<const AtlasRegion*> FindParts(std::string_view drawing) { return PageCache::GetAtlas().PartsOf(drawing); }

}   // namespace engine
