#include "platform/graphics/pictures.h"

#include "platform/log.h"
#include "platform/scene/node.h"
#include "platform/storage/resources.h"

namespace {

const Atlas& All() {
    static const Atlas atlas = [] {
        try {
            return Atlas(FindResource("Art/Battle.atlas").parent_path());
        } catch (const DataFault& fault) {
            LogFault(fault.what());
            return Atlas();
        }
    }();
    return atlas;
}

}   // namespace

const Picture* FindPicture(std::string_view name, const Component* asker) {
    if (name.empty()) return nullptr;
    const Picture* found = All().Find(name);
    if (!found) {
        std::string who = asker ? asker->GetNode()->name + "." + std::string(asker->ClassName()) + ": " : "";
        LogFault(who + "there is no picture \"" + std::string(name) + "\"");
    }
    return found;
}
