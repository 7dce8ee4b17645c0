#pragma once

#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Board/BlockModel.h"

#include "Foundation/Random.h"

namespace MatchGame {

class BlockModelFactory;

// What a block factory works for. If its definition is `unique`, each owner has a factory of its own; otherwise all
// share one.
struct FactoryOwner {
    enum class Kind : int32_t { None, Tile, Cell, Block, Factory };
    Kind kind = Kind::None;
    // A tile's or cell's hash key, a block's key, or a factory's number.
    int32_t number = 0;
    bool operator==(const FactoryOwner &) const = default;
};

// The asset of a block factory, which decides what new blocks a board gets.
//
// To add a kind of factory, derive a class from BlockModelFactory, with a struct `Settings` for the fields that
// designers set. Its asset is then a BlockModelFactoryDefinitionOf<Kind>.
class BlockModelFactoryDefinition : public NamedAsset {
public:
    // Whether each FactoryOwner gets a factory of its own; otherwise, the whole board shares one.
    bool unique = false;

    virtual std::unique_ptr<BlockModelFactory> Create() const = 0;
    static void Describe(TypeDescription<BlockModelFactoryDefinition> type);
};

template <typename Factory>
class BlockModelFactoryDefinitionOf : public BlockModelFactoryDefinition {
public:
    typename Factory::Settings prototype;

    std::unique_ptr<BlockModelFactory> Create() const override { return std::make_unique<Factory>(prototype); }
    static void Describe(TypeDescription<BlockModelFactoryDefinitionOf> type) {
        type.template Base<BlockModelFactoryDefinition>().template Field<&BlockModelFactoryDefinitionOf::prototype>(
            "prototype");
    }
};

// Decides which block is made when a board needs a new one. Having nothing to make is no error: the result is then
// null, 0 or an empty list.
class BlockModelFactory {
public:
    virtual ~BlockModelFactory() = default;

    BoardModel &Board() const { return *board; }
    // The number of this factory among those that the board has made from the same definition.
    int32_t InstanceId() const { return instanceId; }

    // A dynamicRatio of 0 uses the authored weights, 100 the dynamic ones.
    virtual void Initialize(BoardModel &board, int32_t instanceId, int32_t dynamicRatio);
    // Initialises the factory again after its weights have changed.
    void Reinitialize(int32_t dynamicRatio = 0) { Initialize(*board, instanceId, dynamicRatio); }

    // Returns null when there is no block to make.
    virtual const BlockData *GetBlockData(RandomGenerator &random) = 0;
    // Creates a block that is not placed yet, and chooses its random colours.
    virtual BlockModel *Create(RandomGenerator &random);
    BlockModel *Create();

    // Returns a random colour, if this kind of factory has any. Colours whose share, in parts per 10000, is not above
    // the threshold are left out.
    virtual int32_t GetRandomIndex(RandomGenerator &random, int32_t ignoreWeightThreshold) { return 0; }
    virtual void GetRandomIndexList(RandomGenerator &random, std::vector<int32_t> &list, int32_t ignoreWeightThreshold,
                                    bool weighted) {
        list.clear();
    }
    // Whether a difficulty mechanic may supply the block instead.
    virtual bool AllowBlockInjection() { return true; }
    virtual bool CanSpawn() { return true; }

    // Copies the state of the source, for a clone of its board. Both are of the same class and definition.
    virtual void CopyState(const BlockModelFactory &source) { instanceId = source.instanceId; }

    // Creates the block that the data describes. Variants whose colour is "any" or "random" get one of the board's
    // colours.
    static BlockModel &CreateBlock(const BlockData &data, BoardModel &board, RandomGenerator &random);

private:
    friend class BoardModel;
    BoardModel *board = nullptr;
    int32_t instanceId = 0;
};

}
