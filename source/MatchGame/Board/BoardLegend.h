#pragma once

#include "MatchGame/Board/StoredBoard.h"

namespace MatchGame {

// What the letters of start positions stand for on all boards that name this among their definitions. Letters of a
// board's own come first.
class BoardLegend : public NamedAsset {
public:
    std::map<std::string, StoredBlock> blocks;
    std::map<std::string, TileData> tiles;

    void AddTo(StoredBoard &board) const;
    static void Describe(TypeDescription<BoardLegend> type);
};

}
