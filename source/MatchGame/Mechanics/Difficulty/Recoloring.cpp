/*
 * Recolours blocks on a board. PreventMatch tries out colours on the block itself through SetColor
 * and asks the MatchMaker about each.
 */
#include "MatchGame/Mechanics/Difficulty/Recoloring.h"

namespace MatchGame {

bool SetColor(const BoardModel &board, BlockModel &block, Variant &variant, int32_t color) {
    const BlockDefinition *kind = board.GetBlockDefinition(block.name);
    const VariantDefinition *colored = kind ? kind->TryGetVariant(color) : nullptr;
    if (!colored)
        return false;
    variant.SyncDefinition(*colored);
    block.ResetCachedProperties();
    return true;
}

void PreventMatch(BoardModel &board, MatchMaker &matchMaker, const MatchShapesDefinition &shapes, BlockModel &block) {
    if (!matchMaker.FindMatch(board, shapes, block))
        return;
    std::vector<int32_t> colors;
    board.GetRandomColorIndexList(colors, false, true);
    // The block's present colour is known to match, so trying it again would be wasted.
    const auto current = std::find(colors.begin(), colors.end(), block.VariantIndex());
    if (current != colors.end())
        colors.erase(current);
    // Begins at the end of the list, where the colours that seldom appear tend to be.
    while (!colors.empty()) {
        SetColor(board, block, block.variants[0], colors.back());
        colors.pop_back();
        // With the list empty, the search is skipped: the loop ends and this colour stays whatever
        // the result would be.
        if (!colors.empty() && !matchMaker.FindMatch(board, shapes, block))
            return;
    }
}

}
