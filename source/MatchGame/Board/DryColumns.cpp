/*
 * Warns of columns where coloured blocks start but no spawner refills them, by gathering the
 * columns of those blocks and then looking at the tile through which each column would be fed.
 */
#include "MatchGame/Board/DryColumns.h"

#include "MatchGame/Board/BoardModel.h"

#include "Foundation/Numbers.h"
#include "Foundation/Text.h"

namespace MatchGame {

std::string FindDryColumns(const BoardModel &board) {
    std::set<int32_t> withPieces;
    int32_t depth = 0, deepest = 0;
    board.ForEachBlock([&](const BlockModel &block) {
        deepest = std::max(deepest, block.Depth());
        if (!block.HasColor())
            return;
        depth = block.Depth();
        withPieces.insert(block.GridKey().x);
    });
    const auto fallsDown = [](const TileModel &tile) { return tile.gravity == Directions::Key::S; };
    if (deepest > depth || !std::ranges::all_of(board.Tiles(), fallsDown))
        return "";
    std::vector<std::string> dry;
    for (const int32_t column : withPieces) {
        // Walks from the highest row past empty tiles to the first real one. Stopping at row 0
        // keeps the lookup on the board when the whole column is empty.
        int32_t row = board.GridSize().y - 1;
        while (row > 0 && board.GetTileModel({column, row}).isEmpty)
            --row;
        if (!board.GetTileModel({column, row}).spawnerFactory)
            dry.push_back(ToText(column));
    }
    return dry.empty() ? "" : "Columns without a spawner run dry: " + Join(", ", dry);
}

}
