#include "platform/io/content.h"

#include "platform/base/log.h"
#include "platform/io/resources.h"

namespace engine {

Json LoadContent(const std::string& path) {
    std::string file = FindResource(path + ".json").string();
    if (file.empty()) {
        LogFault(path + ".json is missing");
        return {};
    }
    try {
        return Json::Load(file);
    } catch (const DataFault& error) {
        LogFault(error.what());
        return {};
    }
}

}   // namespace engine
