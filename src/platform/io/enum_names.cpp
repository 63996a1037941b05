/*
 * Cuts enumerator names out of a function signature and finds a name's index, which is the value's
 * offset from the start of the enum's range.
 */
#include "platform/io/enum_names.h"

#include <algorithm>

namespace engine {

std::vector<std::string_view> enum_names::Split(std::string_view signature) {
    std::vector<std::string_view> names;
    // Keeps what follows the last '<' and drops the closing ">]".
    signature.remove_prefix(signature.rfind('<') + 1);
    signature.remove_suffix(2);
    while (!signature.empty()) {
        size_t end = std::min(signature.find(", "), signature.size());
        std::string_view name = signature.substr(0, end);
        // "Aim::Ship" becomes "Ship". "(Aim)2" becomes an empty entry, which keeps later indices
        // aligned.
        names.push_back(name.front() == '(' ? std::string_view() : name.substr(name.rfind(':') + 1));
        signature.remove_prefix(std::min(end + 2, signature.size()));
    }
    return names;
}

std::optional<int> enum_names::Find(const std::vector<std::string_view>& names, std::string_view name) {
    auto found = std::find(names.begin(), names.end(), name);
    // An empty name would otherwise match the first value without an enumerator.
    if (name.empty() || found == names.end()) return {};
    return static_cast<int>(found - names.begin());
}

}   // namespace engine
