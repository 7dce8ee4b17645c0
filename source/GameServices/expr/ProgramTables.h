#pragma once

#include "Foundation/Streams.h"
#include "Foundation/Value.h"

#include <map>

namespace gs::expr {

// The names and constants that the code of a program refers to by index. They are stored after the code: first the
// number of names, and the names, each with its length in front; then the number of constants, and the constants as one
// BSON array.
class ProgramTables {
public:
    // Adds the name, and returns its index. Equal names share an index.
    int32_t addString(std::string_view name);
    // The constant can be null, a boolean, a 64-bit integer, a double or a text.
    int32_t addConstant(const Value &constant);

    // stringAt and constantAt throw an ExpressionError if the table lacks the index.
    const std::string &stringAt(int32_t index) const { return entry(stringTable, index); }
    const Value &constantAt(int32_t index) const { return entry(constantTable, index); }

    void emitTables(Stream &output) const;
    // Throws a FormatError if the tables are cut off.
    static ProgramTables read(Stream &input);

private:
    template <typename T>
    static const T &entry(const std::vector<T> &table, int32_t index) {
        if (size_t(index) >= table.size())
            throwOutside(index);
        return table[size_t(index)];
    }
    [[noreturn]] static void throwOutside(int32_t index);

    std::vector<std::string> stringTable;
    std::vector<Value> constantTable;
    std::map<std::string, int32_t, std::less<>> stringIndices;
    // The keys are the constants' kinds and bytes, so that 1 and 1.0 stay apart.
    std::map<std::pair<ValueKind, Bytes>, int32_t> constantIndices;
};

}
