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
// Adds an asset of another file to the board's list of definitions: a legend before the last legend, anything else at
// the end. Returns false, and changes nothing, if the list already has the asset or a configuration of its type, or if
// a legend would change the meaning of a letter that is used on the board or in `before`, the board before the edits.
bool ListShared(BoardStateDefinition &state, DataAsset &asset, const MatchGame::StoredBoard &before);
// Removes the asset from the board's definitions, unless a letter in the rows of the board, or of `before`, would then
// stand for something else. Returns false if nothing has changed.
bool UnlistShared(BoardStateDefinition &state, const DataAsset &asset, const MatchGame::StoredBoard &before);

}
