#pragma once

#include "MatchGame/Board/BoardDefinition.h"

#include <deque>

namespace LevelEditor {

// Writes an edited board back as rows of letters. Unchanged cells keep their letters, and letters of the legends are
// used before new ones are added: so a file changes only where the board did.
class BoardDrawing {
public:
    using BoardModel = MatchGame::BoardModel;
    using BlockModel = MatchGame::BlockModel;
    using StoredBlock = MatchGame::StoredBlock;
    using StoredBoard = MatchGame::StoredBoard;
    using TileData = MatchGame::TileData;

    // If services is null, the current board services are used.
    explicit BoardDrawing(const MatchGame::BoardStateDefinition &state,
                          const MatchGame::BoardServices *services = nullptr);

    // The board as it was before the edits. After a resize, this is the resized board.
    const StoredBoard &Original() const { return original; }
    // Creates a live board from the original, with at least depth layers.
    std::unique_ptr<BoardModel> CreateBoardModel(int32_t depth = 0) const { return CreateBoardModel(original, depth); }
    // Creates a live board from this start position. Letters that it doesn't explain are looked up in the shared
    // legends.
    std::unique_ptr<BoardModel> CreateBoardModel(const StoredBoard &board, int32_t depth) const;
    // Returns the edited board as a start position.
    StoredBoard Draw(const BoardModel &board);

    // Adds or removes columns at the right, rows at the top, and layers above the others; with atOrigin, columns at the
    // left and rows at the bottom. Blocks that don't fit any more are removed. Spawners at the edge move with it, and
    // new columns and rows get the same as their neighbours. New tiles above a hole are holes, too.
    void Resize(const BoardModel &board, const Vector3Int &delta, bool atOrigin);

    // Returns a block or tile with all its data, in a form that can be compared.
    static StoredBlock WholeOf(const BoardModel &board, const BlockModel &block);
    static TileData WholeOf(const MatchGame::TileModel &tile);

private:
    struct Known {
        StoredBlock whole;
        const StoredBlock *entry;
    };

    void BeginWith(StoredBoard board);
    StoredBlock WholeOf(const StoredBlock &entry);
    // The legend's entry for the block. If there is none, adds one without values that are defaults.
    const StoredBlock &EntryFor(const StoredBlock &whole);
    StoredBlock Shorten(const StoredBlock &whole);

    const Ref<MatchGame::BoardDefinition> definition;
    const Ref<MatchGame::BlockModelFactoryDefinition> colorFactory;
    const std::shared_ptr<const MatchGame::DefinitionSet> definitions;
    // The board's shared legends, merged into one. They tell which block or tile a letter stands for.
    StoredBoard legends;

    StoredBoard original;
    std::unique_ptr<BoardModel> originalModel;
    std::vector<Known> known;
    std::deque<StoredBlock> newEntries;
    // A board without views, on which blocks are created from entries of the legend to read their full data.
    std::unique_ptr<BoardModel> scratch;
};

}
