#pragma once

#include "MatchGame/Board/StoredBoard.h"

namespace MatchGame {

// The meaning of the letters in start positions, for all boards that have this among their definitions. A board's own
// letters come first.
class BoardLegend : public NamedAsset {
public:
    std::map<std::string, StoredBlock> blocks;
    std::map<std::string, TileData> tiles;

    void AddTo(StoredBoard &board) const;
    static void Describe(TypeDescription<BoardLegend> type);
};

}
