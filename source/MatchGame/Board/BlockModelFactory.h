#pragma once

#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Board/BlockModel.h"

#include "Foundation/Random.h"

namespace MatchGame {

class BlockModelFactory;

// Whose factory it is, for definitions of which each spawner has one of its own.
struct FactoryOwner {
    enum class Kind : int32_t { None, Tile, Cell, Block, Factory };
    Kind kind = Kind::None;
    // A tile's or cell's hash key, a block's key, or a factory's number.
    int32_t number = 0;
    bool operator==(const FactoryOwner &) const = default;
};

// Authors a factory. Each board keeps one live factory for it, or one for each owner (see
// BoardModel::GetBlockModelFactory).
//
// A kind of factory is a class derived from BlockModelFactory, built like a mechanic: what designers set is a record
// `Settings`, and BlockModelFactoryDefinitionOf<Kind> is its asset.
class BlockModelFactoryDefinition : public NamedAsset {
public:
    // One live factory for each owner, not one for the board.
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

// Decides which block is made when a board needs a new one. What can't be produced is none, 0 or an empty list, and no
// error.
class BlockModelFactory {
public:
    virtual ~BlockModelFactory() = default;

    BoardModel &Board() const { return *board; }
    // Counts the factories that a board has made from one definition.
    int32_t InstanceId() const { return instanceId; }

    // A dynamic ratio of 0 keeps the authored weights, 100 gives the dynamic ones.
    virtual void Initialize(BoardModel &board, int32_t instanceId, int32_t dynamicRatio);
    // Again for the same board, after its weights have changed.
    void Reinitialize(int32_t dynamicRatio = 0) { Initialize(*board, instanceId, dynamicRatio); }

    // None when it has nothing to give.
    virtual const BlockData *GetBlockData(RandomGenerator &random) = 0;
    // A block that is not placed yet, with its random colours settled.
    virtual BlockModel *Create(RandomGenerator &random);
    BlockModel *Create();

    // Colours, for factories that have some. Those whose share, in parts per 10000, is not above the threshold are
    // passed over.
    virtual int32_t GetRandomIndex(RandomGenerator &random, int32_t ignoreWeightThreshold) { return 0; }
    virtual void GetRandomIndexList(RandomGenerator &random, std::vector<int32_t> &list, int32_t ignoreWeightThreshold,
                                    bool weighted) {
        list.clear();
    }
    // Whether a difficulty mechanic may supply the block instead.
    virtual bool AllowBlockInjection() { return true; }
    virtual bool CanSpawn() { return true; }

    // Becomes what the source is, for a clone of its board. Both are of one class and definition.
    virtual void CopyState(const BlockModelFactory &source) { instanceId = source.instanceId; }

    // The block that the data asks for. Variants that take any or a random colour get one of the board's.
    static BlockModel &CreateBlock(const BlockData &data, BoardModel &board, RandomGenerator &random);

private:
    friend class BoardModel;
    BoardModel *board = nullptr;
    int32_t instanceId = 0;
};

}
