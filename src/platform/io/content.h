#pragma once

#include <string>

#include "platform/io/record.h"

namespace engine {

// What a designer wrote below Resources/, by its path without ".json". Missing or broken content is a fault in the log
// and an empty tree.
Json LoadContent(const std::string& path);

// The same as a record. Keys that it doesn't know are faults too: nobody else would notice a slip of the pen.
template <Record Type>
void LoadContent(const std::string& path, Type& record) {
    Json content = LoadContent(path);
    if (content.IsNone()) return;
    Reader reader(path, Reader::Unknown::Fault);
    ReadValue(content, record, reader);
}

}   // namespace engine
