/*
 * Checks, applies and computes deltas, the lists of path changes that update a tree. WithDelta()
 * works on a clone, so the caller's tree is untouched if a change fails halfway;
 * WithDeltaIfItFits() and ExactDelta() build on it and turn its errors into null.
 */
#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Bytes.h"
#include "Foundation/Text.h"

#include <algorithm>

namespace StandIns {

std::string RequiredText(const Dictionary &tree, std::string_view key) {
    const Value value = ValueAt(tree, key);
    if (!value.IsText() || value.AsText().empty())
        throw ArgumentError(Format("\"{0}\" must be a text", key));
    return std::string(value.AsText());
}

// Throws if the path leads far behind the end of a list. Clients add items at the end, and only skip an index where the
// item is a number that JSON can't hold.
static void CheckPadding(const Dictionary &tree, std::string_view path) {
    constexpr size_t mostPadding = 16;
    Value place = tree;
    for (const Value &step : Data::SplitObjPath(path).value_or(std::vector<Value>())) {
        if (step.IsText()) {
            place = ValueAt(Data::As(place), step.AsText());
            continue;
        }
        // A negative index becomes a huge size_t, and is refused below as well.
        const size_t index = size_t(Convert<int32_t>(step));
        const size_t count = place.IsList() ? place.AsList().Count() : 0;
        // With 3 items, index 19 still passes and 20 throws.
        if (index > count + mostPadding)
            throw OutOfRangeError("A delta reaches far behind the end of a list");
        // Behind the end the place is null, so a further index is measured against an empty list.
        place = index < count ? place.AsList()[index] : Value();
    }
}

bool IsDelta(const Value &value) {
    const auto isChange = [](const Value &item) {
        const List change = item.IsList() ? item.AsList() : List();
        return !change.IsEmpty() && change.Count() <= 2 && change[0].IsText();
    };
    // An empty list passes too, as a delta without changes.
    return value.IsList() && std::ranges::all_of(value.AsList().Items(), isChange);
}

Dictionary WithDelta(const Dictionary &tree, const List &delta) {
    const Dictionary changed = Data::Clone(tree);
    // Changes are applied one at a time, so that each path is checked against the lists as the
    // earlier changes left them.
    for (const Value &entry : Data::Clone(delta)) {
        const List change = entry.AsList();
        if (change.Count() > 1)
            CheckPadding(changed, Replace(change[0].AsText(), "<<", ""));
        const List single;
        single.Add(change);
        Data::ApplyDeltaInPlace(changed, single);
    }
    return changed;
}

Dictionary WithDeltaIfItFits(const Dictionary &tree, const List &delta) {
    if (!IsDelta(delta))
        throw FormatError("A delta must be a list of changes");
    try {
        return WithDelta(tree, delta);
    } catch (const Error &) {
        return nullptr;
    }
}

List ExactDelta(const Dictionary &from, const Dictionary &to) {
    const List delta = Data::GetDelta(from, to);
    try {
        return Value(WithDelta(from, delta)) == Value(to) ? delta : nullptr;
    } catch (const Error &) {
        return nullptr;
    }
}

List ChangeOf(std::string_view path, const Value &value) { return value.IsNull() ? List{path} : List{path, value}; }

int32_t VersionOf(const Value &tree) {
    const Sha256Digest digest = Sha256(Json::Stringify(tree));
    // Clearing the top bit keeps the number from being negative, and max() replaces 0. A digest
    // that begins with the bytes 80 00 01 02 (hexadecimal) gives 258.
    return std::max(1, (digest[0] & 0x7f) << 24 | digest[1] << 16 | digest[2] << 8 | digest[3]);
}

}
