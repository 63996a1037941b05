#pragma once

#include <span>
#include <string>
#include <vector>

// Writes or reads one record in the published binary format MS-NRBF. The record names itself in `className` and lists
// its fields with RECORD: strings, ints, enums and std::arrays of ints.
//
// Both directions run the same code. Where the writer appends a part of the layout, the reader requires exactly those
// bytes, so the input chooses nothing but the values: no type, no object reference and no array length.
class ObjectStream {
public:
    ObjectStream() = default;   // for writing
    explicit ObjectStream(std::string_view bytes) : isReading(true), input(bytes) {}

    // Returns false if the bytes being read are anything but one whole record of this class.
    template <class Type>
    bool Transfer(Type& record) {
        std::vector<Member> members;
        auto describe = [&](const char* name, auto& value) { members.push_back({name, KindOf(value)}); };
        record.VisitFields(describe);
        BeginObject(Type::className, members);
        auto transfer = [&](const char* name, auto& value) { TransferMember(name, value); };
        record.VisitFields(transfer);
        return EndObject();
    }
    const std::string& Bytes() const { return output; }

private:
    enum class Kind : char { Primitive = 0, String = 1, Class = 4, PrimitiveArray = 7 };
    struct Member {
        std::string name;
        Kind kind;
    };

    template <class Value>
    static Kind KindOf(const Value&) {
        if constexpr (std::is_same_v<Value, int>) return Kind::Primitive;
        else if constexpr (std::is_same_v<Value, std::string>) return Kind::String;
        else return std::is_enum_v<Value> ? Kind::Class : Kind::PrimitiveArray;
    }

    void BeginObject(const std::string& className, const std::vector<Member>& members);
    void BeginClass(int objectId, const std::string& className, const std::vector<Member>& members);
    void TransferMember(const char*, int& value) { TransferInt(value); }
    void TransferMember(const char*, std::string& value);
    void TransferMember(const char*, std::span<int> values);
    template <class Enum>
        requires std::is_enum_v<Enum>
    void TransferMember(const char* name, Enum& value) {
        int number = static_cast<int>(value);
        TransferEnum(name, number);
        value = static_cast<Enum>(number);
    }
    void TransferEnum(const std::string& memberName, int& value);
    bool EndObject();

    void TransferByte(char& value);
    void TransferInt(int& value);
    void TransferString(std::string& value);
    // Constant parts of the layout.
    void FixedByte(char value);
    void FixedInt(int value);
    void FixedString(const std::string& value);

    bool isReading = false, isValid = true;
    std::string_view input;   // what is left to read
    std::string output;
    int nextObjectId = 3;                                 // after the record and its library
    std::vector<std::pair<int, std::span<int>>> arrays;   // by object id; they follow the record
};
