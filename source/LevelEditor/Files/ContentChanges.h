#pragma once

#include "Foundation/Value.h"

#include <string>

namespace LevelEditor {

// Whether any list in the value takes entries from other files.
bool Gathers(const Value &value);

// Replaces all references to the part with this key by null. Lists keep their length, as others may refer to entries by
// index.
Value WithoutReferences(const Value &value, const std::string &key);

// Returns `target` with the changes that were made between `before` and `now`. If a change doesn't fit into a list of
// the target, the list is replaced by that of `now`. But a list that takes entries from other files stays, and the
// change is left out.
//
// The result shares dictionaries and lists with `now` and `target`.
Value ApplyChanges(const Value &before, const Value &now, const Value &target);

}
