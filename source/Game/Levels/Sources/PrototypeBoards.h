#pragma once

#include "Engine/Assets/AssetService.h"
#include "SecondEngine/Games/BlockGoals.h"

namespace Tarrowby {

// The board of the second engine for a level of the main map, with all that is needed to play it. Null for a level that
// is no prototype.
Norvex::AssetService::Loaded<PuzzleGame::Match3BoardState> LoadPrototypeBoard(int32_t level);

}
