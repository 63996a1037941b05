#pragma once

#include <algorithm>
#include <vector>

// Returns null if the index is out of range.
template <class Row>
const Row* RowAt(const std::vector<Row>& rows, int index) {
    return index >= 0 && index < static_cast<int>(rows.size()) ? &rows[static_cast<size_t>(index)] : nullptr;
}

// Returns the first row whose `field` equals `value`, or null.
template <class List, class Row, class Field, class Value>
auto* FindRow(List& rows, Field Row::*field, const Value& value) {
    auto found = std::ranges::find(rows, value, field);
    return found == rows.end() ? nullptr : &*found;
}

// Like FindRow, but appends a new row if there is no match.
template <class Row, class Field, class Value>
Row& FindOrAdd(std::vector<Row>& rows, Field Row::*field, const Value& value) {
    if (Row* found = FindRow(rows, field, value)) return *found;
    rows.emplace_back().*field = value;
    return rows.back();
}
