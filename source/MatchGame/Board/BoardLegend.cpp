/*
 * Merges a legend's letters for blocks and tiles into a stored board.
 */
#include "MatchGame/Board/BoardLegend.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void BoardLegend::AddTo(StoredBoard &board) const {
    // Inserting never overwrites, so letters already present keep their meaning.
    board.blocks.insert(blocks.begin(), blocks.end());
    board.tiles.insert(tiles.begin(), tiles.end());
}

void BoardLegend::Describe(TypeDescription<BoardLegend> type) {
    type.Base<NamedAsset>().Fields<&BoardLegend::blocks, &BoardLegend::tiles>();
}
DESCRIBED_TYPE(BoardLegend, "MatchGame.BoardLegend")

}
