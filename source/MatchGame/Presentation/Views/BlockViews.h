#pragma once

#include "MatchGame/Board/BoardDefinition.h"
#include "MatchGame/Presentation/Views/BlockView.h"

// The views that the definitions of blocks name, put together for a block as it is.
namespace MatchGame {

// The view of its kind with one layer for each variant and modifier that shows something. None when the kind has no
// look. It belongs to no board yet.
BlockView *CreateBlockView(const BoardDefinition &board, const BlockModel &block, Transform *parent = nullptr);

// The template that shows a variant of a kind or a modifier, and its picture; for pictures of blocks outside the board.
const BlockView *GetBlockView(const BoardDefinition &board, NameId name, int32_t variantIndex);
Sprite *GetBlockSprite(const BoardDefinition &board, NameId name, int32_t variantIndex);

// What flies to the counter of a goal, and stands there as its picture. None when the goal has no such thing.
Norvex::View *CreateDoober(BlockDetector &detector);

}
