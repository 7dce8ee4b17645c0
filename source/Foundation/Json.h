#pragma once

#include "Foundation/Value.h"

#include <string>
#include <string_view>
#include <vector>

namespace Foundation {

// Text that is not JSON, with the place where reading stopped. Lines and columns count from 1.
class JsonError : public FormatError {
public:
    JsonError(std::string message, std::string problem, int line, int column)
        : FormatError(std::move(message)), problem(std::move(problem)), line(line), column(column) {}

    // The message without the place.
    const std::string &Problem() const { return problem; }
    int Line() const { return line; }
    int Column() const { return column; }

private:
    std::string problem;
    int line;
    int column;
};

// JSON text to values and back. Whole numbers are read as 64-bit integers, all others as doubles; dictionaries keep the
// order of the text, and the last of several equal keys is used.
namespace Json {

// Deeper nesting is an error, both in a text and in a tree, so that no input can exhaust the stack.
inline constexpr int MaxDepth = 1000;
// Throws a FormatError if the depth exceeds MaxDepth. Call this wherever a tree is walked by recursion.
void CheckDepth(int depth);

// The whole text as one value; anything wrong with it is a JsonError.
Value Parse(std::string_view text);
// Reads the first value and removes it from the text; anything may follow it.
Value TakeValue(std::string_view &text);

// The line on which the value at the path begins; if it is missing, that of its nearest parent. The path holds keys and
// list indices, such as {"fields", "rewards", "2"}. The text must be valid, and is read again, so ask only when there
// is something to report.
int LineOf(std::string_view text, const std::vector<std::string> &path);

// Called with each value that has no JSON form: objects, callbacks and members of enumerations.
using ForeignValueHandler = void (*)(const Value &value);

// Writes a value as JSON. With `indent`, each member and element gets its own line; otherwise there are no blanks. A
// foreign value becomes its type's name between question marks.
std::string Stringify(const Value &value, bool indent = false, ForeignValueHandler onForeign = nullptr);

// A copy in which the keys of all dictionaries stand in the order of Culture.h, so that equal trees give equal texts.
Value WithSortedKeys(const Value &value);

// Rewrites relaxed JSON, whose names have no quotes and whose texts have single ones: {a:1, b:'x'}. The rewriting looks
// at characters only: so a text must not contain a single quote, and "::" stands for a colon in it.
std::string ToStrict(std::string_view relaxed);

}

}

using namespace Foundation;
