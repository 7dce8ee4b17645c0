#pragma once

#include "Foundation/Value.h"

#include <string>
#include <vector>

namespace LevelEditor {

// A place that somebody else has changed meanwhile, to another value than the wanted one.
struct ContentConflict {
    // "modelPrototype.scores[1]". Without values it tells in words what each side has changed.
    std::string place;
    Value wanted, found;
};

// Whose value counts in a conflict.
enum class ConflictWinner : uint8_t { Wanted, Found };

// Whether a list in there takes entries from other files.
bool Gathers(const Value &value);

// References to the part of the file read as none. Lists keep their places: others may count them.
Value WithoutReferences(const Value &value, const std::string &key);

// Brings the differences between two trees into a third one, and leaves all else there as it is. Dictionaries are
// compared by key. So are lists of one length, by their entries; of others the part between their common beginning and
// end is replaced. The result shares what hasn't changed.
Value ApplyChanges(const Value &before, const Value &now, const Value &target,
                   std::vector<ContentConflict> *conflicts = nullptr, ConflictWinner winner = ConflictWinner::Wanted);

}
