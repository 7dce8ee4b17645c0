#pragma once

#include "MatchGame/Board/BlockModelFactory.h"
#include "MatchGame/Board/StoredBoard.h"
#include "MatchGame/Board/TileModel.h"

#include "Foundation/Signal.h"

#include <functional>
#include <set>

namespace MatchGame {

class BoardDefinition;
class DefinitionSet;
class Simulator;

// A list of blocks for use within a turn. To keep blocks longer, use a BlockList (see Mechanic.h).
using Blocks = std::vector<BlockModel *>;

// The state of spawning, which lasts from turn to turn.
struct BoardSpawningState {
    // Kinds that must not be spawned for now.
    std::vector<NameId> disabledBlocks;
    int32_t intervalCounter = 0;

    void AddDisabledBlock(NameId block);
    void RemoveDisabledBlock(NameId block) { std::erase(disabledBlocks, block); }
    bool IsBlockDisabled(NameId block) const {
        return std::find(disabledBlocks.begin(), disabledBlocks.end(), block) != disabledBlocks.end();
    }
    bool IsBlockDisabled(const BlockData &data) const { return IsBlockDisabled(IdOf(data.blockDefinition)); }
};

// The state of one board, which the rules read and change: blocks by column, row and depth over a grid of tiles, and
// the generator of all its random numbers.
//
// The rules depend on the order of scans (see CubeCells) and of neighbours: west, east, south, north.
class BoardModel {
public:
    BoardModel(const StoredBoard &stored, const BoardDefinition &definition,
               Ref<BlockModelFactoryDefinition> colorFactory, std::shared_ptr<const DefinitionSet> definitions,
               int32_t seed);
    // An empty board without a definition, to be filled by CopyFrom.
    BoardModel();
    ~BoardModel();
    BoardModel(const BoardModel &) = delete;
    BoardModel &operator=(const BoardModel &) = delete;

    // Makes this an independent copy of the source, which draws the same random numbers next. Reuses this board's
    // memory.
    void CopyFrom(const BoardModel &source);
    // Returns an independent copy whose random numbers start again: from the seed of this board, or from newSeed.
    std::unique_ptr<BoardModel> Clone() const { return Clone(seed); }
    std::unique_ptr<BoardModel> Clone(int32_t newSeed) const;

    // Null for a board that isn't played. A clone keeps the original's simulator.
    Simulator *simulator = nullptr;
    RandomGenerator random;
    BoardSpawningState spawningState;
    Variables variables;

    const Vector3Int &Size() const { return cube.Size(); }
    Vector2Int GridSize() const { return Size().XY(); }
    const BoardDefinition &Definition() const { return *definition; }
    // Returns the level's first definition of exactly this type, which configures a mechanic; null if there is none.
    template <typename T>
    const T *TryGetDefinitionOfType() const;
    const DefinitionSet &Definitions() const { return *definitions; }

    // Blocks. A block that covers several cells is found at each of them; with direct only at its own cell. A position
    // outside throws an OutOfRangeError.
    BlockModel *GetBlockModel(const Vector3Int &cubeKey, bool direct = false) const {
        return memory->Find(cube[direct || pointers.empty() ? cubeKey : ResolveKey(cubeKey)]);
    }
    BlockModel *GetBlockModel(const Vector2Int &gridKey, int depth, bool direct = false) const {
        return GetBlockModel(Vector3Int(gridKey, depth), direct);
    }
    BlockModel *TryGetBlockModel(const Vector3Int &cubeKey) const {
        return HasKey(cubeKey) ? GetBlockModel(cubeKey) : nullptr;
    }
    // Finds a block by its id, also off the board; null once it has been freed.
    BlockModel *Find(BlockId id) const { return memory->Find(id); }
    bool HasKey(const Vector3Int &cubeKey) const { return cube.HasKey(cubeKey); }
    bool HasBlockModel(const Vector3Int &cubeKey) const {
        return HasKey(cubeKey) && cube[pointers.empty() ? cubeKey : ResolveKey(cubeKey)];
    }
    Vector3Int ResolveKey(const Vector3Int &cubeKey) const;
    // Whether the board has this block at the block's own position.
    bool IsOnBoard(const BlockModel &block) const {
        return HasKey(block.cubeKey) && GetBlockModel(block.cubeKey) == &block;
    }

    // Moves the block from its old cell to this one, and replaces the block there; null empties the cell. Without
    // addToBlockCube the block gets this position, but stays off the board. Either way, a new block gets its number
    // (BlockModel::key), and the tile counts a change.
    void SetBlockModel(const Vector3Int &cubeKey, BlockModel *block, bool addToBlockCube = true);
    // Lets the two blocks change places. Without changeIteration only the cells are written, and the board counts no
    // change: for trying out a move.
    void SwapBlocks(BlockModel &first, BlockModel &second, bool changeIteration);
    // Moves the block to the cell. If another block is there, the two change places.
    void MoveBlock(BlockModel &block, const Vector3Int &cubeKey, bool changeIteration);
    // Removes the overwritten block from the board, and moves the first block to its cell.
    void MoveOverwriteBlock(BlockModel &block, BlockModel &overwritten, bool changeIteration);

    // Creates an empty block that is not placed yet.
    BlockModel &CreateBlock() { return memory->NewBlock(); }
    // Creates a copy of a block, even of one inside another block. If the board replaces this kind of block by another,
    // the copy is of the new kind.
    BlockModel &CreateBlock(const BlockModel &like);
    // Creates a stand-in for an empty cell, for mechanics that list blocks as their targets. It is never put on the
    // board.
    BlockModel &CreateStandIn(const Vector3Int &cubeKey);

    // Tiles. For a position outside, GetTileModel throws an OutOfRangeError, TryGetTileModel returns null.
    TileModel &GetTileModel(const Vector2Int &gridKey) const {
        if (!IsInside(gridKey, GridSize()))
            ThrowOutside(gridKey, GridSize());
        return tiles()[gridKey.y + Size().y * gridKey.x];
    }
    TileModel &GetTileModel(const BlockModel &block) const { return GetTileModel(block.GridKey()); }
    TileModel *TryGetTileModel(const Vector2Int &gridKey) const {
        return IsInside(gridKey, GridSize()) ? &tiles()[gridKey.y + Size().y * gridKey.x] : nullptr;
    }
    // All tiles, in the order of GridCells.
    std::span<TileModel> Tiles() const { return {tiles(), static_cast<size_t>(Size().x) * Size().y}; }

    // A tile can override the properties of its blocks. GetInt looks there first, GetIntFromBlock never, and
    // GetIntFromTileModel only there, or else it returns the default. Trap: findMax finds the tile's last value, not
    // the greatest.
    int32_t GetInt(BlockModel &block, Properties::Key key) const;
    bool GetBool(BlockModel &block, Properties::Key key) const { return GetInt(block, key) != 0; }
    int32_t GetIntFromBlock(BlockModel &block, Properties::Key key) const {
        if (!block.ArePropertiesCached())
            properties->CacheProperties(block);
        return block.GetProperty(key);
    }
    bool GetBoolFromBlock(BlockModel &block, Properties::Key key) const { return GetIntFromBlock(block, key) != 0; }
    int32_t GetIntFromTileModel(const Vector3Int &cubeKey, Properties::Key key, bool findMax = false) const;
    bool GetBoolFromTileModel(const Vector3Int &cubeKey, Properties::Key key) const {
        return GetIntFromTileModel(cubeKey, key) != 0;
    }
    bool TileModelContains(const Vector3Int &cubeKey, Properties::Key key) const;
    // The board's rule table, for looking up a property by the name of a block's kind.
    const Properties &GetProperties() const { return *properties; }
    // Sets a property of a kind of block on this board. Call this only before the first turn.
    void AddProperty(NameId block, Properties::Key key, int32_t value);

    // Definitions by name; null when the board has no such kind.
    const BlockDefinition *GetBlockDefinition(NameId name) const;
    const ModifierDefinition *GetModifierDefinition(NameId name) const;

    // Visits every block once, in the order of CubeCells.
    template <typename Visitor>
    void ForEachBlock(Visitor visit) const {
        for (BlockId id : cube) {
            if (BlockModel *block = Find(id))
                visit(*block);
        }
    }

    // Queries. They add to the list without emptying it first. With requiredProperties they leave out blocks for which
    // one of these is 0.
    //
    // GetBlocksWithName takes the name of a kind or of a modifier. A modifier counts if it had hp left when its block
    // was last placed. The blocks come in the order in which they were placed; even a refused swap places its blocks
    // anew.
    void GetBlocksWithName(NameId name, Blocks &list, std::span<const Properties::Key> requiredProperties = {}) const;
    Blocks GetBlocksWithName(NameId name) const;
    int CountBlocksWithName(NameId name) const;
    void GetBlocksWithVariant(NameId name, Blocks &list,
                              std::span<const Properties::Key> requiredProperties = {}) const;
    void GetBlocksWithModifier(NameId name, Blocks &list,
                               std::span<const Properties::Key> requiredProperties = {}) const;
    void GetBlocksWithIntProperty(Properties::Key key, int32_t value, Blocks &list) const;
    void GetBlocksWithBoolProperty(Properties::Key key, bool value, Blocks &list) const;
    void GetBlocksWithContainedBlocks(Blocks &list) const;
    void GetBlocksOnSpawnZone(int32_t spawnZone, int depth, Blocks &list) const;
    void GetTilesOnSpawnZone(int32_t spawnZone, std::vector<TileModel *> &list) const;
    // Adds the accepted blocks on the four cells around the block's own.
    template <typename Predicate>
    void GetNeighbors(const BlockModel &origin, Blocks &list, Predicate accepts) const {
        for (const Vector2Int &offset : neighborOffsets) {
            const Vector3Int cubeKey = origin.cubeKey + Vector3Int(offset);
            BlockModel *neighbor = HasKey(cubeKey) ? GetBlockModel(cubeKey, true) : nullptr;
            if (neighbor && accepts(*neighbor))
                list.push_back(neighbor);
        }
    }
    void GetNeighbors(const BlockModel &origin, Blocks &list) const {
        GetNeighbors(origin, list, [](const BlockModel &) { return true; });
    }
    static constexpr std::array<Vector2Int, 4> neighborOffsets{Vector2Int(-1, 0), {1, 0}, {0, -1}, {0, 1}};

    // Functions for swaps by the player.
    static constexpr bool IsAdjacent(const Vector2Int &a, const Vector2Int &b) {
        return (a.x == b.x && (a.y - b.y == 1 || b.y - a.y == 1)) || (a.y == b.y && (a.x - b.x == 1 || b.x - a.x == 1));
    }
    // Whether a move may start at the cell.
    bool MeetsSwapRequirements(const Vector2Int &gridKey, int depth, bool checkBlock, bool allowSwapWithNoBlock) const;
    bool IsPossibleSwap(const Vector2Int &first, const Vector2Int &second, int depth, bool checkBlock,
                        bool allowSwapWithNoBlock) const;
    bool CanMoveOnObjectMovers(BlockModel &block) const;
    // The farthest cell that something can slide to, also across holes. A maxDistance of 0 means up to the edge.
    Vector3Int GetDestinationPos(const Vector3Int &origin, const Vector2Int &direction, int maxDistance) const;

    // The offset from a block's own cell to the centre of all the cells that it covers, in cells.
    static constexpr Vector2 GridSizeCenterOffset(const Vector2Int &gridSize) {
        return {static_cast<float>(gridSize.x - 1) / 2, static_cast<float>(1 - gridSize.y) / 2};
    }

    // A tile can redirect hits on an empty cell to another depth. These return the depth, the cell or the block that is
    // really hit.
    int InterceptEmptyDepth(const Vector3Int &cubeKey) const;
    Vector3Int InterceptEmptyCubeKey(const Vector3Int &cubeKey) const {
        return Vector3Int(cubeKey.XY(), InterceptEmptyDepth(cubeKey));
    }
    BlockModel *InterceptEmptyBlock(const Vector3Int &cubeKey) const {
        return GetBlockModel(InterceptEmptyCubeKey(cubeKey));
    }

    // Returns the live factory for the definition, which the first call makes; null without a definition.
    BlockModelFactory *GetBlockModelFactory(const BlockModelFactoryDefinition *factory, FactoryOwner owner = {});
    // Destroys all live factories. Each is made again when it is next asked for.
    void ResetBlockModelFactoryMap() { factories.clear(); }
    BlockModelFactory *ColorFactory() { return GetBlockModelFactory(colorFactory); }
    const BlockModelFactoryDefinition *ColorFactoryDefinition() const { return colorFactory; }

    // Random colours. Those with a low weight can be left out; a variable of the board sets the limit. Without a colour
    // factory the result is -1, or an empty list.
    int32_t GetRandomColorIndex(bool ignoreLowWeightedColors) {
        return GetRandomColorIndex(ignoreLowWeightedColors, random);
    }
    int32_t GetRandomColorIndex(bool ignoreLowWeightedColors, RandomGenerator &generator);
    void GetRandomColorIndexList(std::vector<int32_t> &list, bool ignoreLowWeightedColors, bool weighted) {
        GetRandomColorIndexList(list, ignoreLowWeightedColors, weighted, random);
    }
    void GetRandomColorIndexList(std::vector<int32_t> &list, bool ignoreLowWeightedColors, bool weighted,
                                 RandomGenerator &generator);
    // Returns a list that belongs to the board, and is valid until the next call.
    const std::vector<int32_t> &GetRandomColorIndexList(bool ignoreLowWeightedColors, bool weighted) {
        randomIndexList.clear();
        GetRandomColorIndexList(randomIndexList, ignoreLowWeightedColors, weighted);
        return randomIndexList;
    }
    // A random order of the colours for the whole board, drawn at the first call.
    const std::vector<int32_t> &SharedRandomIndexList();
    void ResetSharedRandomIndexList() { sharedRandomIndexList.clear(); }

    // Replaces one kind of block by another in this level. Only a kind's first replacement counts, and never one that
    // leads back to the kind itself.
    void AddBlockDefinitionRemapping(const BlockDefinition &original, const BlockDefinition &replacement);
    void RemoveBlockDefinitionRemapping(const BlockDefinition &original, const BlockDefinition &replacement);
    // Returns the kind that finally replaces the definition; null if it isn't replaced.
    const BlockDefinition *GetBlockDefinitionRemapping(const BlockDefinition &definition) const;

    // The level's previous board. Its remaining blocks refill this one along the shared edge. Cloning this board copies
    // both.
    BoardModel *PriorBoard() const { return priorBoard; }
    void SetPriorBoard(BoardModel *prior) { priorBoard = prior; }

    int32_t NextBlockKey() { return ++nextBlockKey; }
    uint32_t NextChangeIteration() const { return nextChangeIteration; }

    // Raised when a new block has got its number (BlockModel::key). The bool tells whether the block will also be put
    // on the board.
    Signal<BoardModel, BlockModel &, bool> onCreateBlock;
    // Raised when the board's shape or gravity has changed, for mechanics that keep an image of the board.
    Signal<BoardModel> onDirtyBoard;
    void OnDirtyBoard() { onDirtyBoard.Raise(); }

    // The memory that holds the board's blocks and tiles, and the lists of its breaks and matches.
    BoardMemory &Memory() const { return *memory; }
    // Frees the blocks that are neither on the board nor protected by BoardMemory::Mark. Don't keep references to
    // blocks over this call.
    void FreeBlocks();

    // Whether cells, blocks and tiles are the same.
    bool Equals(const BoardModel &other) const;
    // Whether the board can be played: it has cells and a spawner.
    bool Validate() const;
    // Returns the board as a start position, for the editor.
    StoredBoard Store() const;
    // Returns the block as a level stores it, without the blocks that it contains.
    BlockData Store(const BlockModel &block) const;

private:
    // One covered cell of a block that covers several.
    struct Pointer {
        Vector3Int cubeKey;
        Vector3Int parentKey;
        bool operator==(const Pointer &) const = default;
    };
    struct NameEntry {
        NameId name;
        BlockId block;
    };
    struct LiveFactory {
        const BlockModelFactoryDefinition *definition;
        FactoryOwner owner;
        std::unique_ptr<BlockModelFactory> factory;
    };
    struct Remapping {
        const BlockDefinition *original;
        const BlockDefinition *replacement;
    };

    TileModel *tiles() const {
        return reinterpret_cast<TileModel *>(reinterpret_cast<char *>(memory.get()) + tilesPlace);
    }
    void AddPointers(const BlockModel &block);
    void RemovePointers(const BlockModel &block);
    void AddToNames(BlockModel &block);
    void RemoveFromNames(const BlockModel &block);
    void Displace(BlockModel &block);
    void CopyFactories(const BoardModel &source);
    int32_t ColorThreshold(bool ignoreLowWeightedColors) const;
    bool HasAll(BlockModel &block, std::span<const Properties::Key> requiredProperties) const;

    int32_t seed = 0;
    const BoardDefinition *definition = nullptr;
    const BlockModelFactoryDefinition *colorFactory = nullptr;
    std::shared_ptr<Properties> properties;
    std::shared_ptr<const DefinitionSet> definitions;

    BoardMemory::Owner memory;
    uint32_t tilesPlace = 0;
    Cube<BlockId> cube;
    std::vector<Pointer> pointers;
    // Blocks by name, each name's blocks in the order in which they were placed.
    std::vector<NameEntry> names;
    int32_t nextBlockKey = 0;
    uint32_t nextChangeIteration = 0;
    std::vector<LiveFactory> factories;
    std::vector<int32_t> sharedRandomIndexList;
    std::vector<int32_t> randomIndexList;
    std::vector<Remapping> remappings;
    BoardModel *priorBoard = nullptr;
    std::unique_ptr<BoardModel> ownPriorBoard;
};

}

#include "MatchGame/Board/DefinitionSet.h"

template <typename T>
const T *MatchGame::BoardModel::TryGetDefinitionOfType() const {
    return definitions ? definitions->template TryGet<T>() : nullptr;
}
