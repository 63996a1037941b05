#pragma once

#include <algorithm>
#include <functional>

// The first record of a list whose field has a value; none if there is none.
template <class List, class Field, class Value>
auto* FindIn(List& list, Field field, const Value& value) {
    auto found = std::ranges::find(list, value, field);
    return found == list.end() ? nullptr : &*found;
}

// The same, or a new record at the end of the list.
template <class List, class Field, class Value>
auto& FindOrAdd(List& list, Field field, const Value& value) {
    if (auto* found = FindIn(list, field, value)) return *found;
    auto& added = list.emplace_back();
    std::invoke(field, added) = value;
    return added;
}
