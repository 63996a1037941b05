#include "platform/io/json.h"

#include <charconv>
#include <cmath>
#include <fstream>
#include <sstream>

#include "platform/base/utf8.h"
#include "platform/io/json_text.h"

namespace engine {

namespace {

const Json nullValue{};

void WriteString(std::string& out, const std::string& text) {
    out += '"';
    for (size_t index = 0; index < text.size(); ++index) {
        const size_t plain = CountPlain(std::string_view(text).substr(index));
        out.append(text, index, plain);
        index += plain;
        if (index == text.size()) break;
        char character = text[index];
        switch (character) {
            case '"': out += "\\\""; break;
            case '\\': out += "\\\\"; break;
            case '\b': out += "\\b"; break;   // as short as it came, or relaying would make texts grow
            case '\f': out += "\\f"; break;
            case '\n': out += "\\n"; break;
            case '\r': out += "\\r"; break;
            case '\t': out += "\\t"; break;
            default:
                if (static_cast<unsigned char>(character) < 0x20) {
                    constexpr char digits[] = "0123456789abcdef";
                    out.append("\\u00").append({digits[character >> 4], digits[character & 15]});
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
    if (const Json* found = Find(key)) return const_cast<Json&>(*found) = std::move(value);
    return Add(key, std::move(value));
}

Json& Json::Add(std::string_view key, Json value) {
    if (type == Type::Null) type = Type::Object;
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
