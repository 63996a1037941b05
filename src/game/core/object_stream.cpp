/*
 * Lays out a record as a header, a library entry, the class description, the members' values and
 * finally the contents of its arrays. Every part ends in TransferByte or TransferString, which
 * append to output or consume input depending on isReading. A mismatch or a short input clears
 * isValid, which is never set again and stops further reading, so the steps need no error checks
 * and EndObject gives the verdict. By then a failed read may already have changed some fields of
 * the record.
 */
#include "game/core/object_stream.h"

namespace {

// The format's record types.
constexpr char streamHeader = 0, classWithMembersAndTypes = 5, binaryObjectString = 6, memberReference = 9,
               messageEnd = 11, binaryLibrary = 12, arraySinglePrimitive = 15;
constexpr char int32Type = 8;
constexpr int rootId = 1, libraryId = 2;
// Part of the bytes that a reader compares, so changing it makes records written before
// unreadable.
constexpr const char* libraryName = "Skyrovant";

std::string EnumClassOf(const std::string& memberName) { return memberName + "Enum"; }

}   // namespace

void ObjectStream::BeginObject(const std::string& className, const std::vector<Member>& members) {
    constexpr int noHeaders = -1, majorVersion = 1, minorVersion = 0;
    FixedByte(streamHeader);
    for (int value : {rootId, noHeaders, majorVersion, minorVersion}) FixedInt(value);
    FixedByte(binaryLibrary);
    FixedInt(libraryId);
    FixedString(libraryName);
    BeginClass(rootId, className, members);
}

void ObjectStream::BeginClass(int objectId, const std::string& className, const std::vector<Member>& members) {
    FixedByte(classWithMembersAndTypes);
    FixedInt(objectId);
    FixedString(className);
    FixedInt(static_cast<int>(members.size()));
    // The description goes column by column: all names, then all kinds, then the extra type
    // details. Merging the loops would change the layout. Strings have no extra details.
    for (const Member& member : members) FixedString(member.name);
    for (const Member& member : members) FixedByte(static_cast<char>(member.kind));
    for (const Member& member : members) {
        if (member.kind == Kind::Class) {
            FixedString(EnumClassOf(member.name));
            FixedInt(libraryId);
        } else if (member.kind != Kind::String) {
            FixedByte(int32Type);
        }
    }
    FixedInt(libraryId);
}

void ObjectStream::TransferMember(const char*, std::string& value) {
    FixedByte(binaryObjectString);
    // Strings, arrays and enums each take the next id in member order, and ints take none. For an
    // int, a string, an array and an enum, the ids are 3 for the string, 4 for the array and -5
    // for the enum.
    FixedInt(nextObjectId++);
    TransferString(value);
}

void ObjectStream::TransferMember(const char*, std::span<int> values) {
    FixedByte(memberReference);
    FixedInt(nextObjectId);
    // Only the reference goes here; EndObject transfers the elements. The span points into the
    // record's own storage, which must stay in place until then.
    arrays.emplace_back(nextObjectId++, values);
}

// An enum is a class of one member. Value types have negative ids.
void ObjectStream::TransferEnum(const std::string& memberName, int& value) {
    BeginClass(-nextObjectId++, EnumClassOf(memberName), {{"value__", Kind::Primitive}});
    TransferInt(value);
}

bool ObjectStream::EndObject() {
    for (auto [objectId, values] : arrays) {
        FixedByte(arraySinglePrimitive);
        FixedInt(objectId);
        FixedInt(static_cast<int>(values.size()));
        FixedByte(int32Type);
        for (int& value : values) TransferInt(value);
    }
    FixedByte(messageEnd);
    // Bytes left over fail the read. When writing, input is empty and this test passes.
    return isValid && input.empty();
}

// Primitives

void ObjectStream::TransferByte(char& value) {
    if (!isReading) return output.push_back(value);
    isValid &= !input.empty();
    if (!isValid) return;
    value = input.front();
    input.remove_prefix(1);
}

// Little-endian.
void ObjectStream::TransferInt(int& value) {
    uint32_t result = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        // When reading, this byte is only a placeholder that TransferByte overwrites. When
        // writing, 300 goes out as 2C 01 00 00 in hexadecimal.
        auto byte = static_cast<char>(static_cast<uint32_t>(value) >> shift);
        TransferByte(byte);
        // Going through unsigned char prevents sign extension: a byte of 0x80 or more would
        // otherwise also set the higher bits.
        result |= uint32_t{static_cast<unsigned char>(byte)} << shift;
    }
    value = static_cast<int>(result);
}

// The length comes first: seven bits per byte, low bits first, and the high bit set if more follow.
void ObjectStream::TransferString(std::string& value) {
    constexpr int maxShift = 28, more = 0x80;
    size_t length = 0;
    for (int shift = 0; isValid; shift += 7) {
        // A length of 300 gives AC, its low seven bits plus the high bit, then 02. Reading them
        // back gives 44 + (2 << 7) = 300.
        size_t rest = value.size() >> shift;
        auto byte = static_cast<char>(rest >= more ? rest | more : rest);
        TransferByte(byte);
        length |= static_cast<size_t>(byte & (more - 1)) << shift;
        if (!(byte & more)) break;
        // Allows five bytes at most: a fifth, at shift 28, that still announces another one fails
        // the transfer.
        isValid &= shift < maxShift;
    }
    if (!isReading) {
        output += value;
        return;
    }
    // Must come before remove_prefix, whose behaviour is undefined for more bytes than are left.
    isValid &= length <= input.size();
    if (!isValid) return;
    value = input.substr(0, length);
    input.remove_prefix(length);
}

void ObjectStream::FixedByte(char value) {
    // Starts as the expected value, so a writer emits it; a reader replaces it with the input's
    // byte and then compares.
    char actual = value;
    TransferByte(actual);
    isValid &= actual == value;
}

void ObjectStream::FixedInt(int value) {
    int actual = value;
    TransferInt(actual);
    isValid &= actual == value;
}

void ObjectStream::FixedString(const std::string& value) {
    std::string actual = value;
    TransferString(actual);
    isValid &= actual == value;
}
