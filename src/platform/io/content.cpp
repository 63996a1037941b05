/*
 * Finds a JSON resource by its path without the extension and parses it, turning a missing file or
 * a DataError into a log entry and a null result.
 */
#include "platform/io/content.h"

#include "platform/base/log.h"
#include "platform/io/resources.h"

namespace engine {

Json LoadContent(const std::string& path) {
    std::string file = FindResource(path + ".json").string();
    if (file.empty()) {
        LogError(path + ".json is missing");
        return {};
    }
    try {
        return Json::Load(file);
    } catch (const DataError& error) {
        LogError(error.what());
        return {};
    }
}

}   // namespace engine
