#pragma once

#include "Foundation/Value.h"

#include <string>

namespace LevelEditor {

// Whether any list in the value takes entries from other files.
bool Gathers(const Value &value);

// Replaces all references to the part with this key by null. Lists keep their length, as others may refer to entries by
// index.
Value WithoutReferences(const Value &value, const std::string &key);

// Applies the differences between `before` and `now` to the target, and leaves everything else there as it is.
// Dictionaries are compared by key, and lists of the same length by entry. In other lists, the entries between the
// common beginning and the common end are replaced. If the place of a change can't be found in a list of the target,
// the whole list becomes that of `now`. But if the target's list takes entries from other files, this change is left
// out. The result isn't a full copy: it shares dictionaries and lists with `now` and the target.
Value ApplyChanges(const Value &before, const Value &now, const Value &target);

}
