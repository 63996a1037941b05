#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/math.h"
#include "platform/io/each.h"
#include "platform/io/enum_names.h"
#include "platform/io/json.h"

namespace engine {

// A record lists its fields once and can then be read from and written to JSON:
//
//     struct Price {
//         ITEM_NAME item = ITEM_NAME::NONE_ITEM;
//         int amount = 0;
//         RECORD(item, amount)
//     };
//
//     Price price;
//     ReadRecord(Json::Parse(text), price, "the price");
//     std::string text = WriteRecord(price).Write();
//
// Fields can be bools, numbers, strings, enums (read by name or number, written as numbers), Vec2, Color, records,
// and vectors, maps and optionals of these. A missing key leaves the field unchanged.
//
// VisitFields is a template so that only files that read or write the record pay its compile time.
#define RECORD(...)                                     \
    template <class Visitor>                            \
    void VisitFields([[maybe_unused]] Visitor& visit) { \
        EACH(VISIT_FIELD, visit, __VA_ARGS__)           \
    }
#define VISIT_FIELD(visit, name) visit(#name, name);

// A record that inherits the fields of a base record.
#define RECORD_OF(Base, ...)                  \
    template <class Visitor>                  \
    void VisitFields(Visitor& visit) {        \
        Base::VisitFields(visit);             \
        EACH(VISIT_FIELD, visit, __VA_ARGS__) \
    }

class Component;
class Node;

// Collects errors with their location: "Prefabs/Enemies/Worker1: Worker.charge: should be a number".
class Reader {
public:
    enum class Unknown { Ignored, Error };   // unknown keys: allowed in old saves, errors in content

    explicit Reader(std::string source, Unknown unknown = Unknown::Ignored)
        : unknown(unknown), source(std::move(source)) {}

    void Error(const std::string& what);
    const std::vector<std::string>& Errors() const { return errors; }

    // Appends a key to the error location while in scope.
    class Scope {
    public:
        Scope(Reader& reader, std::string key) : reader(reader) { reader.keyPath.push_back(std::move(key)); }
        ~Scope() { reader.keyPath.pop_back(); }
        Scope(const Scope&) = delete;

    private:
        Reader& reader;
    };

    const Unknown unknown;
    bool logsErrors = true;          // off for data from outside, and on other threads
    size_t maxTextSize = SIZE_MAX;   // bytes; longer strings and keys are errors
    // For saves that a newer version may have written: keeps numbers without an enumerator, which the caller repairs,
    // and skips map entries whose key is an unknown name.
    bool allowsUnknownEnums = false;
    // For component properties: node paths are relative to the owner's node, or to the file's root if they start with
    // "/".
    Component* owner = nullptr;
    Node* root = nullptr;

private:
    std::string source;
    std::vector<std::string> keyPath;
    std::vector<std::string> errors;
};

// Type-erased operations on one value type.
struct ValueType {
    void (*read)(const Json& from, void* value, Reader& reader);
    Json (*write)(const void* value);
    std::string (*describe)();                // "number", "Down | Ship"
    std::string (*show)(const void* value);   // human-readable; enums by name
    void (*validate)(const void* value, Reader& reader);
};

template <class Value>
const ValueType& ValueTypeOf();

class FieldVisitor {
public:
    virtual ~FieldVisitor() = default;

    template <class Value>
    void operator()(const char* name, Value& value) {
        Visit(name, &value, ValueTypeOf<Value>());
    }

protected:
    virtual void Visit(const char* name, void* value, const ValueType& type) = 0;
};

template <class Type>
concept Record = requires(Type type, FieldVisitor& visit) { type.VisitFields(visit); };

// A type-erased record; `visit` passes each of its fields to the visitor.
struct Fields {
    void (*visit)(void* record, FieldVisitor& visitor);
    void* record;
};
void ReadFields(const Json& from, Fields fields, Reader& reader);
Json WriteFields(Fields fields);
std::string DescribeFields(Fields fields);
void ValidateFields(Fields fields, Reader& reader);

template <Record Type>
Fields FieldsOf(Type& record) {
    return {[](void* record, FieldVisitor& visitor) { static_cast<Type*>(record)->VisitFields(visitor); }, &record};
}

void ReadValue(const Json& from, bool& value, Reader& reader);
void ReadValue(const Json& from, int& value, Reader& reader);
void ReadValue(const Json& from, int64_t& value, Reader& reader);
void ReadValue(const Json& from, float& value, Reader& reader);
void ReadValue(const Json& from, double& value, Reader& reader);
void ReadValue(const Json& from, std::string& value, Reader& reader);
void ReadValue(const Json& from, Vec2& value, Reader& reader);    // [x, y], or one number for both
void ReadValue(const Json& from, Color& value, Reader& reader);   // "#RRGGBB", "#RRGGBBAA" or [red, green, blue, alpha]
inline void ReadValue(const Json& from, Json& value, Reader&) { value = from; }

inline Json WriteValue(bool value) { return value; }
inline Json WriteValue(int value) { return value; }
inline Json WriteValue(int64_t value) { return value; }
inline Json WriteValue(float value) { return value; }
inline Json WriteValue(double value) { return value; }
inline Json WriteValue(const std::string& value) { return value; }
inline Json WriteValue(const Json& value) { return value; }
Json WriteValue(Vec2 value);
Json WriteValue(Color value);

template <class Enum>
    requires std::is_enum_v<Enum>
void ReadValue(const Json& from, Enum& value, Reader& reader) {
    if (from.IsNumber()) {
        const int64_t number = from.AsInt(INT64_MAX);
        const bool isInRange = number >= EnumRange<Enum>::first && number <= EnumRange<Enum>::last;
        const bool isKnown = isInRange && !EnumName(static_cast<Enum>(number)).empty();
        if (isKnown || reader.allowsUnknownEnums) value = static_cast<Enum>(number);
        else reader.Error(from.Write() + " is unknown");
    } else if (auto named = EnumValue<Enum>(from.AsString())) {
        value = *named;
    } else {
        reader.Error("\"" + from.AsString() + "\" is unknown");
    }
}
template <class Enum>
    requires std::is_enum_v<Enum>
Json WriteValue(Enum value) {
    return static_cast<int64_t>(value);
}

template <Record Type>
void ReadValue(const Json& from, Type& value, Reader& reader) {
    ReadFields(from, FieldsOf(value), reader);
}
template <Record Type>
Json WriteValue(const Type& value) {
    return WriteFields(FieldsOf(const_cast<Type&>(value)));
}

template <class Item>
void ReadValue(const Json& from, std::vector<Item>& values, Reader& reader);
template <class Item>
Json WriteValue(const std::vector<Item>& values);
template <class Item>
void ReadValue(const Json& from, std::optional<Item>& value, Reader& reader);
template <class Item>
Json WriteValue(const std::optional<Item>& value);
template <class Key, class Item>
void ReadValue(const Json& from, std::map<Key, Item>& values, Reader& reader);
template <class Key, class Item>
Json WriteValue(const std::map<Key, Item>& values);

template <class Item>
void ReadValue(const Json& from, std::vector<Item>& values, Reader& reader) {
    values.clear();
    if (!from.IsArray() && !from.IsNull()) return reader.Error("should be a list");
    for (size_t index = 0; index < from.Size(); ++index) {
        Reader::Scope scope(reader, std::to_string(index + 1));
        Item item{};
        ReadValue(from[index], item, reader);
        values.push_back(std::move(item));
    }
}
template <class Item>
Json WriteValue(const std::vector<Item>& values) {
    Json list = Json::MakeArray();
    for (const Item& value : values) list.Add(WriteValue(value));
    return list;
}

template <class Item>
void ReadValue(const Json& from, std::optional<Item>& value, Reader& reader) {
    if (from.IsNull()) return value.reset();
    ReadValue(from, value.emplace(), reader);
}
template <class Item>
Json WriteValue(const std::optional<Item>& value) {
    return value ? WriteValue(*value) : Json();
}

// Map keys are strings, integers or enums. Enums are written by name and read by name or number.
template <class Key>
std::optional<Key> ReadKey(const std::string& text, Reader& reader) {
    if constexpr (std::is_same_v<Key, std::string>) return text;
    else if constexpr (std::is_enum_v<Key>) {
        Key key{};
        bool number = !text.empty() && text.find_first_not_of("-0123456789") == std::string::npos;
        if (!number && reader.allowsUnknownEnums && !EnumValue<Key>(text)) return {};
        ReadValue(number ? Json(std::atoi(text.c_str())) : Json(text), key, reader);
        return key;
    } else return static_cast<Key>(std::atoll(text.c_str()));
}
template <class Key>
std::string WriteKey(const Key& key) {
    if constexpr (std::is_same_v<Key, std::string>) return key;
    else if constexpr (std::is_enum_v<Key>) {
        std::string_view name = EnumName(key);
        return name.empty() ? std::to_string(static_cast<int64_t>(key)) : std::string(name);
    } else return std::to_string(key);
}

template <class Key, class Item>
void ReadValue(const Json& from, std::map<Key, Item>& values, Reader& reader) {
    if (!from.IsObject()) return reader.Error("should be an object");
    values.clear();
    for (size_t index = 0; index < from.Size(); ++index) {
        if (from.Key(index).size() > reader.maxTextSize) return reader.Error("has too long a key");
        Reader::Scope scope(reader, from.Key(index));
        const std::optional<Key> key = ReadKey<Key>(from.Key(index), reader);
        if (key) ReadValue(from[index], values[*key], reader);
    }
}
template <class Key, class Item>
Json WriteValue(const std::map<Key, Item>& values) {
    Json object = Json::MakeObject();
    for (const auto& [key, value] : values) object.Add(WriteKey(key), WriteValue(value));
    return object;
}

template <class Value>
struct Description {
    static std::string Text() {
        if constexpr (requires { Value::Describe(); }) return Value::Describe();
        else if constexpr (std::is_same_v<Value, bool>) return "bool";
        else if constexpr (std::is_integral_v<Value>) return "integer";
        else if constexpr (std::is_floating_point_v<Value>) return "number";
        else if constexpr (std::is_same_v<Value, std::string>) return "string";
        else if constexpr (std::is_same_v<Value, Vec2>) return "[x, y]";
        else if constexpr (std::is_same_v<Value, Color>) return "colour";
        else if constexpr (std::is_enum_v<Value>) {
            std::string names;
            for (std::string_view name : enum_names::All<Value>()) {
                if (!name.empty()) names.append(names.empty() ? "" : " | ").append(name);
            }
            return names;
        } else if constexpr (Record<Value>) {
            Value value{};
            return DescribeFields(FieldsOf(value));
        } else return "JSON";
    }
};
template <class Item>
struct Description<std::vector<Item>> {
    static std::string Text() { return "list of " + Description<Item>::Text(); }
};
template <class Item>
struct Description<std::optional<Item>> {
    static std::string Text() { return Description<Item>::Text() + " or null"; }
};
template <class Key, class Item>
struct Description<std::map<Key, Item>> {
    static std::string Text() { return "object of " + Description<Item>::Text(); }
};

template <class Value>
std::string ShowValue(const Value& value) {
    if constexpr (std::is_enum_v<Value>) return std::string(EnumName(value));
    else return WriteValue(value).Write();
}

// Reports null pointers and calls Validate on the types that have it, also inside records and containers.
template <class Value>
void ValidateValue(const Value& value, Reader& reader) {
    if constexpr (std::is_pointer_v<Value>) {
        if (!value) reader.Error("is required");
    } else if constexpr (requires { value.Validate(reader); }) {
        value.Validate(reader);
    } else if constexpr (Record<Value>) {
        ValidateFields(FieldsOf(const_cast<Value&>(value)), reader);
    } else if constexpr (requires { value.has_value(); }) {
        if (value) ValidateValue(*value, reader);
    } else if constexpr (requires { typename Value::mapped_type; }) {
        for (const auto& [key, item] : value) {
            Reader::Scope scope(reader, WriteKey(key));
            ValidateValue(item, reader);
        }
    } else if constexpr (requires { requires std::is_same_v<Value, std::vector<typename Value::value_type>>; }) {
        for (size_t index = 0; index < value.size(); ++index) {
            Reader::Scope scope(reader, std::to_string(index + 1));
            ValidateValue(value[index], reader);
        }
    }
}

template <class Value>
const ValueType& ValueTypeOf() {
    static const ValueType type{
        [](const Json& from, void* value, Reader& reader) { ReadValue(from, *static_cast<Value*>(value), reader); },
        [](const void* value) { return WriteValue(*static_cast<const Value*>(value)); },
        [] { return Description<Value>::Text(); },
        [](const void* value) { return ShowValue(*static_cast<const Value*>(value)); },
        [](const void* value, Reader& reader) { ValidateValue(*static_cast<const Value*>(value), reader); }};
    return type;
}

// Reads a record and logs any errors. Returns false if there were any; the valid fields are still read.
template <Record Type>
bool ReadRecord(const Json& from, Type& record, const std::string& source) {
    Reader reader(source);
    ReadValue(from, record, reader);
    return reader.Errors().empty();
}

template <class Value>
Json WriteRecord(const Value& value) {
    return WriteValue(value);
}

}   // namespace engine
