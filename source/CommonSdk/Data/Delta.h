#pragma once

#include "Foundation/Value.h"

#include <string>
#include <vector>

// A delta is a list of changes that lead from one tree to another, in order. A change is a list itself: [path] removes,
// [path, value] stores, and ["path<<", value] adds to a list. Deltas travel as JSON between the game and its backend.
// They share the values of the tree that they lead to. Data applies them.
namespace Kelvane::CommonSdk {

// Returns the changes from o1 to o2, without doubles that are infinite or not a number. `report` is called for such
// doubles in o1.
List BuildDelta(const Dictionary &o1, const Dictionary &o2, void (*report)(const std::string &message));
// The paths of all changes; empty if the list is no delta.
std::vector<std::string> KeysFromDelta(const List &list);

// Merges the dictionary `value` into `merged`, which is a copy of `into`. For the rules, see Data::MergeData.
void MergeInto(const Dictionary &merged, const Dictionary &value, const Dictionary &into);

// Sets of keys: dictionaries that map each key to 1, in the order of the first dictionary.
class KeyUtils {
public:
    // The keys that only the first dictionary has.
    static Dictionary DiffKeys(const Dictionary &obj1, const Dictionary &obj2);
    // The keys that both dictionaries have.
    static Dictionary CommonKeys(const Dictionary &obj1, const Dictionary &obj2);
    static int32_t NumKeys(const Dictionary &obj) { return int32_t(obj.Count()); }
};

}
