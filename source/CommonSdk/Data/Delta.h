#pragma once

#include "Foundation/Value.h"

#include <string>
#include <vector>

// A delta is a list of changes that lead from one tree to another, in order. A change is a list itself: [path] removes,
// [path, value] stores, and ["path<<", value] adds to a list. Deltas travel as JSON between the game and its backend.
// They share the values of the tree that they lead to. Data applies them.
namespace Kelvane::CommonSdk {

// A double that is infinite or not a number is never sent; the report tells of those in the old tree.
List BuildDelta(const Dictionary &o1, const Dictionary &o2, void (*report)(const std::string &message));
// The paths of all changes, or none when the list is no delta.
std::vector<std::string> KeysFromDelta(const List &list);

// Merges a dictionary into the merged one, which is a copy of the other: Data::MergeData tells the rules.
void MergeInto(const Dictionary &merged, const Dictionary &value, const Dictionary &into);

// Sets of keys: dictionaries that map each of them to 1, in the order of the first.
class KeyUtils {
public:
    // The keys that only the first has.
    static Dictionary DiffKeys(const Dictionary &obj1, const Dictionary &obj2);
    // The keys that both have.
    static Dictionary CommonKeys(const Dictionary &obj1, const Dictionary &obj2);
    static int32_t NumKeys(const Dictionary &obj) { return int32_t(obj.Count()); }
};

}
