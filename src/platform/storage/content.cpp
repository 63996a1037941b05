/*
 * Resolves a content path to its .json resource and parses it. A missing or unparsable file is
 * logged and yields an empty Json.
 */
#include "platform/storage/content.h"

#include "platform/log.h"
#include "platform/storage/resources.h"

Json LoadContent(const std::string& path) {
    std::string file = FindResource(path + ".json").string();
    if (file.empty()) {
        LogFault(path + ".json is missing");
        return {};
    }
    try {
        return Json::Load(file);
    } catch (const DataFault& fault) {
        LogFault(fault.what());
        return {};
    }
}
