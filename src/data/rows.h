#pragma once

#include <algorithm>
#include <vector>

// The row at a place, from 0; none if the list is shorter.
template <class Row>
const Row* RowAt(const std::vector<Row>& rows, int index) {
    return index >= 0 && index < static_cast<int>(rows.size()) ? &rows[static_cast<size_t>(index)] : nullptr;
}

// The first row with a value in one of its fields, or none.
template <class Row, class Value>
const Row* FindRow(const std::vector<Row>& rows, Value Row::*field, const Value& value) {
    auto found = std::ranges::find(rows, value, field);
    return found == rows.end() ? nullptr : &*found;
}
