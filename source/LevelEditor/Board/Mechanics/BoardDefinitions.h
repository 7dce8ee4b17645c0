#pragma once

#include "MatchGame/Board/BoardDefinition.h"

// What a board lists among its definitions: legends and configurations that many levels share, and the configurations
// in its own file.
namespace LevelEditor::BoardDefinitions {

using MatchGame::BoardStateDefinition;

// Adds the configurations of the board's own file to the board's list of definitions, and removes those that the file
// no longer has. All other entries stay, in their order. Returns false if nothing has changed.
bool ListOwn(BoardStateDefinition &state);
// The only board in the asset's file; null if there are several.
Ref<BoardStateDefinition> OnlyBoardBeside(const DataAsset &asset);
// The first asset of the same type as kind that the board in the asset's file lists; null if there is none.
const DataAsset *ListedOfKind(const DataAsset &asset, const DataAsset &kind);
// Adds an asset of another file to the list of definitions: a legend before the common legend, anything else at the
// end. Returns false, and changes nothing, if the list already has the asset or a configuration of its type. The same
// holds if a legend would change the meaning of a letter, also in `before`, the board before the last edits.
bool ListShared(BoardStateDefinition &state, DataAsset &asset, const MatchGame::StoredBoard &before);
// Removes the asset from the list, unless that would change the meaning of a letter. False if nothing has changed.
bool UnlistShared(BoardStateDefinition &state, const DataAsset &asset, const MatchGame::StoredBoard &before);

}
