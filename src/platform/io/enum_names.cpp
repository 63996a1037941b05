#include "platform/io/enum_names.h"

#include <algorithm>

namespace engine {

std::vector<std::string_view> enum_names::Split(std::string_view written) {
    std::vector<std::string_view> names;
    written.remove_prefix(written.rfind('<') + 1);
    written.remove_suffix(2);
    while (!written.empty()) {
        size_t end = std::min(written.find(", "), written.size());
        std::string_view name = written.substr(0, end);
        names.push_back(name.front() == '(' ? std::string_view() : name.substr(name.rfind(':') + 1));
        written.remove_prefix(std::min(end + 2, written.size()));
    }
    return names;
}

std::optional<int> enum_names::Find(const std::vector<std::string_view>& names, std::string_view name) {
    auto found = std::find(names.begin(), names.end(), name);
    if (name.empty() || found == names.end()) return {};
    return static_cast<int>(found - names.begin());
}

}   // namespace engine
