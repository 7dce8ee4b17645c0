#pragma once

#include "Foundation/AssetLoader.h"
#include "LevelEditor/Files/ContentChanges.h"

#include <optional>

namespace LevelEditor {

// Brings an editor's changes to a file together with what others have written there meanwhile, as ApplyChanges does.
// But a board is drawn in rows of letters: those of two drawings go together only where both have their cells in the
// same places, and each letter goes on meaning what it meant to whoever drew it. Otherwise the whole board is one
// value: its drawing, its letters, its definitions, which bring further letters, and the links between its belts.
//
// Blocks keep the spawners, ways to turn, goals and variants that they were given, also where the others have moved
// these in the board's lists. So do those that its spawners bring.
//
// An editor that hasn't drawn anything can't win against others who have. That is an InvalidOperationError.
Dictionary MergeWithBoards(AssetLoader &loader, const Dictionary &before, const Dictionary &wanted,
                           const Dictionary &found, std::vector<ContentConflict> &conflicts,
                           std::optional<ConflictWinner> winner);

// Who edits a board knows what a block refers to also when that is gone from its list. For files it is just gone.
void ForgetGoneEntries(const Dictionary &file);

}
