#pragma once

#include <algorithm>
#include <vector>

// The row at a place, from 0; none if the list is shorter.
template <class Row>
const Row* RowAt(const std::vector<Row>& rows, int index) {
    return index >= 0 && index < static_cast<int>(rows.size()) ? &rows[static_cast<size_t>(index)] : nullptr;
}

// The first row with a value in one of its fields, or none.
template <class List, class Row, class Field, class Value>
auto* FindRow(List& rows, Field Row::*field, const Value& value) {
    auto found = std::ranges::find(rows, value, field);
    return found == rows.end() ? nullptr : &*found;
}

// The same, or a new row at the end.
template <class Row, class Field, class Value>
Row& FindOrAdd(std::vector<Row>& rows, Field Row::*field, const Value& value) {
    if (Row* found = FindRow(rows, field, value)) return *found;
    rows.emplace_back().*field = value;
    return rows.back();
}
