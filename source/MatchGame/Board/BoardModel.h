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

// Lists of blocks for use within a turn. What is kept longer is a BlockList (see Mechanic.h).
using Blocks = std::vector<BlockModel *>;

// What controls spawning over the turns.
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

// Everything about one board: blocks by column, row and depth over a grid of tiles, with the generator that all of its
// chances come from. Rules read and change the board through this.
//
// Scans go by columns, rows ascending, then depths, and neighbours come west, east, south, north: the order belongs
// to the rules.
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

    // Becomes an independent copy, which draws the same numbers next. Reuses what this board had allocated.
    void CopyFrom(const BoardModel &source);
    // An independent copy whose chances begin anew: with the seed that this board began with, or another.
    std::unique_ptr<BoardModel> Clone() const { return Clone(seed); }
    std::unique_ptr<BoardModel> Clone(int32_t newSeed) const;

    // The simulator that runs this board, if any.
    Simulator *simulator = nullptr;
    RandomGenerator random;
    BoardSpawningState spawningState;
    Variables variables;

    const Vector3Int &Size() const { return cube.Size(); }
    Vector2Int GridSize() const { return Size().XY(); }
    const BoardDefinition &Definition() const { return *definition; }
    // What a mechanic configures itself from: the first of exactly this type; none when the level has none.
    template <typename T>
    const T *TryGetDefinitionOfType() const;
    const DefinitionSet &Definitions() const { return *definitions; }

    // Blocks. A block that covers several cells answers for each of them, unless the cell itself is asked for
    // ("direct"). A position outside throws an OutOfRangeError.
    BlockModel *GetBlockModel(const Vector3Int &cubeKey, bool direct = false) const {
        return memory->Find(cube[direct || pointers.empty() ? cubeKey : ResolveKey(cubeKey)]);
    }
    BlockModel *GetBlockModel(const Vector2Int &gridKey, int depth, bool direct = false) const {
        return GetBlockModel(Vector3Int(gridKey, depth), direct);
    }
    // The same with none for a position outside.
    BlockModel *TryGetBlockModel(const Vector3Int &cubeKey) const {
        return HasKey(cubeKey) ? GetBlockModel(cubeKey) : nullptr;
    }
    // The block that an id names, also off the board; none once it is gone for good.
    BlockModel *Find(BlockId id) const { return memory->Find(id); }
    bool HasKey(const Vector3Int &cubeKey) const { return cube.HasKey(cubeKey); }
    bool HasBlockModel(const Vector3Int &cubeKey) const {
        return HasKey(cubeKey) && cube[pointers.empty() ? cubeKey : ResolveKey(cubeKey)];
    }
    Vector3Int ResolveKey(const Vector3Int &cubeKey) const;
    // Whether the block is the one that the board has at the block's own place.
    bool IsOnBoard(const BlockModel &block) const {
        return HasKey(block.cubeKey) && GetBlockModel(block.cubeKey) == &block;
    }

    // Puts the block on the cell, off its old one, and in the place of what was there; none empties the cell. The
    // tile remembers the change, and a new block gets its key. Not added to the cube it only gets position and key:
    // for blocks that are shown or stand for something, but are not on the board.
    void SetBlockModel(const Vector3Int &cubeKey, BlockModel *block, bool addToBlockCube = true);
    // With a change recorded, everything goes through SetBlockModel. Without, only the cells are written: for trying
    // out.
    void SwapBlocks(BlockModel &first, BlockModel &second, bool changeIteration);
    // Swaps with the block that is there, if any.
    void MoveBlock(BlockModel &block, const Vector3Int &cubeKey, bool changeIteration);
    // Takes the place of the overwritten block.
    void MoveOverwriteBlock(BlockModel &block, BlockModel &overwritten, bool changeIteration);

    // New blocks that are not placed yet.
    BlockModel &CreateBlock() { return memory->NewBlock(); }
    // One like another, which may be contained in a block; where the board replaces its kind, of the new kind.
    BlockModel &CreateBlock(const BlockModel &like);
    // Stands for the cell, and is never put on the board.
    BlockModel &CreateStandIn(const Vector3Int &cubeKey);

    // Tiles. A position outside throws an OutOfRangeError, or is none for the Try form.
    TileModel &GetTileModel(const Vector2Int &gridKey) const {
        if (!IsInside(gridKey, GridSize()))
            ThrowOutside(gridKey, GridSize());
        return tiles()[gridKey.y + Size().y * gridKey.x];
    }
    TileModel &GetTileModel(const BlockModel &block) const { return GetTileModel(block.GridKey()); }
    TileModel *TryGetTileModel(const Vector2Int &gridKey) const {
        return IsInside(gridKey, GridSize()) ? &tiles()[gridKey.y + Size().y * gridKey.x] : nullptr;
    }
    // In the order of GridCells.
    std::span<TileModel> Tiles() const { return {tiles(), static_cast<size_t>(Size().x) * Size().y}; }

    // Properties. A tile's value for the block's depth comes before the block's own; reading a tile alone gives its
    // value or the default. With findMax the last value on the tile counts instead of the first.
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
    // Values by the name of a kind.
    const Properties &GetProperties() const { return *properties; }
    // A level's own value for a kind of block, given before the first turn.
    void AddProperty(NameId block, Properties::Key key, int32_t value);

    // Definitions by name; none when the board has no such kind.
    const BlockDefinition *GetBlockDefinition(NameId name) const;
    const ModifierDefinition *GetModifierDefinition(NameId name) const;

    // Every block once, in the order of all scans.
    template <typename Visitor>
    void ForEachBlock(Visitor visit) const {
        for (BlockId id : cube) {
            if (BlockModel *block = Find(id))
                visit(*block);
        }
    }

    // Queries. Lists are added to, never emptied first. Those with required properties leave out blocks for which one
    // of them is 0.
    //
    // Blocks by kind, or by a modifier that was live when they were last placed, in the order in which they were
    // placed: even a refused swap changes it.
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
    // Those that stand on the four cells around the block's own.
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

    // Swaps by the player.
    static constexpr bool IsAdjacent(const Vector2Int &a, const Vector2Int &b) {
        return (a.x == b.x && (a.y - b.y == 1 || b.y - a.y == 1)) || (a.y == b.y && (a.x - b.x == 1 || b.x - a.x == 1));
    }
    // Whether a move may start there.
    bool MeetsSwapRequirements(const Vector2Int &gridKey, int depth, bool checkBlock, bool allowSwapWithNoBlock) const;
    bool IsPossibleSwap(const Vector2Int &first, const Vector2Int &second, int depth, bool checkBlock,
                        bool allowSwapWithNoBlock) const;
    bool CanMoveOnObjectMovers(BlockModel &block) const;
    // The farthest cell to which something can slide; holes are crossed. A distance of 0 leads to the edge.
    Vector3Int GetDestinationPos(const Vector3Int &origin, const Vector2Int &direction, int maxDistance) const;

    // From the view of a block's own cell to the centre of all that it covers, in cells.
    static constexpr Vector2 GridSizeCenterOffset(const Vector2Int &gridSize) {
        return {static_cast<float>(gridSize.x - 1) / 2, static_cast<float>(1 - gridSize.y) / 2};
    }

    // Where a tile redirects what is aimed at an empty cell to another depth: that depth, cell and block.
    int InterceptEmptyDepth(const Vector3Int &cubeKey) const;
    Vector3Int InterceptEmptyCubeKey(const Vector3Int &cubeKey) const {
        return Vector3Int(cubeKey.XY(), InterceptEmptyDepth(cubeKey));
    }
    BlockModel *InterceptEmptyBlock(const Vector3Int &cubeKey) const {
        return GetBlockModel(InterceptEmptyCubeKey(cubeKey));
    }

    // The live factory for the definition, made at the first call. None for no definition.
    BlockModelFactory *GetBlockModelFactory(const BlockModelFactoryDefinition *factory, FactoryOwner owner = {});
    // All are made afresh from here on, and those that were handed out end.
    void ResetBlockModelFactoryMap() { factories.clear(); }
    BlockModelFactory *ColorFactory() { return GetBlockModelFactory(colorFactory); }
    const BlockModelFactoryDefinition *ColorFactoryDefinition() const { return colorFactory; }

    // Colours by chance. Low-weighted ones can be left out, as the board's variable says. Without a colour factory
    // there are none: -1, or an empty list.
    int32_t GetRandomColorIndex(bool ignoreLowWeightedColors) {
        return GetRandomColorIndex(ignoreLowWeightedColors, random);
    }
    int32_t GetRandomColorIndex(bool ignoreLowWeightedColors, RandomGenerator &generator);
    void GetRandomColorIndexList(std::vector<int32_t> &list, bool ignoreLowWeightedColors, bool weighted) {
        GetRandomColorIndexList(list, ignoreLowWeightedColors, weighted, random);
    }
    void GetRandomColorIndexList(std::vector<int32_t> &list, bool ignoreLowWeightedColors, bool weighted,
                                 RandomGenerator &generator);
    // The same in a list of the board's own, which holds until the next call.
    const std::vector<int32_t> &GetRandomColorIndexList(bool ignoreLowWeightedColors, bool weighted) {
        randomIndexList.clear();
        GetRandomColorIndexList(randomIndexList, ignoreLowWeightedColors, weighted);
        return randomIndexList;
    }
    // One random order for the whole board, drawn at the first call.
    const std::vector<int32_t> &SharedRandomIndexList();
    void ResetSharedRandomIndexList() { sharedRandomIndexList.clear(); }

    // Turns one kind of block into another for this level. The first replacement of a kind wins, and one that would
    // close a circle is refused.
    void AddBlockDefinitionRemapping(const BlockDefinition &original, const BlockDefinition &replacement);
    void RemoveBlockDefinitionRemapping(const BlockDefinition &original, const BlockDefinition &replacement);
    // The last kind that the replacements lead to; none when there is none.
    const BlockDefinition *GetBlockDefinitionRemapping(const BlockDefinition &definition) const;

    // The board before this one in the level, from which the rows along their common edge are refilled. A clone has
    // its own.
    BoardModel *PriorBoard() const { return priorBoard; }
    void SetPriorBoard(BoardModel *prior) { priorBoard = prior; }

    int32_t NextBlockKey() { return ++nextBlockKey; }
    uint32_t NextChangeIteration() const { return nextChangeIteration; }

    // A block got its key: with whether it was put on the board as well.
    Signal<BoardModel, BlockModel &, bool> onCreateBlock;
    // Shape or gravity changed: mechanics that keep an image of the board look again.
    Signal<BoardModel> onDirtyBoard;
    void OnDirtyBoard() { onDirtyBoard.Raise(); }

    // For clones and commands that hold copies.
    BoardMemory &Memory() const { return *memory; }
    // Gives back the blocks that are neither on the board nor marked. References to blocks end with this.
    void FreeBlocks();

    // The same cells, blocks and tiles.
    bool Equals(const BoardModel &other) const;
    // Whether it can be played: it has cells, and a spawner.
    bool Validate() const;
    // The start position that this board would be, for the editor.
    StoredBoard Store() const;
    // Without the blocks that it contains.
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
    // All names in one list, each name's blocks in the order in which they came.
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
