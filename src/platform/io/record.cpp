#include "platform/io/record.h"

#include <set>

#include "platform/base/log.h"

namespace engine {

constexpr size_t maxErrors = 100;   // one text from outside can hold thousands

void Reader::Error(const std::string& what) {
    if (errors.size() == maxErrors) return;
    std::string text = source;
    for (size_t index = 0; index < keyPath.size(); ++index) text += (index == 0 ? ": " : ".") + keyPath[index];
    text += ": " + what;
    if (logsErrors) LogError(text);
    errors.push_back(text);
}

namespace {

class FieldReader : public FieldVisitor {
public:
    FieldReader(const Json& from, Reader& reader) : from(from), reader(reader) {}

    // Reports keys that match no field.
    void Finish() {
        if (reader.unknown == Reader::Unknown::Ignored) return;
        for (size_t index = 0; index < from.Size(); ++index) {
            if (!known.contains(from.Key(index))) reader.Error("\"" + from.Key(index) + "\" is unknown");
        }
    }

private:
    void Visit(const char* name, void* value, const ValueType& type) override {
        if (reader.unknown == Reader::Unknown::Error) known.insert(name);
        const Json* found = from.Find(name);
        if (!found) return;
        Reader::Scope scope(reader, name);
        type.read(*found, value, reader);
    }

    const Json& from;
    Reader& reader;
    std::set<std::string, std::less<>> known;
};

class FieldWriter : public FieldVisitor {
public:
    Json object = Json::MakeObject();

private:
    void Visit(const char* name, void* value, const ValueType& type) override { object.Set(name, type.write(value)); }
};

class FieldDescriber : public FieldVisitor {
public:
    std::string text;

private:
    void Visit(const char* name, void*, const ValueType& type) override {
        text += (text.empty() ? "" : ", ") + std::string(name) + ": " + type.describe();
    }
};

class FieldValidator : public FieldVisitor {
public:
    explicit FieldValidator(Reader& reader) : reader(reader) {}

private:
    void Visit(const char* name, void* value, const ValueType& type) override {
        Reader::Scope scope(reader, name);
        type.validate(value, reader);
    }

    Reader& reader;
};

template <class Number>
void ReadNumber(const Json& from, Number& value, Reader& reader) {
    if (!from.IsNumber()) return reader.Error("should be a number");
    if constexpr (std::is_integral_v<Number>) {
        constexpr int64_t limit = int64_t{1} << 53;   // leaves room for calculations
        int64_t integer = from.AsInt();
        value = static_cast<Number>(integer);
        if (value != integer || integer < -limit || integer > limit) reader.Error("is too large");
    } else {
        value = static_cast<Number>(from.AsNumber());
    }
}

}   // namespace

void ReadFields(const Json& from, Fields fields, Reader& reader) {
    if (!from.IsObject()) return reader.Error("should be an object");
    FieldReader visitor(from, reader);
    fields.visit(fields.record, visitor);
    visitor.Finish();
}

Json WriteFields(Fields fields) {
    FieldWriter visitor;
    fields.visit(fields.record, visitor);
    return std::move(visitor.object);
}

void ValidateFields(Fields fields, Reader& reader) {
    FieldValidator visitor(reader);
    fields.visit(fields.record, visitor);
}

std::string DescribeFields(Fields fields) {
    FieldDescriber visitor;
    fields.visit(fields.record, visitor);
    return "{ " + visitor.text + " }";
}

void ReadValue(const Json& from, bool& value, Reader& reader) {
    if (from.GetType() == Json::Type::Bool) value = from.AsBool();
    else if (from.IsNumber()) value = from.AsNumber() != 0;
    else reader.Error("should be true or false");
}

void ReadValue(const Json& from, int& value, Reader& reader) { ReadNumber(from, value, reader); }
void ReadValue(const Json& from, int64_t& value, Reader& reader) { ReadNumber(from, value, reader); }
void ReadValue(const Json& from, float& value, Reader& reader) { ReadNumber(from, value, reader); }
void ReadValue(const Json& from, double& value, Reader& reader) { ReadNumber(from, value, reader); }

void ReadValue(const Json& from, std::string& value, Reader& reader) {
    if (from.AsString().size() > reader.maxTextSize) reader.Error("is too long");
    else if (from.IsString()) value = from.AsString();
    else if (from.IsNull()) value.clear();
    else reader.Error("should be a string");
}

void ReadValue(const Json& from, Vec2& value, Reader& reader) {
    if (from.IsNumber()) value = Vec2{1, 1} * static_cast<float>(from.AsNumber());
    else if (from.IsObject())
        value = {static_cast<float>(from["x"].AsNumber()), static_cast<float>(from["y"].AsNumber())};
    else if (from.Size() == 2 && from[0].IsNumber() && from[1].IsNumber()) {
        value = {static_cast<float>(from[0].AsNumber()), static_cast<float>(from[1].AsNumber())};
    } else reader.Error("should be [x, y]");
}

void ReadValue(const Json& from, Color& value, Reader& reader) {
    float* channels[] = {&value.red, &value.green, &value.blue, &value.alpha};
    const std::string& text = from.AsString();
    bool hex = (text.size() == 7 || text.size() == 9) && text[0] == '#' &&
               text.find_first_not_of("0123456789abcdefABCDEF", 1) == std::string::npos;
    if (hex) {
        for (size_t index = 0; 2 * index + 1 < text.size(); ++index) {
            *channels[index] = static_cast<float>(std::stoi(text.substr(2 * index + 1, 2), nullptr, 16)) / 255;
        }
    } else if (from.IsArray() && (from.Size() == 3 || from.Size() == 4)) {
        for (size_t index = 0; index < from.Size(); ++index)
            *channels[index] = static_cast<float>(from[index].AsNumber());
    } else reader.Error("should be a colour such as \"#38D6FF\"");
}

Json WriteValue(Vec2 value) {
    Json list = Json::MakeArray();
    list.Add(value.x);
    list.Add(value.y);
    return list;
}

Json WriteValue(Color value) {
    Json list = Json::MakeArray();
    for (float channel : {value.red, value.green, value.blue, value.alpha}) list.Add(channel);
    return list;
}

}   // namespace engine
