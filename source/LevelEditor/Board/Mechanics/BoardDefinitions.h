#pragma once

#include "MatchGame/Board/BoardDefinition.h"

// What a board lists among its definitions: legends and configurations that many levels share, and the configurations
// that are parts of its own file.
namespace LevelEditor::BoardDefinitions {

using MatchGame::BoardStateDefinition;

// Lists the configurations of the board's file, and forgets those that it no longer has. All else stays, in its order.
// False where nothing was to be done.
bool ListOwn(BoardStateDefinition &state);
// The only board in the asset's file; none where there are several.
Ref<BoardStateDefinition> OnlyBoardBeside(const DataAsset &asset);
// What the board of the asset's file lists of the same kind; none without one.
const DataAsset *ListedOfKind(const DataAsset &asset, const DataAsset &kind);
// Lists an asset of another file: legends ahead of the common one, all else at the end. A board with one of its kind
// already keeps that; and where a legend would give another meaning to a letter of the board, or of its drawing from
// before the last edits, it isn't listed. False where nothing was to be done.
bool ListShared(BoardStateDefinition &state, DataAsset &asset, const MatchGame::StoredBoard &before);
// Takes it from the list again. It stays where a letter would have another meaning without it. The same answer.
bool UnlistShared(BoardStateDefinition &state, const DataAsset &asset, const MatchGame::StoredBoard &before);

}
