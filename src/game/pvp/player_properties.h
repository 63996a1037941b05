#pragma once

#include "backend/protocol.h"

// Turns a record into a room's property table and back. The record lists its keys once, for both directions:
//
//     template <class Visitor>
//     void VisitKeys(Visitor visit) { visit("PlayerScore", score); }

template <class Properties>
Json ToPropertyTable(Properties& properties) {
    Json table = Json::MakeObject();
    properties.VisitKeys([&](const char* key, const auto& value) { table.Set(key, WriteValue(value)); });
    return table;
}

// A missing key leaves its field as it is, and so does a const field. The merge stops at the first invalid value.
template <class Properties>
void MergePropertyTable(const Json& table, Properties& properties) {
    bool isValid = true;
    properties.VisitKeys([&]<class Value>(const char* key, Value& field) {
        if constexpr (!std::is_const_v<Value>) {
            const Json* received = table.Find(key);
            if (!received || !isValid) return;
            Value value{};
            isValid = !protocol::Read(*received, value);
            if (isValid) field = std::move(value);
        }
    });
}
