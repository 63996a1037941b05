#pragma once

#include <string>
#include <string_view>

namespace engine {

// A reference for prefab authors: lists each component whose name contains `filter`, with its properties, their types
// and defaults, and the methods that clips and buttons can call.
std::string DescribeComponents(std::string_view filter = {});

}   // namespace engine
