#include "platform/io/json.h"

#include <charconv>
#include <cmath>
#include <fstream>
#include <nlohmann/json.hpp>
#include <sstream>

namespace engine {

namespace {

const Json nothing{};

// How many bytes the letter at an index takes; 0 if they are no letter of UTF-8.
size_t LetterSize(std::string_view text, size_t index) {
    auto byte = [&](size_t offset) -> unsigned {
        return index + offset < text.size() ? static_cast<unsigned char>(text[index + offset]) : 0u;
    };
    auto follows = [&](size_t offset, unsigned low = 0x80, unsigned high = 0xBF) {
        return byte(offset) >= low && byte(offset) <= high;
    };
    unsigned first = byte(0);
    if (first < 0x80) return 1;
    if (first >= 0xC2 && first <= 0xDF) return follows(1) ? 2 : 0;
    // Longer forms of short letters, halves of pairs and numbers beyond the last letter are not allowed.
    if (first >= 0xE0 && first <= 0xEF) {
        return follows(1, first == 0xE0 ? 0xA0 : 0x80, first == 0xED ? 0x9F : 0xBF) && follows(2) ? 3 : 0;
    }
    if (first >= 0xF0 && first <= 0xF4) {
        bool second = follows(1, first == 0xF0 ? 0x90 : 0x80, first == 0xF4 ? 0x8F : 0xBF);
        return second && follows(2) && follows(3) ? 4 : 0;
    }
    return 0;
}

void WriteText(std::string& out, const std::string& text) {
    out += '"';
    for (size_t index = 0; index < text.size(); ++index) {
        char letter = text[index];
        switch (letter) {
            case '"': out += "\\\""; break;
            case '\\': out += "\\\\"; break;
            case '\n': out += "\\n"; break;
            case '\r': out += "\\r"; break;
            case '\t': out += "\\t"; break;
            default:
                if (static_cast<unsigned char>(letter) < 0x20) {
                    char code[8];
                    std::snprintf(code, sizeof code, "\\u%04x", letter);
                    out += code;
                } else if (size_t size = LetterSize(text, index)) {
                    out.append(text, index, size);
                    index += size - 1;
                } else {
                    out += "\uFFFD";   // a name from outside must not make the whole text unreadable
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
void WriteFraction(std::string& out, Number value) {
    if (!std::isfinite(value)) value = 0;   // JSON knows no such number
    size_t start = out.size();
    WriteNumber(out, value);
    if (out.find_first_of(".e", start) == std::string::npos) out += ".0";
}

}   // namespace

// Takes what the library's parser finds, so that its own tree is never built.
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
    bool string(std::string& value) { return Put(std::move(value)); }
    bool binary(Library::binary_t&) { return false; }

    bool start_object(size_t) { return Open(Json::MakeObject()); }
    bool start_array(size_t) { return Open(Json::MakeList()); }
    bool key(std::string& value) {
        key_ = std::move(value);
        return true;
    }
    bool end_object() { return Close(); }
    bool end_array() { return Close(); }

    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& fault) {
        std::string what = fault.what();
        size_t start = what.find("] ");   // the library's own error number
        throw DataFault(start == std::string::npos ? what : what.substr(start + 2));
    }

    Json result;
    std::function<void(const Json&)> take;   // gets the items of the outermost list instead of the result

private:
    Json* Place(Json value) {
        if (open.empty()) {
            result = std::move(value);
            return &result;
        }
        if (open.back()->IsList()) return &open.back()->Add(std::move(value));
        return &open.back()->Set(key_, std::move(value));
    }
    bool Put(Json value) {
        Place(std::move(value));
        return HandOut();
    }
    bool Open(Json value) {
        if (open.size() > 200) throw DataFault("is nested too deeply");
        open.push_back(Place(std::move(value)));
        return true;
    }
    bool Close() {
        open.pop_back();
        return HandOut();
    }
    bool HandOut() {
        if (!take || open.size() > 1) return true;
        if (!result.IsList()) throw DataFault("should be a list");
        if (open.empty()) return true;
        take(result.items.back());
        result.items.pop_back();
        return true;
    }

    std::vector<Json*> open;
    std::string key_;
};

Json Json::Parse(std::string_view text) {
    JsonBuilder builder;
    JsonBuilder::Library::sax_parse(text, &builder, JsonBuilder::Library::input_format_t::json, true, true);
    return std::move(builder.result);
}

void Json::ParseEach(std::string_view text, const std::function<void(const Json&)>& take) {
    JsonBuilder builder;
    builder.take = take;
    JsonBuilder::Library::sax_parse(text, &builder, JsonBuilder::Library::input_format_t::json, true, true);
}

Json Json::Load(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) throw DataFault(file + " can't be read");
    std::ostringstream text;
    text << stream.rdbuf();
    try {
        return Parse(text.str());
    } catch (const DataFault& fault) {
        throw DataFault(file + ": " + fault.what());
    }
}

std::string Json::Write(bool lines) const {
    std::string out;
    WriteTo(out, lines ? 0 : -1);
    return out;
}

void Json::WriteTo(std::string& out, int depth) const {
    switch (kind) {
        case Kind::None: out += "null"; return;
        case Kind::Truth: out += whole ? "true" : "false"; return;
        case Kind::Whole: WriteNumber(out, whole); return;
        case Kind::Fraction:
            if (single) WriteFraction(out, static_cast<float>(fraction));
            else WriteFraction(out, fraction);
            return;
        case Kind::Text: WriteText(out, text); return;
        case Kind::List:
        case Kind::Object: break;
    }
    bool object = kind == Kind::Object;
    int inner = depth < 0 ? depth : depth + 1;
    auto newLine = [&](int indent) {
        if (depth >= 0) out.append("\n").append(static_cast<size_t>(indent) * 2, ' ');
    };
    out += object ? '{' : '[';
    for (size_t index = 0; index < items.size(); ++index) {
        if (index > 0) out += ',';
        newLine(inner);
        if (object) {
            WriteText(out, keys[index]);
            out += depth < 0 ? ":" : ": ";
        }
        items[index].WriteTo(out, inner);
    }
    if (!items.empty()) newLine(depth);
    out += object ? '}' : ']';
}

int64_t Json::AsWhole(int64_t otherwise) const {
    if (kind == Kind::Whole) return whole;
    // A number that no whole number can hold counts as missing.
    if (kind == Kind::Fraction && std::abs(fraction) < 9e18) return static_cast<int64_t>(fraction);
    return otherwise;
}

double Json::AsNumber(double otherwise) const {
    if (kind == Kind::Fraction) return fraction;
    return kind == Kind::Whole ? static_cast<double>(whole) : otherwise;
}

const Json& Json::operator[](size_t index) const { return index < items.size() ? items[index] : nothing; }

Json& Json::Add(Json item) {
    if (kind == Kind::None) kind = Kind::List;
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
    return found ? *found : nothing;
}

Json& Json::Set(std::string_view key, Json value) {
    if (kind == Kind::None) kind = Kind::Object;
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
    if (kind != other.kind) return false;
    if (kind == Kind::Truth) return whole == other.whole;
    return text == other.text && keys == other.keys && items == other.items;
}

}   // namespace engine
