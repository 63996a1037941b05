#pragma once

#include <array>
#include <map>
#include <string>
#include <type_traits>
#include <vector>

#include "platform/base/math.h"
#include "platform/io/json.h"

// A number, or a string that begins with one.
double NumberOf(const Json& from);

// A level-design record lists its short JSON keys once, for both reading and writing:
//
//     void DropItem::VisitKeys(DesignKeys& key) {
//         key("id", itemId);
//         key("dr", itemDropRate);
//     }
//
// Reading is lenient: a missing value becomes 0, false or empty, and numbers may be given as strings.
void ReadDesign(const Json& from, int& value);
void ReadDesign(const Json& from, float& value);
void ReadDesign(const Json& from, std::string& value);
void ReadDesign(const Json& from, bool& value);   // any number, even 0, reads as true
void ReadDesign(const Json& from, Vec2& value);   // [x, y]

inline Json WriteDesign(int value) { return value; }
inline Json WriteDesign(float value) { return value; }
inline Json WriteDesign(const std::string& value) { return value; }
inline Json WriteDesign(bool value) { return value; }
Json WriteDesign(Vec2 value);

template <class Enum>
    requires std::is_enum_v<Enum>
void ReadDesign(const Json& from, Enum& value);
template <class Enum>
    requires std::is_enum_v<Enum>
Json WriteDesign(Enum value);
template <class Item>
void ReadDesign(const Json& from, std::vector<Item>& values);
template <class Item>
Json WriteDesign(const std::vector<Item>& values);
// Missing elements become 0; extra ones are ignored.
template <class Item, size_t size>
void ReadDesign(const Json& from, std::array<Item, size>& values);
template <class Item, size_t size>
Json WriteDesign(const std::array<Item, size>& values);
// A list of [key, value] pairs. The first of duplicate keys wins.
template <class Key, class Item>
void ReadDesign(const Json& from, std::map<Key, Item>& values);
template <class Key, class Item>
Json WriteDesign(const std::map<Key, Item>& values);

class DesignKeys {
public:
    explicit DesignKeys(const Json& from) : from(&from) {}
    explicit DesignKeys(Json* to) : to(to) {}

    bool IsReading() const { return from != nullptr; }

    template <class Value>
    void operator()(const char* key, Value& value) {
        if (from) ReadDesign((*from)[key], value);
        else to->Set(key, WriteDesign(value));
    }

    // Uses the fallback if the key is missing.
    template <class Value>
    void operator()(const char* key, Value& value, std::type_identity_t<Value> fallback) {
        if (from && (*from)[key].IsNull()) value = std::move(fallback);
        else (*this)(key, value);
    }

    // A bool stored as 1 or 0; anything but 1 reads as false.
    void Flag(const char* key, bool& value);

private:
    const Json* from = nullptr;
    Json* to = nullptr;
};

template <class Type>
concept DesignRecord = requires(Type record, DesignKeys& key) { record.VisitKeys(key); };

template <DesignRecord Type>
void ReadDesign(const Json& from, Type& value) {
    DesignKeys key(from);
    value.VisitKeys(key);
}
template <DesignRecord Type>
Json WriteDesign(const Type& value) {
    Json node = Json::MakeObject();
    DesignKeys key(&node);
    const_cast<Type&>(value).VisitKeys(key);   // writing doesn't modify the record
    return node;
}

template <class Enum>
    requires std::is_enum_v<Enum>
void ReadDesign(const Json& from, Enum& value) {
    int number = 0;
    ReadDesign(from, number);
    value = static_cast<Enum>(number);
}
template <class Enum>
    requires std::is_enum_v<Enum>
Json WriteDesign(Enum value) {
    return static_cast<int>(value);
}

template <class List>
Json WriteDesignList(const List& values) {
    Json list = Json::MakeArray();
    for (const auto& value : values) list.Add(WriteDesign(value));
    return list;
}

template <class Item>
void ReadDesign(const Json& from, std::vector<Item>& values) {
    values.assign(from.Size(), Item{});
    for (size_t index = 0; index < values.size(); ++index) ReadDesign(from[index], values[index]);
}
template <class Item>
Json WriteDesign(const std::vector<Item>& values) {
    return WriteDesignList(values);
}

template <class Item, size_t size>
void ReadDesign(const Json& from, std::array<Item, size>& values) {
    for (size_t index = 0; index < size; ++index) ReadDesign(from[index], values[index]);
}
template <class Item, size_t size>
Json WriteDesign(const std::array<Item, size>& values) {
    return WriteDesignList(values);
}

template <class Key, class Item>
void ReadDesign(const Json& from, std::map<Key, Item>& values) {
    values.clear();
    for (const Json& pair : from.Items()) {
        Key key{};
        Item item{};
        ReadDesign(pair[0], key);
        ReadDesign(pair[1], item);
        values.emplace(std::move(key), std::move(item));
    }
}
template <class Key, class Item>
Json WriteDesign(const std::map<Key, Item>& values) {
    Json list = Json::MakeArray();
    for (const auto& [key, item] : values) {
        Json& pair = list.Add(Json::MakeArray());
        pair.Add(WriteDesign(key));
        pair.Add(WriteDesign(item));
    }
    return list;
}
