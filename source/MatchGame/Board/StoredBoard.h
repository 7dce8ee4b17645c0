#pragma once

#include "MatchGame/Board/TileModel.h"

#include "Foundation/Value.h"

#include <map>

namespace MatchGame {

// The start position of a board as a level's file shows it: rows of letters from the top down, one drawing for each
// depth, and what the letters stand for.
//
//     "blocks": {"R": {"blockDefinition": "board/blocks/piece/Piece", "variants": [{"variantIndex": 0}]}, ...},
//     "layers": [["RGBR", "GRRB", "BG.G"]],
//     "tiles": {"v": {"spawnerFactory": "factories/colours"}},
//     "tileRows": ["vvvv"]
//
// A dot is an empty cell or an ordinary tile. Rows that are missing at a drawing's end are all dots. A block of several
// cells stands in its north-west corner.
struct StoredBoard {
    std::map<std::string, StoredBlock> blocks;
    std::vector<std::vector<std::string>> layers;
    std::map<std::string, TileData> tiles;
    std::vector<std::string> tileRows;

    // The longest row, the longest column and the number of layers. Any of them above 256 throws a FormatError.
    Vector3Int Size() const;
    // What the letter of each cell stands for; null for a dot. An unknown letter throws a FormatError.
    Cube<const StoredBlock *> Blocks() const;
    Grid<const TileData *> Tiles() const;

    // A row with a letter that stands for nothing, or with another length than most rows.
    struct Fault {
        // Where the row is in the level's file: the field and the indices that lead to it.
        std::vector<Value> path;
        std::string text;
    };
    std::vector<Fault> FindFaults() const;

    // Returns an empty board of the size, to draw on.
    static StoredBoard Empty(const Vector3Int &size);
    // Draws the content on a cell. Its letter is taken from this board or from the legends; content without a letter
    // gets one that is free in both. A cell that already shows the content keeps its letter.
    void SetBlock(const Vector3Int &cubeKey, const StoredBlock *block, const StoredBoard *legends = nullptr);
    void SetTile(const Vector2Int &gridKey, const TileData *tile, const StoredBoard *legends = nullptr);

    static void Describe(TypeDescription<StoredBoard> type);
};

}
