/*
 * Builds a board from its stored start position, changes it during play, answers the rules'
 * questions about it and copies it for trials. The cube holds the id of the block placed at a
 * cell, pointers lists the further cells that large blocks cover, and names indexes blocks by
 * name. SetBlockModel keeps these three in step, and moves that count as changes go through it;
 * the quick moves write just the cube and the blocks' own positions. A lookup goes from a position
 * through ResolveKey to an id, and from there to the block in memory. A copy shares the
 * definitions and the rule table with its source, but has its own memory, lists and factories.
 */
#include "MatchGame/Board/BoardModel.h"

#include "MatchGame/Board/BoardDefinition.h"
#include "MatchGame/Board/GatheredProperties.h"

#include <new>

namespace MatchGame {

// Repeated calls don't add up: the name is listed once, and a single RemoveDisabledBlock lifts the
// ban however often it was set.
void BoardSpawningState::AddDisabledBlock(NameId block) {
    if (!IsBlockDisabled(block))
        disabledBlocks.push_back(block);
}

// Until CopyFrom has filled such a board, properties and definition are null, so blocks can't be
// placed and definitions can't be looked up. The memory exists from the start because CopyFrom
// copies into it.
BoardModel::BoardModel() : memory(BoardMemory::Create()) {}
BoardModel::~BoardModel() = default;

BoardModel::BoardModel(const StoredBoard &stored, const BoardDefinition &definition,
                       Ref<BlockModelFactoryDefinition> colorFactory, std::shared_ptr<const DefinitionSet> definitions,
                       int32_t seed)
    : random(seed), seed(seed), definition(&definition), colorFactory(colorFactory.Get()),
      definitions(std::move(definitions)), memory(BoardMemory::Create()), cube(stored.Size()) {
    // The rule table must exist before the blocks are placed below, since SetBlockModel caches
    // properties from it. The tiles must exist by then too, since it writes their changeIteration.
    properties = definition.propertiesDefinition ? CreateProperties(*definition.propertiesDefinition)
                                                 : std::make_shared<Properties>();
    if (definition.variablesDefinition)
        variables = definition.variablesDefinition->CreateVariables();

    const Grid<const TileData *> storedTiles = stored.Tiles();
    // This is an offset in bytes from the start of the memory, not a pointer. So the same value
    // finds the tiles in a copy of the memory, wherever that lies.
    tilesPlace =
        memory->AllocateRange(BoardMemory::RoomFor(static_cast<uint32_t>(storedTiles.Length() * sizeof(TileModel))));
    for (const Vector2Int &gridKey : GridCells(GridSize())) {
        // The index must agree with the formula in GetTileModel, which goes column by column: with
        // 9 rows, the tile at x 2, y 3 has index 3 + 9 * 2 = 21.
        TileModel &tile = *new (tiles() + storedTiles.GetIndex(gridKey)) TileModel();
        tile.gridKey = gridKey;
        if (const TileData *data = storedTiles[gridKey])
            tile.Load(*data);
    }
    const Cube<const StoredBlock *> storedBlocks = stored.Blocks();
    for (const Vector3Int &cubeKey : CubeCells(Size())) {
        const StoredBlock *block = storedBlocks[cubeKey];
        if (block && block->blockDefinition)
            SetBlockModel(cubeKey, &block->blockDefinition->CreateModel(*block, *this));
    }
    // Placing the start position doesn't count as a change.
    nextChangeIteration = 0;
    for (TileModel &tile : Tiles())
        tile.changeIteration = 0;
}

std::unique_ptr<BoardModel> BoardModel::Clone(int32_t newSeed) const {
    auto clone = std::make_unique<BoardModel>();
    clone->CopyFrom(*this);
    // CopyFrom leaves the simulator alone, so it is set here. The seed and the generator have to
    // be set after CopyFrom, which overwrites both with the source's. Listeners of the two signals
    // are not carried over.
    clone->simulator = simulator;
    clone->seed = newSeed;
    clone->random.Seed(newSeed);
    return clone;
}

void BoardModel::CopyFrom(const BoardModel &source) {
    // Copies a shared pointer only if it differs. Otherwise threads would slow each other down by changing its
    // reference count.
    auto share = [](auto &own, const auto &other) {
        if (own != other)
            own = other;
    };
    // If this was last a copy of another board, its factories may refer to definitions that no longer exist.
    if (properties != source.properties)
        factories.clear();
    share(properties, source.properties);
    share(definitions, source.definitions);
    definition = source.definition;
    colorFactory = source.colorFactory;

    // The cube, names and tilesPlace hold ids and an offset rather than addresses. That is why
    // they can be copied unchanged once the memory has the same content.
    memory->CopyFrom(*source.memory);
    tilesPlace = source.tilesPlace;
    cube = source.cube;
    pointers = source.pointers;
    names = source.names;
    nextBlockKey = source.nextBlockKey;
    nextChangeIteration = source.nextChangeIteration;
    random = source.random;
    seed = source.seed;
    spawningState = source.spawningState;
    variables = source.variables;
    sharedRandomIndexList = source.sharedRandomIndexList;
    remappings = source.remappings;
    if (source.priorBoard) {
        // The copy needs a prior board of its own, or changes to it would reach the source's.
        // ownPriorBoard is kept even while the source has none, so that its memory can be reused
        // later; priorBoard alone tells whether one is in use.
        if (!ownPriorBoard)
            ownPriorBoard = std::make_unique<BoardModel>();
        ownPriorBoard->CopyFrom(*source.priorBoard);
        priorBoard = ownPriorBoard.get();
    } else
        priorBoard = nullptr;
    CopyFactories(source);
}

namespace {

// Marks for factories that have no owner. A spare factory is used again when one is needed. An unused one stays as new,
// so that spare ones can be reset to its state.
constexpr FactoryOwner spareFactory{.number = -1};
constexpr FactoryOwner unusedFactory{.number = -2};

// The result points into the vector, so it is valid only until an entry is added or the list is
// cleared. The BlockModelFactory behind the entry's unique_ptr stays where it is when the vector
// grows.
template <typename Factories>
auto *FindFactory(Factories &factories, const BlockModelFactoryDefinition *definition, FactoryOwner owner) {
    const auto found = std::ranges::find_if(
        factories, [&](const auto &entry) { return entry.definition == definition && entry.owner == owner; });
    return found != factories.end() ? &*found : nullptr;
}

template <typename Factories>
auto &FindOrAddFactory(Factories &factories, const BlockModelFactoryDefinition *definition, FactoryOwner owner) {
    auto *found = FindFactory(factories, definition, owner);
    return found ? *found
                 : factories.emplace_back(typename Factories::value_type{definition, owner, definition->Create()});
}

// Owners passed in from outside must not equal one of the two marks, or their factory would count
// as free and be handed to someone else.
bool IsAtWork(FactoryOwner owner) { return owner != spareFactory && owner != unusedFactory; }

}

void BoardModel::CopyFactories(const BoardModel &source) {
    // First sets all factories at work free, then lets the source's take them over by definition.
    // If this board had three at work for a definition and the source has two, two are reused and
    // one stays spare.
    for (LiveFactory &own : factories) {
        if (IsAtWork(own.owner))
            own.owner = spareFactory;
    }
    for (const LiveFactory &original : source.factories) {
        if (!IsAtWork(original.owner))
            continue;
        LiveFactory &copy = FindOrAddFactory(factories, original.definition, spareFactory);
        copy.owner = original.owner;
        copy.factory->board = this;
        // Overwrites what the factory kept from its last use. So a spare one needs no reset here,
        // unlike in GetBlockModelFactory, and Initialize isn't called for copies.
        copy.factory->CopyState(*original.factory);
    }
}

// --- Cells and blocks ---

Vector3Int BoardModel::ResolveKey(const Vector3Int &cubeKey) const {
    for (const Pointer &pointer : pointers) {
        if (pointer.cubeKey == cubeKey)
            return pointer.parentKey;
    }
    return cubeKey;
}

void BoardModel::SetBlockModel(const Vector3Int &cubeKey, BlockModel *block, bool addToBlockCube) {
    if (block) {
        // A block that was displaced still has its old position, where another block may stand by
        // now, as in the second half of SwapBlocks. Without the IsOnBoard check that other block
        // would be wiped from the cube. The clean-up has to come before the new position is set,
        // because RemovePointers and the cube are addressed by the old one.
        if (addToBlockCube && block->key > 0 && IsOnBoard(*block)) {
            RemovePointers(*block);
            RemoveFromNames(*block);
            cube[block->cubeKey] = {};
        }
        block->cubeKey = cubeKey;
        if (!block->ArePropertiesCached())
            properties->CacheProperties(*block);
        // A number below 1 marks a block that was never placed. Its position and properties are
        // set before the signal, so listeners can read them, but the block isn't in the cube yet.
        if (block->key < 1) {
            block->key = NextBlockKey();
            onCreateBlock.Raise(*block, addToBlockCube);
        }
    }
    // Counts up before assigning, so the first change after the start position gets 1, and a tile
    // with 0 hasn't changed since. Emptying a cell counts as well.
    GetTileModel(cubeKey.XY()).changeIteration = ++nextChangeIteration;
    if (!addToBlockCube)
        return;

    // The lookup follows pointers, so placing something on any cell that a large block covers
    // takes that whole block off the board, as does emptying such a cell.
    if (BlockModel *displaced = GetBlockModel(cubeKey))
        Displace(*displaced);
    cube[cubeKey] = block ? block->Id() : BlockId();
    if (block) {
        // Runs after the block's old entries are gone, which puts its names at the end of the
        // list. This is what gives GetBlocksWithName its order of placement.
        AddPointers(*block);
        AddToNames(*block);
    }
}

// The block keeps its position and its memory. It can still be found by its id until FreeBlocks
// releases it, and can be placed again with SetBlockModel.
void BoardModel::Displace(BlockModel &block) {
    RemovePointers(block);
    RemoveFromNames(block);
    cube[block.cubeKey] = {};
}

void BoardModel::AddPointers(const BlockModel &block) {
    const Vector2Int size = block.GridSize();
    if (size == Vector2Int::One || size.x < 1)
        return;
    for (const Vector2Int &offset : GridCells(size)) {
        if (offset == Vector2Int::Zero)
            continue;
        // A large block extends east and south from its own cell, at the same depth. A block of
        // size 2 by 2 at x 3, y 5 also covers (4, 5), (3, 4) and (4, 4). Cells beyond the edge are
        // left out.
        const Vector3Int covered = block.cubeKey + Vector3Int(offset.x, -offset.y);
        if (!HasKey(covered))
            continue;
        // Clears the covered cell in the cube too. A large block's id therefore stands at its own
        // cell alone, and ForEachBlock visits it once.
        BlockModel *displaced = GetBlockModel(covered);
        if (displaced && displaced != &block)
            Displace(*displaced);
        pointers.push_back({covered, block.cubeKey});
    }
}

void BoardModel::RemovePointers(const BlockModel &block) {
    // Matches by the block's current position, so call this before cubeKey changes. Otherwise the
    // old cells would go on leading to the former position.
    std::erase_if(pointers, [&](const Pointer &pointer) { return pointer.parentKey == block.cubeKey; });
}

void BoardModel::AddToNames(BlockModel &block) {
    auto add = [&](NameId name) {
        const auto isSame = [&](const NameEntry &entry) { return entry.block == block.Id() && entry.name == name; };
        // A block with two modifiers of the same name gets one entry, so CountBlocksWithName
        // counts it once.
        if (std::none_of(names.begin(), names.end(), isSame))
            names.push_back({name, block.Id()});
    };
    add(block.name);
    for (const ModifierVariant &modifier : block.modifiers) {
        if (modifier.variant.hp > 0)
            add(modifier.name);
    }
}

void BoardModel::RemoveFromNames(const BlockModel &block) {
    std::erase_if(names, [&](const NameEntry &entry) { return entry.block == block.Id(); });
}

void BoardModel::SwapBlocks(BlockModel &first, BlockModel &second, bool changeIteration) {
    // Both positions are copied first, as the calls below overwrite them in the blocks.
    const Vector3Int firstKey = first.cubeKey;
    const Vector3Int secondKey = second.cubeKey;
    if (changeIteration) {
        // This displaces the first block, which is then off the board when the next call places
        // it. Both tiles count a change, and both blocks move to the end of names, the second
        // block before the first.
        SetBlockModel(firstKey, &second);
        SetBlockModel(secondKey, &first);
        return;
    }
    // Names, pointers and change numbers stay as they were, so the same call again restores the
    // board exactly.
    first.cubeKey = secondKey;
    second.cubeKey = firstKey;
    cube[secondKey] = first.Id();
    cube[firstKey] = second.Id();
}

void BoardModel::MoveBlock(BlockModel &block, const Vector3Int &cubeKey, bool changeIteration) {
    if (BlockModel *other = GetBlockModel(cubeKey))
        return SwapBlocks(block, *other, changeIteration);
    const Vector3Int oldKey = block.cubeKey;
    if (changeIteration) {
        SetBlockModel(cubeKey, &block);
        // The call above has already cleared the old cell of a block that was on the board. This
        // one makes the tile left behind count a change too.
        SetBlockModel(oldKey, nullptr);
        return;
    }
    block.cubeKey = cubeKey;
    cube[cubeKey] = block.Id();
    cube[oldKey] = {};
}

void BoardModel::MoveOverwriteBlock(BlockModel &block, BlockModel &overwritten, bool changeIteration) {
    const Vector3Int cubeKey = overwritten.cubeKey;
    if (changeIteration) {
        // Takes the block off its old cell first, so that this tile counts a change. The next call
        // then displaces the overwritten block.
        SetBlockModel(block.cubeKey, nullptr);
        SetBlockModel(cubeKey, &block);
        return;
    }
    cube[block.cubeKey] = {};
    block.cubeKey = cubeKey;
    cube[cubeKey] = block.Id();
}

BlockModel &BoardModel::CreateBlock(const BlockModel &like) {
    const BlockDefinition *kind = GetBlockDefinition(like.name);
    const BlockDefinition *replacement = kind ? GetBlockDefinitionRemapping(*kind) : nullptr;
    BlockModel &block = memory->CopyBlock(like);
    // With the number 0, SetBlockModel treats the copy as new, gives it its own number and raises
    // onCreateBlock. The cached properties are dropped because the name may change below.
    block.key = 0;
    block.ResetCachedProperties();
    if (replacement) {
        block.name = replacement->Id();
        for (Variant &variant : block.variants) {
            // Variants are matched by index; one that the new kind lacks keeps the values copied
            // from the original.
            if (const VariantDefinition *same = replacement->TryGetVariant(variant.index))
                variant.SyncDefinition(*same);
        }
    }
    return block;
}

BlockModel &BoardModel::CreateStandIn(const Vector3Int &cubeKey) {
    BlockModel &block = CreateBlock();
    block.isStandIn = true;
    block.cubeKey = cubeKey;
    return block;
}

void BoardModel::FreeBlocks() {
    for (BlockId id : cube) {
        if (BlockModel *block = Find(id))
            memory->Mark(*block);
    }
    memory->FreeUnmarkedBlocks();
}

// --- Properties ---

int32_t BoardModel::GetInt(BlockModel &block, Properties::Key key) const {
    if (const TileModel *tile = TryGetTileModel(block.GridKey())) {
        // A tile's entry wins even if its value is 0: Movable with 0 holds a block whose kind is
        // movable. It must be for the block's own depth, and for a large block just the tile at
        // its own cell is asked.
        if (const TileModel::Property *property =
                tile->properties.empty() ? nullptr : tile->FindProperty(key, block.Depth()))
            return properties->HasProperty(key) ? property->value : 0;
    }
    return GetIntFromBlock(block, key);
}

int32_t BoardModel::GetIntFromTileModel(const Vector3Int &cubeKey, Properties::Key key, bool findMax) const {
    const TileModel *tile = TryGetTileModel(cubeKey.XY());
    // A property that the rule table doesn't have gives 0, while a known one without an entry on
    // the tile gives its default.
    if (!properties->HasProperty(key))
        return 0;
    if (!tile || tile->properties.empty())
        return properties->DefaultOf(key);
    const TileModel::Property *found = nullptr;
    for (const TileModel::Property &property : tile->properties) {
        if (property.key != key || property.depth != cubeKey.z)
            continue;
        // If the tile lists 3 and then 1 for the same property and depth, the result is 3, or 1
        // with findMax.
        found = &property;
        if (!findMax)
            break;
    }
    return found ? found->value : properties->DefaultOf(key);
}

bool BoardModel::TileModelContains(const Vector3Int &cubeKey, Properties::Key key) const {
    const TileModel *tile = TryGetTileModel(cubeKey.XY());
    return tile && properties->HasProperty(key) && tile->FindProperty(key, cubeKey.z);
}

// The table is shared with boards copied from this one and with the board this one was copied
// from, so the new value applies to them as well.
void BoardModel::AddProperty(NameId block, Properties::Key key, int32_t value) {
    properties->AddProperty(block, key, value);
}

const BlockDefinition *BoardModel::GetBlockDefinition(NameId name) const { return definition->FindBlock(name); }
const ModifierDefinition *BoardModel::GetModifierDefinition(NameId name) const {
    return definition->FindModifier(name);
}

// --- Queries ---

bool BoardModel::HasAll(BlockModel &block, std::span<const Properties::Key> requiredProperties) const {
    return std::all_of(requiredProperties.begin(), requiredProperties.end(),
                       [&](Properties::Key key) { return GetBool(block, key); });
}

void BoardModel::GetBlocksWithName(NameId name, Blocks &list,
                                   std::span<const Properties::Key> requiredProperties) const {
    for (const NameEntry &entry : names) {
        if (entry.name != name)
            continue;
        // There is no check for null, so a block must be taken out of names before its memory is
        // freed.
        BlockModel &block = *Find(entry.block);
        if (HasAll(block, requiredProperties))
            list.push_back(&block);
    }
}

Blocks BoardModel::GetBlocksWithName(NameId name) const {
    Blocks list;
    GetBlocksWithName(name, list);
    return list;
}

int BoardModel::CountBlocksWithName(NameId name) const {
    return static_cast<int>(
        std::count_if(names.begin(), names.end(), [&](const NameEntry &entry) { return entry.name == name; }));
}

void BoardModel::GetBlocksWithVariant(NameId name, Blocks &list,
                                      std::span<const Properties::Key> requiredProperties) const {
    ForEachBlock([&](BlockModel &block) {
        // A block is added once for each matching variant, so one with two of them appears twice
        // in the list. GetBlocksWithModifier does the same for modifiers.
        for (const Variant &variant : block.variants) {
            if (variant.name == name && variant.hp > 0 && HasAll(block, requiredProperties))
                list.push_back(&block);
        }
    });
}

void BoardModel::GetBlocksWithModifier(NameId name, Blocks &list,
                                       std::span<const Properties::Key> requiredProperties) const {
    ForEachBlock([&](BlockModel &block) {
        for (const ModifierVariant &modifier : block.modifiers) {
            if (modifier.name == name && modifier.variant.hp > 0 && HasAll(block, requiredProperties))
                list.push_back(&block);
        }
    });
}

void BoardModel::GetBlocksWithIntProperty(Properties::Key key, int32_t value, Blocks &list) const {
    ForEachBlock([&](BlockModel &block) {
        if (GetInt(block, key) == value)
            list.push_back(&block);
    });
}

void BoardModel::GetBlocksWithBoolProperty(Properties::Key key, bool value, Blocks &list) const {
    ForEachBlock([&](BlockModel &block) {
        if (GetBool(block, key) == value)
            list.push_back(&block);
    });
}

void BoardModel::GetBlocksWithContainedBlocks(Blocks &list) const {
    ForEachBlock([&](BlockModel &block) {
        if (!block.GetContainedBlocks().empty())
            list.push_back(&block);
    });
}

void BoardModel::GetBlocksOnSpawnZone(int32_t spawnZone, int depth, Blocks &list) const {
    for (const TileModel &tile : Tiles()) {
        // Looks at the cell directly, so a large block is listed once, and only if the tile at its
        // own cell is in the zone.
        BlockModel *block = tile.spawnZone == spawnZone ? GetBlockModel(tile.gridKey, depth, true) : nullptr;
        if (block)
            list.push_back(block);
    }
}

void BoardModel::GetTilesOnSpawnZone(int32_t spawnZone, std::vector<TileModel *> &list) const {
    for (TileModel &tile : Tiles()) {
        if (!tile.isEmpty && tile.spawnZone == spawnZone)
            list.push_back(&tile);
    }
}

// --- Swaps ---

bool BoardModel::MeetsSwapRequirements(const Vector2Int &gridKey, int depth, bool checkBlock,
                                       bool allowSwapWithNoBlock) const {
    const TileModel *tile = TryGetTileModel(gridKey);
    if (!tile)
        return false;
    // Comes before the other checks, so such a tile passes even if it is empty, blocked or without
    // a block.
    if (tile->forceMeetSwapRequirements)
        return true;
    if (tile->isEmpty)
        return false;
    BlockModel *block = GetBlockModel(gridKey, depth);
    const bool isBlocked = !tile->properties.empty() && tile->FindProperty(Properties::Key::IsTileBlocked, depth);
    if (isBlocked && (!block || !GetBool(*block, Properties::Key::IsBlockedButInteractable)))
        return false;
    if (!block)
        return allowSwapWithNoBlock;
    // BreakableTap is enough to start a move here, although IsPossibleSwap accepts only movable
    // blocks when it checks them.
    return !checkBlock || GetBool(*block, Properties::Key::Movable) || GetBool(*block, Properties::Key::BreakableTap);
}

bool BoardModel::IsPossibleSwap(const Vector2Int &first, const Vector2Int &second, int depth, bool checkBlock,
                                bool allowSwapWithNoBlock) const {
    if (!IsAdjacent(first, second))
        return false;
    const TileModel *firstTile = TryGetTileModel(first);
    const TileModel *secondTile = TryGetTileModel(second);
    if (!firstTile || !secondTile)
        return false;
    // Both tiles must be open on the side facing the other. For a swap from (3, 4) to (4, 4) these
    // are the east side of the first and the west side of the second. A forced tile skips this
    // test, but its block is still checked below.
    auto isOpen = [&](const TileModel &tile, Directions::Key side) {
        const bool isBlocked = !tile.properties.empty() && tile.FindProperty(Properties::Key::IsTileBlocked, depth);
        return (!tile.isEmpty && !isBlocked && !tile.IsBlockedByDirection(side)) || tile.forceMeetSwapRequirements;
    };
    const Directions::Key direction = Directions::Between(first, second);
    if (!isOpen(*firstTile, direction) || !isOpen(*secondTile, Directions::GetOpposite(direction)))
        return false;
    if (!checkBlock)
        return true;
    BlockModel *firstBlock = GetBlockModel(first, depth);
    BlockModel *secondBlock = GetBlockModel(second, depth);
    auto isMovable = [&](BlockModel *block) {
        return block ? GetBool(*block, Properties::Key::Movable) : allowSwapWithNoBlock;
    };
    // The comparison refuses a swap between two cells of the same large block. It also refuses two
    // empty cells, whatever allowSwapWithNoBlock says, since both are null.
    return firstBlock != secondBlock && isMovable(firstBlock) && isMovable(secondBlock);
}

bool BoardModel::CanMoveOnObjectMovers(BlockModel &block) const {
    const int32_t value = GetInt(block, Properties::Key::MovableObjectMovers);
    if (value != 2)
        return value != 0;
    // If MovableObjectMovers is 2, conveyor belts and the like move the block only at the default depth of its kind.
    const BlockDefinition *kind = GetBlockDefinition(block.name);
    return kind && kind->DefaultDepth() == block.Depth();
}

Vector3Int BoardModel::GetDestinationPos(const Vector3Int &origin, const Vector2Int &direction, int maxDistance) const {
    const auto sign = [](int value) { return (value > 0) - (value < 0); };
    // Only the signs of the direction count: (3, -2) gives steps of (1, -1).
    const Vector3Int step(sign(direction.x), sign(direction.y));
    Vector3Int destination = origin;
    if (step == Vector3Int::Zero)
        return destination;
    Vector3Int position = origin + step;
    // The counter includes the origin as the first cell. A maxDistance of 3 thus allows two steps,
    // while 1 and 2 both allow one.
    for (int counter = 2; const TileModel *tile = TryGetTileModel(position.XY()); counter++, position += step) {
        // Holes are passed over but can't be the destination. If no real tile follows, the result
        // is the origin itself.
        if (!tile->isEmpty)
            destination = position;
        if (maxDistance > 0 && counter >= maxDistance)
            break;
    }
    return destination;
}

int BoardModel::InterceptEmptyDepth(const Vector3Int &cubeKey) const {
    const int32_t depth = GetIntFromTileModel(cubeKey, Properties::Key::InterceptEmpty);
    // A negative value means no redirection. With 0 on the tile, a hit on an empty cell at depth 1
    // goes to depth 0. A cell covered by a large block isn't empty.
    return depth >= 0 && !HasBlockModel(cubeKey) ? depth : cubeKey.z;
}

// --- Factories and colours ---

BlockModelFactory *BoardModel::GetBlockModelFactory(const BlockModelFactoryDefinition *factory, FactoryOwner owner) {
    if (!factory)
        return nullptr;
    // All owners share one factory unless the definition is unique, in which case each owner gets
    // its own.
    if (!factory->unique)
        owner = {};
    int32_t count = 0;
    for (const LiveFactory &live : factories) {
        if (live.definition != factory || !IsAtWork(live.owner))
            continue;
        if (live.owner == owner)
            return live.factory.get();
        count++;
    }
    if (LiveFactory *spare = FindFactory(factories, factory, spareFactory)) {
        // Takes a reference to the factory itself, because adding the unused one may move the
        // entries of the vector and leave spare dangling. The spare entry is looked up again below
        // for the same reason.
        BlockModelFactory &usedBefore = *spare->factory;
        usedBefore.CopyState(*FindOrAddFactory(factories, factory, unusedFactory).factory);
    }
    LiveFactory &added = FindOrAddFactory(factories, factory, spareFactory);
    added.owner = owner;
    BlockModelFactory &result = *added.factory;
    // Reached only when a factory starts work for an owner, not when it is found at work. The
    // count is the number of others at work for this definition: 2 for the third owner of a unique
    // one.
    result.Initialize(*this, count, 0);
    return &result;
}

int32_t BoardModel::ColorThreshold(bool ignoreLowWeightedColors) const {
    return ignoreLowWeightedColors ? variables.TryGetInt(Variables::Key::RandomColorWeightThreshold).value_or(0) : 0;
}

int32_t BoardModel::GetRandomColorIndex(bool ignoreLowWeightedColors, RandomGenerator &generator) {
    BlockModelFactory *factory = ColorFactory();
    return factory ? factory->GetRandomIndex(generator, ColorThreshold(ignoreLowWeightedColors)) : -1;
}

void BoardModel::GetRandomColorIndexList(std::vector<int32_t> &list, bool ignoreLowWeightedColors, bool weighted,
                                         RandomGenerator &generator) {
    if (BlockModelFactory *factory = ColorFactory())
        factory->GetRandomIndexList(generator, list, ColorThreshold(ignoreLowWeightedColors), weighted);
}

const std::vector<int32_t> &BoardModel::SharedRandomIndexList() {
    // The first call draws from the board's own generator, so its timing affects the random
    // numbers that follow. CopyFrom copies the list, so a copy made afterwards keeps the same
    // order. Without a colour factory the list stays empty and nothing is drawn.
    if (sharedRandomIndexList.empty())
        GetRandomColorIndexList(sharedRandomIndexList, true, false);
    return sharedRandomIndexList;
}

void BoardModel::AddBlockDefinitionRemapping(const BlockDefinition &original, const BlockDefinition &replacement) {
    // Looking at the end of the chain is enough. If A becomes B and B becomes C, adding C to A
    // follows A to its end C, which is the original, and is refused. A chain can't run on past the
    // original, because an original that already has a replacement is refused anyway.
    const BlockDefinition *end = GetBlockDefinitionRemapping(replacement);
    const bool closesCircle = (end ? end : &replacement)->Id() == original.Id();
    const auto isSame = [&](const Remapping &remapping) { return remapping.original->Id() == original.Id(); };
    if (!closesCircle && std::none_of(remappings.begin(), remappings.end(), isSame))
        remappings.push_back({&original, &replacement});
}

void BoardModel::RemoveBlockDefinitionRemapping(const BlockDefinition &original, const BlockDefinition &replacement) {
    std::erase_if(remappings, [&](const Remapping &remapping) {
        return remapping.original->Id() == original.Id() && remapping.replacement == &replacement;
    });
}

// With B to C listed before A to B, asking for A finds B at index 1, starts over and finds C at
// index 0. The largest size_t wraps to 0 when the loop adds 1.
const BlockDefinition *BoardModel::GetBlockDefinitionRemapping(const BlockDefinition &original) const {
    const BlockDefinition *last = nullptr;
    NameId name = original.Id();
    for (size_t i = 0; i < remappings.size(); i++) {
        if (remappings[i].original->Id() != name)
            continue;
        last = remappings[i].replacement;
        name = last->Id();
        // Starts over, as the next replacement may be earlier in the list. This ends, since no replacement leads back
        // to its own kind.
        i = static_cast<size_t>(-1);
    }
    return last;
}

// --- Comparing and checking boards ---

bool BoardModel::Equals(const BoardModel &other) const {
    // Boards with the same layout differ if they got there through a different number of changes
    // or new blocks, or if their pointers are in another order. The generator, variables, spawning
    // state and factories are not compared.
    if (nextBlockKey != other.nextBlockKey || nextChangeIteration != other.nextChangeIteration ||
        Size() != other.Size() || pointers != other.pointers)
        return false;
    for (size_t i = 0; i < cube.Length(); i++) {
        // An id is valid for its own board's memory, so each board looks up its own before the
        // contents are compared.
        const BlockModel *own = Find(cube.begin()[i]);
        const BlockModel *others = other.Find(other.cube.begin()[i]);
        if (!own != !others || (own && !own->Equals(*others)))
            return false;
    }
    const std::span<TileModel> ownTiles = Tiles();
    const std::span<TileModel> otherTiles = other.Tiles();
    return std::equal(ownTiles.begin(), ownTiles.end(), otherTiles.begin(), otherTiles.end(),
                      [](const TileModel &a, const TileModel &b) { return a.Equals(b); });
}

bool BoardModel::Validate() const {
    const auto tilesNow = Tiles();
    return cube.Length() > 0 && std::any_of(tilesNow.begin(), tilesNow.end(),
                                            [](const TileModel &tile) { return tile.spawnerFactory != nullptr; });
}

}
