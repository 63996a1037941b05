#include "platform/io/json.h"

#include <charconv>
#include <cmath>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <sstream>

#include "platform/base/utf8.h"

namespace engine {

namespace {

const Json nullValue{};
constexpr size_t maxDepth = 200;
constexpr size_t maxUnindexedKeys = 16;   // the parser searches smaller objects linearly

bool NeedsNoEscape(char character) {
    return character >= 0x20 && character < 0x7F && character != '"' && character != '\\';
}

void WriteString(std::string& out, const std::string& text) {
    out += '"';
    for (size_t index = 0; index < text.size(); ++index) {
        size_t start = index;
        while (index < text.size() && NeedsNoEscape(text[index])) ++index;
        out.append(text, start, index - start);
        if (index == text.size()) break;
        char character = text[index];
        switch (character) {
            case '"': out += "\\\""; break;
            case '\\': out += "\\\\"; break;
            case '\n': out += "\\n"; break;
            case '\r': out += "\\r"; break;
            case '\t': out += "\\t"; break;
            default:
                if (static_cast<unsigned char>(character) < 0x20) {
                    char code[8];
                    std::snprintf(code, sizeof code, "\\u%04x", character);
                    out += code;
                } else if (size_t end = index; DecodeUtf8(text, end)) {
                    out.append(text, index, end - index);
                    index = end - 1;
                } else {
                    out += "\uFFFD";   // invalid UTF-8 in external input must not corrupt the document
                }
        }
    }
    out += '"';
}

template <class Number>
void WriteNumber(std::string& out, Number value) {
    char digits[64];
    auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
    out.append(digits, end);
}

template <class Number>
void WriteFloat(std::string& out, Number value) {
    if (!std::isfinite(value)) value = 0;   // JSON has no NaN or infinity
    size_t start = out.size();
    // Scientific notation is often shorter ("1e+05"), but stored records use it only for extreme values.
    char digits[64];
    bool isPlain = std::abs(value) >= 1e-4 && std::abs(value) < 1e15;
    if (isPlain) out.append(digits, std::to_chars(digits, std::end(digits), value, std::chars_format::fixed).ptr);
    else WriteNumber(out, value);
    if (out.find_first_of(".e", start) == std::string::npos) out += ".0";
}

}   // namespace

// SAX handler that builds a Json directly, without going through the library's own tree.
class JsonBuilder {
public:
    using Library = nlohmann::json;

    bool null() { return Put({}); }
    bool boolean(bool value) { return Put(value); }
    bool number_integer(int64_t value) { return Put(value); }
    bool number_unsigned(uint64_t value) {
        return value <= INT64_MAX ? Put(static_cast<int64_t>(value)) : Put(static_cast<double>(value));
    }
    bool number_float(double value, const std::string&) { return Put(value); }
    bool string(std::string& value) { return Put(Checked(value)); }
    bool binary(Library::binary_t&) { return false; }

    bool start_object(size_t) { return Open(Json::MakeObject()); }
    bool start_array(size_t) { return Open(Json::MakeArray()); }
    bool key(std::string& value) {
        key_ = Checked(value);
        return true;
    }
    bool end_object() { return Close(); }
    bool end_array() { return Close(); }

    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& error) {
        std::string what = error.what();
        size_t start = what.find("] ");   // skip the library's error id
        throw DataError(start == std::string::npos ? what : what.substr(start + 2));
    }

    Json result;
    std::function<void(const Json&)> onItem;   // if set, receives the top-level array's items one by one
    size_t maxValues = SIZE_MAX;
    bool allowsZeroBytes = true;

private:
    struct Container {
        Json* value;
        std::map<std::string, size_t> keyIndex;   // a tree, since chosen keys could make a hash table quadratic
    };

    // A copy, so that the library keeps its buffer.
    std::string Checked(const std::string& text) const {
        if (!allowsZeroBytes && text.find('\0') != std::string::npos) throw DataError("has a zero byte");
        return text;
    }
    Json* Insert(Json value) {
        if (++valueCount > maxValues) throw DataError("has too many values");
        if (open.empty()) {
            result = std::move(value);
            return &result;
        }
        Json& parent = *open.back().value;
        if (parent.IsArray()) return &parent.Add(std::move(value));
        if (parent.Size() < maxUnindexedKeys) return &parent.Set(key_, std::move(value));

        auto& keyIndex = open.back().keyIndex;
        for (size_t index = keyIndex.size(); index < parent.Size(); ++index) keyIndex[parent.keys[index]] = index;
        if (auto found = keyIndex.find(key_); found != keyIndex.end())
            return &(parent.items[found->second] = std::move(value));
        parent.keys.push_back(key_);
        return &parent.items.emplace_back(std::move(value));
    }
    bool Put(Json value) {
        Insert(std::move(value));
        return EmitItem();
    }
    bool Open(Json value) {
        if (open.size() > maxDepth) throw DataError("is nested too deeply");
        open.push_back({Insert(std::move(value))});
        return true;
    }
    bool Close() {
        open.pop_back();
        return EmitItem();
    }
    bool EmitItem() {
        if (!onItem || open.size() > 1) return true;
        if (!result.IsArray()) throw DataError("should be a list");
        if (open.empty()) return true;
        onItem(result.items.back());
        result.items.pop_back();
        return true;
    }

    std::vector<Container> open;
    size_t valueCount = 0;
    std::string key_;
};

Json Json::Parse(std::string_view text) {
    JsonBuilder builder;
    JsonBuilder::Library::sax_parse(text, &builder, JsonBuilder::Library::input_format_t::json, true, true);
    return std::move(builder.result);
}

Json Json::ParseUntrusted(std::string_view text, size_t maxValues) {
    // The library would take one for the end of the text.
    if (text.find('\0') != std::string_view::npos) throw DataError("has a zero byte");
    JsonBuilder builder;
    builder.maxValues = maxValues;
    builder.allowsZeroBytes = false;
    JsonBuilder::Library::sax_parse(text, &builder);
    return std::move(builder.result);
}

void Json::ParseEach(std::string_view text, const std::function<void(const Json&)>& onItem) {
    JsonBuilder builder;
    builder.onItem = onItem;
    JsonBuilder::Library::sax_parse(text, &builder, JsonBuilder::Library::input_format_t::json, true, true);
}

Json Json::Load(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) throw DataError("cannot read " + file);
    std::ostringstream text;
    text << stream.rdbuf();
    try {
        return Parse(text.str());
    } catch (const DataError& error) {
        throw DataError(file + ": " + error.what());
    }
}

std::string Json::Write(bool pretty) const {
    std::string out;
    WriteTo(out, pretty ? 0 : -1);
    return out;
}

void Json::WriteTo(std::string& out, int depth) const {
    switch (type) {
        case Type::Null: out += "null"; return;
        case Type::Bool: out += whole ? "true" : "false"; return;
        case Type::Int: WriteNumber(out, whole); return;
        case Type::Float:
            if (singlePrecision) WriteFloat(out, static_cast<float>(fraction));
            else WriteFloat(out, fraction);
            return;
        case Type::String: WriteString(out, text); return;
        case Type::Array:
        case Type::Object: break;
    }
    bool object = type == Type::Object;
    int inner = depth < 0 ? depth : depth + 1;
    auto newLine = [&](int indent) {
        if (depth >= 0) out.append("\n").append(static_cast<size_t>(indent) * 2, ' ');
    };
    out += object ? '{' : '[';
    for (size_t index = 0; index < items.size(); ++index) {
        if (index > 0) out += ',';
        newLine(inner);
        if (object) {
            WriteString(out, keys[index]);
            out += depth < 0 ? ":" : ": ";
        }
        items[index].WriteTo(out, inner);
    }
    if (!items.empty()) newLine(depth);
    out += object ? '}' : ']';
}

int64_t Json::AsInt(int64_t fallback) const {
    if (type == Type::Int) return whole;
    // Out-of-range numbers count as missing.
    if (type == Type::Float && std::abs(fraction) < 9e18) return static_cast<int64_t>(fraction);
    return fallback;
}

double Json::AsNumber(double fallback) const {
    if (type == Type::Float) return fraction;
    return type == Type::Int ? static_cast<double>(whole) : fallback;
}

const Json& Json::operator[](size_t index) const { return index < items.size() ? items[index] : nullValue; }

Json& Json::Add(Json item) {
    if (type == Type::Null) type = Type::Array;
    return items.emplace_back(std::move(item));
}

const Json* Json::Find(std::string_view key) const {
    for (size_t index = 0; index < keys.size(); ++index) {
        if (keys[index] == key) return &items[index];
    }
    return nullptr;
}

const Json& Json::operator[](std::string_view key) const {
    const Json* found = Find(key);
    return found ? *found : nullValue;
}

Json& Json::Set(std::string_view key, Json value) {
    if (type == Type::Null) type = Type::Object;
    if (const Json* found = Find(key)) return const_cast<Json&>(*found) = std::move(value);
    keys.emplace_back(key);
    return items.emplace_back(std::move(value));
}

void Json::Remove(std::string_view key) {
    for (size_t index = 0; index < keys.size(); ++index) {
        if (keys[index] != key) continue;
        keys.erase(keys.begin() + static_cast<ptrdiff_t>(index));
        items.erase(items.begin() + static_cast<ptrdiff_t>(index));
        return;
    }
}

bool Json::operator==(const Json& other) const {
    if (IsNumber() && other.IsNumber()) return AsNumber() == other.AsNumber();
    if (type != other.type) return false;
    if (type == Type::Bool) return whole == other.whole;
    return text == other.text && keys == other.keys && items == other.items;
}

}   // namespace engine
