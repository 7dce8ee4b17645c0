#pragma once

#include "MatchGame/Board/BoardDefinition.h"
#include "MatchGame/Presentation/Views/BlockView.h"

// Creates the views of blocks from their definitions.
namespace MatchGame {

// Returns the view of the block's kind, with a layer for each visible variant and modifier; null if the kind has no
// view. The view isn't added to a board.
BlockView *CreateBlockView(const BoardDefinition &board, const BlockModel &block, Transform *parent = nullptr);

// Return the template and the sprite of a variant of a block or modifier, for pictures of blocks outside the board.
const BlockView *GetBlockView(const BoardDefinition &board, NameId name, int32_t variantIndex);
Sprite *GetBlockSprite(const BoardDefinition &board, NameId name, int32_t variantIndex);

// Creates the piece that flies to a goal's counter, and is also the goal's picture. Null if there is none.
Norvex::View *CreateDoober(BlockDetector &detector);

}
