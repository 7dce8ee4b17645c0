/*
 * Gathers a program's names and constants without duplicates, and converts both tables to and from
 * little-endian bytes. Adding goes through a map beside each vector, which gives an equal entry's
 * index or the next free one; the vectors hold the entries in index order. The emitting and
 * reading functions mirror each other step by step, so a change to one needs the same change to
 * the other. Reading fills only the vectors, as the maps serve adding alone.
 */
#include "GameServices/expr/ProgramTables.h"

#include "GameServices/expr/ExpressionError.h"

namespace gs::expr {

namespace {

constexpr std::endian tableOrder = std::endian::little;

enum class BsonType : uint8_t { End = 0, Double = 0x01, Text = 0x02, Bool = 0x08, Null = 0x0a, Int64 = 0x12 };

// Writes the length in groups of seven bits, the lowest first, with the high bit set on each group
// but the last. A length of 300 becomes 0xAC 0x02.
void emitString(Stream &output, std::string_view text) {
    size_t length = text.size();
    for (; length >= 0x80; length >>= 7)
        output.Write(uint8_t(length | 0x80), tableOrder);
    output.Write(uint8_t(length), tableOrder);
    output.Write(ByteView(text));
}

std::string ReadTableText(Stream &input, size_t length) {
    // Compares with what is left before reading, so that a corrupt length is refused first. The
    // subtraction also avoids adding a huge length to the position, which could overflow.
    if (length > input.Length() - input.Position())
        throw FormatError("The program is cut off");
    return std::string(ByteView(input.ReadBytes(length)).Text());
}

std::string ReadTableName(Stream &input) {
    size_t length = 0;
    uint8_t group = 0x80;
    // Reverses emitString: 0xAC 0x02 gives 44 + (2 << 7) = 300. It stops after five groups even if
    // the fifth has its high bit set.
    for (int shift = 0; (group & 0x80) && shift < 35; shift += 7) {
        group = input.Read<uint8_t>(tableOrder);
        length |= size_t(group & 0x7f) << shift;
    }
    return ReadTableText(input, length);
}

void WriteTerminated(Stream &output, std::string_view text) {
    output.Write(ByteView(text));
    output.Write(uint8_t(0), tableOrder);
}

struct BsonElement {
    BsonType type;
    Bytes content;
};

// The content serves both as the stored form and as part of the key in addConstant. Doubles are
// therefore told apart by their bits, and 0.0 and -0.0 get separate entries.
BsonElement ToBson(const Value &constant) {
    MemoryStream content;
    switch (constant.Kind()) {
    case ValueKind::Null:
        return {BsonType::Null, {}};
    case ValueKind::Bool:
        return {BsonType::Bool, {uint8_t(constant.Get<bool>())}};
    case ValueKind::Int64:
        content.Write(constant.Get<int64_t>(), tableOrder);
        return {BsonType::Int64, content.TakeContent()};
    case ValueKind::Double:
        content.Write(constant.Get<double>(), tableOrder);
        return {BsonType::Double, content.TakeContent()};
    default:
        // The length counts the terminating zero: "abc" is stored as 4, the three letters and a
        // zero byte.
        content.Write(uint32_t(constant.AsText().size() + 1), tableOrder);
        WriteTerminated(content, constant.AsText());
        return {BsonType::Text, content.TakeContent()};
    }
}

Value FromBson(BsonType type, Stream &input) {
    switch (type) {
    case BsonType::Null:
        return nullptr;
    case BsonType::Bool:
        return input.Read<uint8_t>(tableOrder) != 0;
    case BsonType::Int64:
        return input.Read<int64_t>(tableOrder);
    case BsonType::Double:
        return input.Read<double>(tableOrder);
    case BsonType::Text: {
        // Takes the terminating zero off the length, and the next read consumes it. A stored
        // length of 0 wraps around to 4294967295, which ReadTableText refuses unless that much
        // input is left.
        const std::string text = ReadTableText(input, input.Read<uint32_t>(tableOrder) - 1);
        input.Read<uint8_t>(tableOrder);
        return text;
    }
    default:
        throw FormatError(Format("A constant of the unknown type {0}", uint8_t(type)));
    }
}

void emitConstants(Stream &output, const std::vector<Value> &constants) {
    MemoryStream elements;
    for (size_t index = 0; index < constants.size(); ++index) {
        const BsonElement element = ToBson(constants[index]);
        elements.Write(uint8_t(element.type), tableOrder);
        WriteTerminated(elements, ToText(index));
        elements.Write(element.content);
    }
    elements.Write(uint8_t(BsonType::End), tableOrder);
    // The size includes its own four bytes and the end mark. A single null constant takes 1 + 2 +
    // 1 bytes of elements, so 8 is written.
    output.Write(uint32_t(sizeof(uint32_t) + elements.Length()), tableOrder);
    output.Write(elements.Content());
}

std::vector<Value> ReadConstants(Stream &input) {
    std::vector<Value> constants;
    input.Read<uint32_t>(tableOrder);
    for (BsonType type; (type = BsonType(input.Read<uint8_t>(tableOrder))) != BsonType::End;) {
        // Skips the element's name, which is only its index.
        while (input.Read<uint8_t>(tableOrder) != 0) {
        }
        constants.push_back(FromBson(type, input));
    }
    return constants;
}

}

int32_t ProgramTables::addString(std::string_view name) {
    // The table's size before the insertion is the new entry's index. If the name is already
    // there, emplace leaves the old index in place.
    const auto [entry, isNew] = stringIndices.emplace(name, int32_t(stringTable.size()));
    if (isNew)
        stringTable.emplace_back(name);
    return entry->second;
}

int32_t ProgramTables::addConstant(const Value &constant) {
    const auto [entry, isNew] =
        constantIndices.emplace(std::pair(constant.Kind(), ToBson(constant).content), int32_t(constantTable.size()));
    if (isNew)
        constantTable.push_back(constant);
    return entry->second;
}

void ProgramTables::emitTables(Stream &output) const {
    output.Write(int32_t(stringTable.size()), tableOrder);
    for (const std::string &name : stringTable)
        emitString(output, name);
    output.Write(int32_t(constantTable.size()), tableOrder);
    if (!constantTable.empty())
        emitConstants(output, constantTable);
}

ProgramTables ProgramTables::read(Stream &input) {
    ProgramTables tables;
    for (int32_t left = input.Read<int32_t>(tableOrder); left > 0; --left)
        tables.stringTable.push_back(ReadTableName(input));
    // The count only tells whether an array follows, as emitTables writes none for an empty table.
    // The array's end mark decides how many constants are read.
    if (input.Read<int32_t>(tableOrder) > 0)
        tables.constantTable = ReadConstants(input);
    return tables;
}

// A negative index ends up here too, as the cast in entry() makes it larger than any table.
void ProgramTables::throwOutside(int32_t index) { throw ExpressionError("No table entry {0}", index); }

}
