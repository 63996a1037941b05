/*
 * Resolves picture names through Pages; a successful FindPicture also passes the picture's page to
 * Pages::Want, while FindParts only returns the list.
 */
#include "platform/graphics/pictures.h"

#include "platform/base/log.h"
#include "platform/graphics/pages.h"
#include "platform/scene/node.h"

namespace engine {

const Picture* FindPicture(std::string_view name, const Component* requester) {
    // An empty name counts as no picture, so it gives null without logging a fault.
    if (name.empty()) return nullptr;
    const Picture* found = Pages::All().Find(name);
    if (found) {
        Pages::Want(found->page);
        return found;
    }
    std::string prefix;
    if (requester) prefix = requester->GetNode()->name + ": " + std::string(requester->ClassName()) + ": ";
    LogFault(prefix + "unknown atlas region \"" + std::string(name) + "\"");
    return nullptr;
}

std::vector<const Picture*> FindParts(std::string_view drawing) { return Pages::All().PartsOf(drawing); }

}   // namespace engine
