#pragma once

#include <string>
#include <string_view>

namespace engine {

// For people who write templates: each component with the values that can be set, their kinds and defaults, and the
// operations that clips and buttons can call. All of them, or those whose name contains a text.
std::string DescribeComponents(std::string_view part = {});

}   // namespace engine
