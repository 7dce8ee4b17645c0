#pragma once

#include "Foundation/AssetLoader.h"
#include "LevelEditor/Files/ContentChanges.h"

#include <functional>
#include <map>
#include <optional>

namespace LevelEditor {

// Where the entries of an editor's lists stand in those of the file, by its parts: others may have added some.
using ListPlaces = std::vector<size_t>;
using PlacesInFile = std::map<std::string, ListPlaces, std::less<>>;

// The content of a file with what the game computes from its boards.
using ComputeBoards = std::function<Dictionary(const Dictionary &file)>;

// Brings an editor's changes to a file together with what others have written there meanwhile, as ApplyChanges does.
// But a board is drawn in rows of letters: two drawings go together, letter by letter, only where both have their cells
// in the same places, and all goes on meaning what it meant to whoever drew it: the letters, and the places of entries
// in lists that come with the definitions. Otherwise the whole board is one value: its drawing, its letters, its
// definitions, and the links between its belts.
//
// Blocks refer by place to the board's lists of spawners, ways to turn, goals and variants. So an entry keeps its place
// there for good: what is taken away leaves it empty, and new ones come last, also where several have added some.
//
// Nobody is asked about what the game computes from a board. That is computed anew for the merged one.
Dictionary MergeWithBoards(AssetLoader &loader, const Dictionary &before, const Dictionary &wanted,
                           const Dictionary &found, PlacesInFile &places, std::vector<ContentConflict> &conflicts,
                           std::optional<ConflictWinner> winner, const ComputeBoards &compute = std::identity());

bool HasBoard(const Dictionary &file);

// What is new in these lists. Whatever is saved of a file may refer to it.
void AddNewEntries(const Dictionary &file, const Dictionary &now);

}
