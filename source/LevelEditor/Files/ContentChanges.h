#pragma once

#include "Foundation/Value.h"

#include <string>

namespace LevelEditor {

// Whether any list in the value takes entries from other files.
bool Gathers(const Value &value);

// References to the part become null. Lists keep their length, as others may refer to entries by index.
Value WithoutReferences(const Value &value, const std::string &key);

// Applies the differences between two trees to a third one, and leaves everything else there as it is. Dictionaries are
// compared by key, and lists of the same length by entry. In other lists, the entries between the common beginning and
// the common end are replaced. The target must have these entries as far from its beginning, or from its end, as they
// were before. The result shares what hasn't changed.
Value ApplyChanges(const Value &before, const Value &now, const Value &target);

}
