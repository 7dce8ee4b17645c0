#pragma once

#include "MatchGame/Board/BoardDefinition.h"

// The definitions that a board lists: legends, which say what its letters mean, and configurations, from its own file
// or from files that many levels share.
namespace LevelEditor::BoardDefinitions {

using MatchGame::BoardStateDefinition;

// Adds the configurations of the board's own file to the board's list of definitions, and removes those that the file
// no longer has. All other entries stay, in their order. Returns false if nothing has changed.
bool ListOwn(BoardStateDefinition &state);
// The only board in the asset's file; null if there are several.
Ref<BoardStateDefinition> OnlyBoardBeside(const DataAsset &asset);
// Returns the first definition of the same type as `kind` that is listed by the board in the asset's file; null if
// there is none.
const DataAsset *ListedOfKind(const DataAsset &asset, const DataAsset &kind);
// Adds a legend or a configuration from another file to the board, and returns whether that was possible. A board can
// have only one configuration of each type, and a new legend mustn't change what a letter means on it or in `before`,
// the board before the edits.
bool ListShared(BoardStateDefinition &state, DataAsset &asset, const MatchGame::StoredBoard &before);
// Removes the asset from the board's definitions. Returns false, and changes nothing, if it isn't one of them, or if
// its removal would change the meaning of a letter on the board or in `before`, the board before the edits.
bool UnlistShared(BoardStateDefinition &state, const DataAsset &asset, const MatchGame::StoredBoard &before);

}
