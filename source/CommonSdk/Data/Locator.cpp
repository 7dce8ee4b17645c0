/*
 * Turns paths and key sequences into steps, and reads, stores or removes the value that the steps
 * lead to. PathReader splits one path; SplitObjKeyPath joins the steps of several keys.
 * PathLocator walks the steps in its constructor and keeps in `tip` and `tipIndex` how far it
 * came, so that Set can go on from there and Del can tell whether the path was complete. A text
 * step needs a dictionary and a number step a list, so the first step has to be a text: the root
 * is a dictionary.
 */
#include "CommonSdk/Data/Locator.h"

#include "Foundation/Conversion.h"
#include "Foundation/Lenient.h"
#include "Foundation/Numbers.h"
#include "Foundation/Types.h"

#include <array>

namespace Kelvane::CommonSdk {

namespace {

// Consumes `rest` from the front, so a reader serves for one path only. "a.b[3]" gives the texts
// "a" and "b" and the number 3.
class PathReader {
public:
    explicit PathReader(std::string_view path) : rest(path) {}

    std::optional<PathSteps> Read() {
        // A path begins with a key, even an empty one: "" gives the single step "", and "[3]"
        // gives "" and 3.
        PathSteps steps{TakeKey()};
        while (!rest.empty()) {
            if (steps.size() == Json::MaxDepth)
                return std::nullopt;
            // Digits after a "." are a key as well: "a.3" ends with the text "3", "a[3]" with the
            // number 3.
            if (TakeCharacter() == '.')
                steps.push_back(TakeKey());
            else if (const std::string_view digits = TakeDigits(); !digits.empty() && TakeIndexEnd())
                steps.emplace_back(Parse<int32_t>(digits));
            else
                return std::nullopt;
        }
        return steps;
    }

private:
    // Needs at least one character in `rest`, which the callers test first.
    char TakeCharacter() {
        const char first = rest.front();
        rest.remove_prefix(1);
        return first;
    }

    // Reads a key. A backslash is dropped, and makes a "." or "[" after it a part of the key. A backslash at the very
    // end is kept.
    std::string TakeKey() {
        std::string key;
        while (!rest.empty() && rest.front() != '.' && rest.front() != '[') {
            char character = TakeCharacter();
            if (character == '\\' && !rest.empty())
                character = TakeCharacter();
            else if (character == '\\')
                return key + character;
            if (character != '\\')
                key += character;
        }
        return key;
    }

    std::string_view TakeDigits() {
        // If only digits are left, the search returns npos, and substr takes the whole rest.
        const std::string_view digits = rest.substr(0, rest.find_first_not_of("0123456789"));
        rest.remove_prefix(digits.size());
        return digits;
    }

    // Whether the index ends here: with a "]", which is skipped, or before a ".", a "[" or the end of the text.
    bool TakeIndexEnd() {
        if (rest.starts_with(']')) {
            rest.remove_prefix(1);
            return true;
        }
        return rest.empty() || rest.front() == '.' || rest.front() == '[';
    }

    std::string_view rest;
};

}

std::optional<PathSteps> SplitObjPath(std::string_view path) { return PathReader(path).Read(); }

std::optional<PathSteps> SplitObjKeyPath(std::span<const Value> keys) {
    PathSteps steps;
    for (const Value &key : keys) {
        if (key.IsNumber())
            steps.push_back(key);
        // Nulls and booleans add no step.
        if (!key.IsText())
            continue;
        const std::optional<PathSteps> more = SplitObjPath(key.AsText());
        if (!more)
            return std::nullopt;
        steps.insert(steps.end(), more->begin(), more->end());
    }
    // PathLocator needs at least one step, since it subtracts 1 from their number to get
    // `lastIndex`. The limit is tested again because several short paths can add up to a long one.
    if (steps.empty() || steps.size() > Json::MaxDepth)
        return std::nullopt;
    return steps;
}

std::string BuildDottedPath(std::span<const Value> keys) {
    std::string path;
    // Puts the dot before each name but the first: "a", 3, "b" gives "a[3].b".
    bool hasName = false;
    for (const Value &key : keys) {
        const std::string text = TryConvert<std::string>(key).value_or("");
        if (key.IsNumber())
            path += "[" + text + "]";
        else
            path += (std::exchange(hasName, true) ? "." : "") + text;
    }
    return path;
}

std::string_view TypeNameOf(const Value &value) {
    // Indexed by ValueKind, so the order must match that enumeration. The empty entries hold the
    // places of the kinds that the switch names itself.
    static constexpr std::array<std::string_view, 17> names{
        "null",   "Boolean", "SByte",  "Byte", "Int16",  "UInt16", "Int32",        "UInt32", "Int64",
        "UInt64", "Single",  "Double", "",     "String", "List`1", "Dictionary`2", ""};
    switch (value.Kind()) {
    case ValueKind::Enum:
        return value.Enum().Name();
    case ValueKind::Object:
        return Type::Of(value.BoxedType()).Name();
    default:
        return names[size_t(value.Kind())];
    }
}

bool IsSimpleType(const Value &value) {
    if (value.IsNull())
        throw ArgumentMissingError("value");
    return value.IsNumber() || value.Is<bool>() || value.IsText();
}

KeyLocator::KeyLocator(Dictionary dict, std::string_view key) : dict(std::move(dict)), key(key) {
    // The parameter of the same name has been moved from, so the member must be tested.
    if (!this->dict)
        throw ArgumentMissingError("dict");
}

Value KeyLocator::Get() const { return ValueAt(dict, key); }

PathLocator::PathLocator(const Dictionary &root, PathSteps steps)
    : subscripts(std::move(steps)), lastIndex(subscripts.size() - 1), tip(root) {
    for (; tipIndex < lastIndex; ++tipIndex) {
        std::optional<Value> next = Take(subscripts[tipIndex]);
        // The step after this one decides which container is needed here. If another kind is
        // found, the walk ends: `value` stays empty, and `tip` remains the last container that
        // fits its step.
        const bool needsDictionary = subscripts[tipIndex + 1].IsText();
        if (!next || !(needsDictionary ? next->IsDictionary() : next->IsList()))
            return;
        tip = *std::move(next);
    }
    value = Take(subscripts[lastIndex]);
}

std::optional<Value> PathLocator::Take(const Value &step) const {
    if (step.IsText()) {
        const Value *found = tip.IsDictionary() ? tip.AsDictionary().Find(step.AsText()) : nullptr;
        return found ? std::optional(*found) : std::nullopt;
    }
    if (!tip.IsList())
        return std::nullopt;
    const int32_t index = Convert<int32_t>(step);
    const List list = tip.AsList();
    if (index >= 0 && size_t(index) >= list.Count())
        return std::nullopt;
    return list[size_t(index)];
}

void PathLocator::Store(const Value &step, Value stored) {
    if (step.IsText())
        return tip.AsDictionary().Set(step.AsText(), std::move(stored));
    // A negative index becomes a huge number here, and so fails the test for the limit. A list of
    // 3 accepts indices up to 10002.
    const size_t index = size_t(Convert<int32_t>(step));
    const List list = tip.AsList();
    if (index >= list.Count() + MaxPadding)
        throw OutOfRangeError(
            Format("Index {0} is too far behind a list of {1}", Convert<int32_t>(step), list.Count()));
    if (index >= list.Count())
        list.Resize(index + 1);
    list[index] = std::move(stored);
}

// Continues where the constructor stopped. For "a.b.c" in {"a": {}}, `tip` is the inner dictionary
// and `tipIndex` is 1: the loop stores a new dictionary as "b", and the last line stores the value
// in it as "c". `value` is left alone, so Get and Exists still tell what the constructor found.
void PathLocator::Set(Value newValue) {
    for (; tipIndex < lastIndex; ++tipIndex) {
        const Value link = subscripts[tipIndex + 1].IsText() ? Value(Dictionary()) : Value(List());
        Store(subscripts[tipIndex], link);
        // The tree and `tip` share this container, so what is stored in `tip` next appears in the
        // tree.
        tip = link;
    }
    Store(subscripts[lastIndex], std::move(newValue));
}

void PathLocator::Del() {
    // The walk ended early, so there is nothing to remove.
    if (tipIndex < lastIndex)
        return;
    const Value &step = subscripts[lastIndex];
    // Cutting at index 1 turns [7, 8, 9] into [7]. An index beyond the end, or a negative one,
    // which becomes huge as a size_t, changes nothing.
    if (step.IsText())
        tip.AsDictionary().Remove(step.AsText());
    else if (const List list = tip.AsList(); size_t(Convert<int32_t>(step)) < list.Count())
        list.Resize(size_t(Convert<int32_t>(step)));
}

}
