#pragma once

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Malformed data. The message gives the location.
struct DataFault : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// A JSON value. Objects preserve key order. Looking up a missing key or index returns null, so lookups can be chained
// without checks.
class Json {
public:
    enum class Kind : uint8_t { None, Truth, Whole, Fraction, Text, List, Object };

    Json() = default;
    Json(std::nullptr_t) {}
    Json(bool value) : kind(Kind::Truth), whole(value) {}
    Json(int value) : kind(Kind::Whole), whole(value) {}
    Json(int64_t value) : kind(Kind::Whole), whole(value) {}
    Json(float value) : kind(Kind::Fraction), single(true), fraction(value) {}
    Json(double value) : kind(Kind::Fraction), fraction(value) {}
    Json(std::string value) : kind(Kind::Text), text(std::move(value)) {}
    Json(std::string_view value) : Json(std::string(value)) {}
    Json(const char* value) : Json(std::string(value)) {}

    static Json MakeList() { return Json(Kind::List); }
    static Json MakeObject() { return Json(Kind::Object); }

    // Comments are allowed. Throws DataError with line and column.
    static Json Parse(std::string_view text);
    // Streams the items of a top-level array one at a time, so that large files need little memory.
    static void ParseEach(std::string_view text, const std::function<void(const Json&)>& onItem);
    // Throws DataError, with the file's path in the message.
    static Json Load(const std::string& file);

    // Serialises to one line, or indented if `pretty`. Floats with an integral value keep their ".0".
    std::string Write(bool pretty = false) const;

    Kind GetKind() const { return kind; }
    bool IsNone() const { return kind == Kind::None; }
    bool IsNumber() const { return kind == Kind::Whole || kind == Kind::Fraction; }
    bool IsText() const { return kind == Kind::Text; }
    bool IsList() const { return kind == Kind::List; }
    bool IsObject() const { return kind == Kind::Object; }

    bool AsTruth(bool fallback = false) const { return kind == Kind::Truth ? whole != 0 : fallback; }
    int64_t AsWhole(int64_t fallback = 0) const;
    double AsNumber(double fallback = 0) const;
    const std::string& AsText() const { return text; }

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
    void Remove(std::string_view key);

    bool operator==(const Json& other) const;

private:
    explicit Json(Kind kind) : kind(kind) {}
    void WriteTo(std::string& out, int depth) const;

    Kind kind = Kind::None;
    bool single = false;   // came from a float, so is written with float precision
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
