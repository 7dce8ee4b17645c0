#pragma once

#include "Foundation/AssetLoader.h"
#include "LevelEditor/Files/ContentChanges.h"

#include <map>
#include <optional>

namespace LevelEditor {

// Where the entries of an editor's lists stand in those of the file, by its parts: others may have added some.
using ListPlaces = std::vector<size_t>;
using PlacesInFile = std::map<std::string, ListPlaces, std::less<>>;

// Brings an editor's changes to a file together with what others have written there meanwhile, as ApplyChanges does.
// But a board is drawn in rows of letters: two drawings go together, letter by letter, only where both have their cells
// in the same places, and each letter goes on meaning what it meant to whoever drew it. Otherwise the whole board is
// one value: its drawing, its letters, its definitions, which bring further letters, and the links between its belts.
//
// Blocks refer by place to the board's lists of spawners, ways to turn, goals and variants. So an entry keeps its place
// there for good: what is taken away leaves it empty, and new ones come last, also where several have added some.
//
// Nobody is asked about what the game computes from a board. That has to be computed anew for the merged one.
//
// An editor that hasn't drawn anything can't win against others who have. That is an InvalidOperationError.
Dictionary MergeWithBoards(AssetLoader &loader, const Dictionary &before, const Dictionary &wanted,
                           const Dictionary &found, PlacesInFile &places, std::vector<ContentConflict> &conflicts,
                           std::optional<ConflictWinner> winner);

bool HasBoard(const Dictionary &file);

// What is new in these lists. Whatever is saved of a file may refer to it.
void AddNewEntries(const Dictionary &file, const Dictionary &now);

}
