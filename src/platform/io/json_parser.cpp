// A recursive descent parser for RFC 8259, optionally with comments. It is our own because the server parses every
// message of every duel: strings are copied in runs, and each list is allocated once, at its final size.

#include <algorithm>
#include <charconv>
#include <map>

#include "platform/base/utf8.h"
#include "platform/io/json.h"
#include "platform/io/json_text.h"

namespace engine {

namespace {

constexpr size_t maxDepth = 200;
constexpr size_t maxUnindexedKeys = 16;   // smaller objects are searched linearly for repeated keys

bool IsDigit(char character) { return character >= '0' && character <= '9'; }

void AppendUtf8(std::string& text, char32_t codePoint) {
    constexpr unsigned char leads[] = {0, 0xC0, 0xE0, 0xF0};
    const int continuations = (codePoint >= 0x80) + (codePoint >= 0x800) + (codePoint >= 0x10000);
    text += static_cast<char>(leads[continuations] | codePoint >> 6 * continuations);
    for (int shift = 6 * (continuations - 1); shift >= 0; shift -= 6)
        text += static_cast<char>(0x80 | (codePoint >> shift & 0x3F));
}

// Moves the values from index `first` on out of the stack.
template <class Value>
std::vector<Value> PopFrom(std::vector<Value>& stack, size_t first) {
    const auto begin = stack.begin() + static_cast<ptrdiff_t>(first);
    std::vector<Value> values(std::make_move_iterator(begin), std::make_move_iterator(stack.end()));
    stack.erase(begin, stack.end());
    return values;
}

}   // namespace

class JsonBuilder {
public:
    explicit JsonBuilder(std::string_view text) : text(text) {
        Skip("\xEF\xBB\xBF");   // a byte order mark
        keys.reserve(maxUnindexedKeys);
        items.reserve(maxUnindexedKeys);
    }

    Json ReadDocument() {
        Json value = ReadValue(0);
        ExpectEnd();
        return value;
    }

    void ReadEach(const std::function<void(const Json&)>& onItem) {
        if (!SkipToken('[')) throw DataError("should be a list");
        ReadSequence(']', [&] { onItem(ReadValue(1)); });
        ExpectEnd();
    }

    bool isTrusted = true;   // allows comments and escaped zero bytes
    size_t maxValues = SIZE_MAX;

private:
    Json ReadValue(size_t depth) {
        if (++valueCount > maxValues) throw DataError("has too many values");
        if (depth > maxDepth) throw DataError("is nested too deeply");
        if (SkipToken('"')) return ReadString();
        if (Skip("{")) return ReadObject(depth + 1);
        if (Skip("[")) return ReadArray(depth + 1);
        if (Skip("true")) return true;
        if (Skip("false")) return false;
        if (Skip("null")) return nullptr;
        return ReadNumber();
    }

    // Reads comma-separated elements and the closing bracket.
    template <class ReadElement>
    void ReadSequence(char close, ReadElement readElement) {
        if (SkipToken(close)) return;
        do readElement();
        while (SkipToken(','));
        if (!SkipToken(close)) Fail(std::string("expected ',' or '") + close + "'");
    }

    Json ReadArray(size_t depth) {
        const size_t first = items.size();
        ReadSequence(']', [&] { items.push_back(ReadValue(depth)); });
        Json array = Json::MakeArray();
        array.items = PopFrom(items, first);
        return array;
    }

    // Of repeated keys, the last value counts.
    Json ReadObject(size_t depth) {
        const size_t firstKey = keys.size(), firstItem = items.size();
        std::map<std::string, size_t> keyIndex;   // a tree, since chosen keys could make a hash table quadratic
        auto indexOf = [&](const std::string& key) -> size_t {
            const auto own = keys.begin() + static_cast<ptrdiff_t>(firstKey);
            const size_t count = keys.size() - firstKey;
            if (count < maxUnindexedKeys) return std::find(own, keys.end(), key) - own;
            for (size_t index = keyIndex.size(); index < count; ++index) keyIndex[keys[firstKey + index]] = index;
            return keyIndex.try_emplace(key, count).first->second;
        };
        ReadSequence('}', [&] {
            if (!SkipToken('"')) Fail("expected a key");
            std::string key = ReadString();
            if (!SkipToken(':')) Fail("expected ':'");
            Json value = ReadValue(depth);
            if (const size_t index = firstItem + indexOf(key); index < items.size()) {
                items[index] = std::move(value);
            } else {
                keys.push_back(std::move(key));
                items.push_back(std::move(value));
            }
        });
        Json object = Json::MakeObject();
        object.keys = PopFrom(keys, firstKey);
        object.items = PopFrom(items, firstItem);
        return object;
    }

    // After the opening quote.
    std::string ReadString() {
        std::string result;
        for (;;) {
            const size_t plain = CountPlain(text.substr(position));
            result += text.substr(position, plain);
            position += plain;
            if (Skip("\"")) return result;
            const size_t start = position;
            if (Skip("\\")) ReadEscape(result);
            else if (static_cast<unsigned char>(Peek()) < 0x20) Fail("expected the end of the string");
            else if (DecodeUtf8(text, position)) result += text.substr(start, position - start);
            else Fail("invalid UTF-8");
        }
    }

    void ReadEscape(std::string& result) {
        constexpr std::string_view letters = "\"\\/bfnrt", meanings = "\"\\/\b\f\n\r\t";
        if (Skip("u")) return AppendUtf8(result, ReadCodePoint());
        const size_t index = letters.find(Peek());
        if (index == letters.npos) Fail("invalid escape");
        result += meanings[index];
        ++position;
    }

    // One UTF-16 unit, or a surrogate pair.
    char32_t ReadCodePoint() {
        const char32_t first = ReadHexUnit();
        if (first == 0 && !isTrusted) throw DataError("has a zero byte");
        if (first < 0xD800 || first > 0xDFFF) return first;
        const char32_t second = first < 0xDC00 && Skip("\\u") ? ReadHexUnit() : 0;
        if (second < 0xDC00 || second > 0xDFFF) Fail("unpaired surrogate");
        return 0x10000 + ((first - 0xD800) << 10) + (second - 0xDC00);
    }

    char32_t ReadHexUnit() {
        const std::string_view digits = text.substr(position, 4);
        uint16_t unit = 0;
        if (std::from_chars(digits.begin(), digits.end(), unit, 16).ptr - digits.begin() != 4)
            Fail("expected four hexadecimal digits");
        position += 4;
        return unit;
    }

    // An integer that is too large for 64 bits becomes a float.
    Json ReadNumber() {
        const size_t start = position;
        auto skipDigits = [this](const char* error) {
            if (SkipWhile(IsDigit).empty()) Fail(error);
        };
        Skip("-");
        if (!Skip("0")) skipDigits("expected a value");
        const size_t integerEnd = position;
        if (Skip(".")) skipDigits("expected a digit");
        if (Skip("e") || Skip("E")) {
            if (!Skip("+")) Skip("-");
            skipDigits("expected an exponent");
        }
        const char *begin = text.data() + start, *end = text.data() + position;
        if (int64_t whole = 0; position == integerEnd && std::from_chars(begin, end, whole).ec == std::errc())
            return whole;
        double number = 0;
        if (std::from_chars(begin, end, number).ec != std::errc()) Fail("number out of range");
        return number;
    }

    void SkipSpace() {
        for (;;) {
            SkipWhile([](char next) { return next == ' ' || next == '\n' || next == '\r' || next == '\t'; });
            if (!isTrusted || Peek() != '/') return;
            if (Skip("//")) {
                SkipWhile([](char next) { return next != '\n' && next != '\r'; });
            } else {
                const size_t end = Skip("/*") ? text.find("*/", position) : text.npos;
                if (end == text.npos) Fail("invalid comment");
                position = end + 2;
            }
        }
    }

    void ExpectEnd() {
        SkipSpace();
        if (position < text.size()) Fail("expected the end of the text");
    }

    char Peek() const { return position < text.size() ? text[position] : '\0'; }

    bool Skip(std::string_view expected) {
        if (!text.substr(position).starts_with(expected)) return false;
        position += expected.size();
        return true;
    }

    bool SkipToken(char token) {
        SkipSpace();
        return Skip({&token, 1});
    }

    template <class Predicate>
    std::string_view SkipWhile(Predicate predicate) {
        const std::string_view rest = text.substr(position);
        const std::string_view skipped(rest.begin(), std::find_if_not(rest.begin(), rest.end(), predicate));
        position += skipped.size();
        return skipped;
    }

    [[noreturn]] void Fail(const std::string& what) const {
        const std::string_view before = text.substr(0, position);
        const size_t lineStart = before.rfind('\n') + 1;   // 0 if there is no line break
        throw DataError("parse error at line " + std::to_string(std::ranges::count(before, '\n') + 1) + ", column " +
                        std::to_string(position - lineStart + 1) + ": " + what);
    }

    const std::string_view text;
    size_t position = 0, valueCount = 0;
    // The members of all open arrays and objects, outermost first.
    std::vector<std::string> keys;
    std::vector<Json> items;
};

Json Json::Parse(std::string_view text) { return JsonBuilder(text).ReadDocument(); }

Json Json::ParseUntrusted(std::string_view text, size_t maxValues) {
    JsonBuilder builder(text);
    builder.isTrusted = false;
    builder.maxValues = maxValues;
    return builder.ReadDocument();
}

void Json::ParseEach(std::string_view text, const std::function<void(const Json&)>& onItem) {
    JsonBuilder(text).ReadEach(onItem);
}

}   // namespace engine
