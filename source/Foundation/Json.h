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
// order of the text, and the last of several equal keys counts.
namespace Json {

// Deeper nesting is an error, both in a text and in a tree, so that no input can exhaust the stack.
inline constexpr int MaxDepth = 1000;
// For everybody who walks a tree by recursion: beyond that depth, a FormatError.
void CheckDepth(int depth);

// The whole text as one value; anything wrong with it is a JsonError.
Value Parse(std::string_view text);
// Takes the first value off the text, whatever follows it.
Value TakeValue(std::string_view &text);

// The line on which the value at the path begins, for messages about what a valid text says. The path holds keys and
// list indices: LineOf(text, {"fields", "rewards", "2"}); a missing value gives the line of its nearest parent. It
// reads the text again, so ask only when there is something to report.
int LineOf(std::string_view text, const std::vector<std::string> &path);

// Called with each value that has no JSON form: objects, callbacks and members of enumerations.
using ForeignValueHandler = void (*)(const Value &value);

// Without any blanks, or with every member and element on a line of its own. A foreign value is written as its type's
// name between question marks.
std::string Stringify(const Value &value, bool indent = false, ForeignValueHandler onForeign = nullptr);

// A copy in which the keys of all dictionaries stand in the order of Culture.h, so that equal trees give equal texts.
Value WithSortedKeys(const Value &value);

// Rewrites relaxed JSON, with names that lack their quotes and texts in single ones: {a:1, b:'x'}. Neither may stand
// within a text, since the rewriting looks at characters only; "::" gives a colon there.
std::string ToStrict(std::string_view relaxed);

}

}

using namespace Foundation;
