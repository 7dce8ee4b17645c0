#pragma once

#include "MatchGame/Board/BoardDefinition.h"

#include <deque>

namespace LevelEditor {

// Writes an edited board back as rows of letters. What looks as it did keeps its letter, whatever else the editor knows
// of it, and letters of the legends come before new ones: so a file changes only where the board did.
class BoardDrawing {
public:
    using BoardModel = MatchGame::BoardModel;
    using BlockModel = MatchGame::BlockModel;
    using StoredBlock = MatchGame::StoredBlock;
    using StoredBoard = MatchGame::StoredBoard;
    using TileData = MatchGame::TileData;

    // Without services it takes the current ones.
    explicit BoardDrawing(const MatchGame::BoardStateDefinition &state,
                          const MatchGame::BoardServices *services = nullptr);

    // What the file has, or what a resize has made of it.
    const StoredBoard &Original() const { return original; }
    // The original as a live board, with room for at least so many layers.
    std::unique_ptr<BoardModel> CreateBoardModel(int32_t depth = 0) const { return CreateBoardModel(original, depth); }
    // The same for another start position with the same legends.
    std::unique_ptr<BoardModel> CreateBoardModel(const StoredBoard &board, int32_t depth) const;
    // The start position that the board would be.
    StoredBoard Draw(const BoardModel &board);

    // More or fewer columns, rows and layers. These come and go at the right and at the top, or else at the left and at
    // the bottom, and layers always at the top. Blocks that don't fit any more are gone.
    // Spawners at the edge stay there, new columns and rows are fed as those beside them, and holes at the top stay.
    void Resize(const BoardModel &board, const Vector3Int &delta, bool atOrigin);

    // A block and a tile with all that the board knows of them. Two that say the same are the same.
    static StoredBlock WholeOf(const BoardModel &board, const BlockModel &block);
    static TileData WholeOf(const MatchGame::TileModel &tile);

private:
    struct Known {
        StoredBlock whole;
        const StoredBlock *entry;
    };

    void BeginWith(StoredBoard board);
    StoredBlock WholeOf(const StoredBlock &entry);
    // What a file says for it, without whatever goes without saying.
    const StoredBlock &EntryFor(const StoredBlock &whole);
    StoredBlock Shorten(const StoredBlock &whole);

    const Ref<MatchGame::BoardDefinition> definition;
    const Ref<MatchGame::BlockModelFactoryDefinition> colorFactory;
    const std::shared_ptr<const MatchGame::DefinitionSet> definitions;
    // What letters stand for on all boards that list the legends.
    StoredBoard legends;

    StoredBoard original;
    std::unique_ptr<BoardModel> originalModel;
    std::vector<Known> known;
    std::deque<StoredBlock> newEntries;
    // Never seen: entries become blocks there.
    std::unique_ptr<BoardModel> scratch;
};

}
