#pragma once

#include "Foundation/Value.h"

#include <string>

namespace LevelEditor {

// Whether a list in there takes entries from other files.
bool Gathers(const Value &value);

// References to the part of the file read as none. Lists keep their places: others may count them.
Value WithoutReferences(const Value &value, const std::string &key);

// Brings the differences between two trees into a third one, and leaves all else there as it is. Dictionaries are
// compared by key. So are lists of one length, by their entries; of others the part between their common beginning and
// end is replaced. A third list of another length must still have that part where it was, from the beginning or from
// the end. The result shares what hasn't changed.
Value ApplyChanges(const Value &before, const Value &now, const Value &target);

}
