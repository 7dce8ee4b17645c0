#pragma once

#include "Foundation/Value.h"

#include <string>
#include <vector>

// A delta lists the changes that lead from one tree to another, in order: [path] removes, [path, value] stores, and
// ["path<<", value] adds to a list. It travels as JSON between the game and its backend, and shares the values of the
// tree that it leads to. Data::ApplyDelta applies it.
namespace Kelvane::CommonSdk {

// Returns the changes from o1 to o2. An infinite or NaN double in o2 is no change. One in o1 counts as null, and is
// reported through `report`.
List BuildDelta(const Dictionary &o1, const Dictionary &o2, void (*report)(const std::string &message));
// The paths of all changes; empty if the list is no delta.
std::vector<std::string> KeysFromDelta(const List &list);

// Does the work of Data::MergeData: adds `value` to `merged`, which must be a copy of `into`. The items of joined lists
// are shared with the originals, not copied.
void MergeInto(const Dictionary &merged, const Dictionary &value, const Dictionary &into);

// Compares the keys of two dictionaries. Each result is a dictionary, too: it has the keys that were found, in obj1's
// order, each with the value 1.
class KeyUtils {
public:
    // The keys that only the first dictionary has.
    static Dictionary DiffKeys(const Dictionary &obj1, const Dictionary &obj2);
    static Dictionary CommonKeys(const Dictionary &obj1, const Dictionary &obj2);
    static int32_t NumKeys(const Dictionary &obj) { return int32_t(obj.Count()); }
};

}
