#pragma once

#include <string>

#include "platform/io/record.h"

namespace engine {

// Loads a JSON file from Resources/; `path` omits ".json". Logs an error and returns null if the file is missing or
// malformed.
Json LoadContent(const std::string& path);

// Loads the file into a record. Unknown keys are errors too, to catch typos.
template <Record Type>
void LoadContent(const std::string& path, Type& record) {
    Json content = LoadContent(path);
    if (content.IsNull()) return;
    Reader reader(path, Reader::Unknown::Error);
    ReadValue(content, record, reader);
}

}   // namespace engine
