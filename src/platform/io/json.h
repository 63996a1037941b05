#pragma once

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Malformed data. The message gives the location.
struct DataError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// A JSON value. Objects preserve key order. Looking up a missing key or index returns null, so lookups can be chained
// without checks.
class Json {
public:
    enum class Type : uint8_t { Null, Bool, Int, Float, String, Array, Object };

    Json() = default;
    Json(std::nullptr_t) {}
    Json(bool value) : type(Type::Bool), whole(value) {}
    Json(int value) : type(Type::Int), whole(value) {}
    Json(int64_t value) : type(Type::Int), whole(value) {}
    Json(float value) : type(Type::Float), singlePrecision(true), fraction(value) {}
    Json(double value) : type(Type::Float), fraction(value) {}
    Json(std::string value) : type(Type::String), text(std::move(value)) {}
    Json(std::string_view value) : Json(std::string(value)) {}
    Json(const char* value) : Json(std::string(value)) {}

    static Json MakeArray() { return Json(Type::Array); }
    static Json MakeObject() { return Json(Type::Object); }

    // Comments are allowed. Throws DataError with line and column.
    static Json Parse(std::string_view text);
    // For text from outside: also refuses comments, zero bytes, and more than `maxValues` values.
    static Json ParseUntrusted(std::string_view text, size_t maxValues);
    // Streams the items of a top-level array one at a time, so that large files need little memory.
    static void ParseEach(std::string_view text, const std::function<void(const Json&)>& onItem);
    // Throws DataError, with the file's path in the message.
    static Json Load(const std::string& file);

    // Serialises to one line, or indented if `pretty`. Floats with an integral value keep their ".0".
    std::string Write(bool pretty = false) const;

    Type GetType() const { return type; }
    bool IsNull() const { return type == Type::Null; }
    bool IsNumber() const { return type == Type::Int || type == Type::Float; }
    bool IsString() const { return type == Type::String; }
    bool IsArray() const { return type == Type::Array; }
    bool IsObject() const { return type == Type::Object; }

    bool AsBool(bool fallback = false) const { return type == Type::Bool ? whole != 0 : fallback; }
    int64_t AsInt(int64_t fallback = 0) const;
    double AsNumber(double fallback = 0) const;
    const std::string& AsString() const { return text; }

    // Arrays and objects.
    size_t Size() const { return items.size(); }
    const Json& operator[](size_t index) const;
    const Json& operator[](int index) const { return (*this)[static_cast<size_t>(index)]; }
    const std::string& Key(size_t index) const { return keys[index]; }
    const std::vector<Json>& Items() const { return items; }
    std::vector<Json>& Items() { return items; }
    Json& Add(Json item);

    bool Has(std::string_view key) const { return Find(key) != nullptr; }
    const Json* Find(std::string_view key) const;
    const Json& operator[](std::string_view key) const;
    const Json& operator[](const char* key) const { return (*this)[std::string_view(key)]; }
    // Sets a key; new keys are appended.
    Json& Set(std::string_view key, Json value);
    // Appends a key that isn't there yet, without searching for it.
    Json& Add(std::string_view key, Json value);
    void Remove(std::string_view key);

    bool operator==(const Json& other) const;

private:
    explicit Json(Type kind) : type(kind) {}
    void WriteTo(std::string& out, int depth) const;

    Type type = Type::Null;
    bool singlePrecision = false;   // came from a float, so is written with float precision
    union {
        int64_t whole = 0;
        double fraction;
    };
    std::string text;
    std::vector<std::string> keys;   // objects only; parallel to `items`
    std::vector<Json> items;

    friend class JsonBuilder;
};

}   // namespace engine
