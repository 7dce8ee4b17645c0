#pragma once

#include "MatchGame/Board/BlockModelFactory.h"

// Each factory keeps a copy of its settings, as designers may change them while a board is being played.
namespace MatchGame {

// Always makes the same kind of block.
class SimpleBlockModelFactory : public BlockModelFactory {
public:
    struct Settings {
        BlockData block;
        static void Describe(TypeDescription<Settings> type);
    };

    explicit SimpleBlockModelFactory(const Settings &settings) : settings(std::make_shared<Settings>(settings)) {}
    const BlockData *GetBlockData(RandomGenerator &random) override;
    int32_t GetRandomIndex(RandomGenerator &random, int32_t ignoreWeightThreshold) override;
    void GetRandomIndexList(RandomGenerator &random, std::vector<int32_t> &list, int32_t ignoreWeightThreshold,
                            bool weighted) override;

private:
    std::shared_ptr<const Settings> settings;
};

// Makes blocks in a given order, once or repeatedly.
class SequenceBlockModelFactory : public BlockModelFactory {
public:
    struct Settings {
        bool randomize = false;
        bool repeat = false;
        std::vector<BlockData> blocks;
        static void Describe(TypeDescription<Settings> type);
    };

    explicit SequenceBlockModelFactory(const Settings &settings) : settings(std::make_shared<Settings>(settings)) {}
    void Initialize(BoardModel &board, int32_t instanceId, int32_t dynamicRatio) override;
    const BlockData *GetBlockData(RandomGenerator &random) override;
    bool AllowBlockInjection() override { return settings->repeat || !CanSpawn(); }
    bool CanSpawn() override { return next < queue.size(); }
    void CopyState(const BlockModelFactory &source) override;

private:
    void GenerateQueue();

    std::shared_ptr<const Settings> settings;
    std::vector<const BlockData *> queue;
    size_t next = 0;
};

// Makes each of its blocks again and again, at random intervals.
class IntervalBlockModelFactory : public BlockModelFactory {
public:
    struct BlockInterval {
        BlockData block;
        int32_t intervalMin = 0;
        int32_t intervalMax = 0;
        static void Describe(TypeDescription<BlockInterval> type);
    };
    struct Settings {
        std::vector<BlockInterval> blocks;
        static void Describe(TypeDescription<Settings> type);
    };

    explicit IntervalBlockModelFactory(const Settings &settings) : settings(std::make_shared<Settings>(settings)) {}
    const BlockData *GetBlockData(RandomGenerator &random) override;
    void CopyState(const BlockModelFactory &source) override;

private:
    struct Interval {
        const BlockInterval *block;
        int32_t interval;
        int32_t lastSpawned;
    };

    std::shared_ptr<const Settings> settings;
    std::vector<Interval> intervals;
};

// Makes a block as long as the goals need more of it than the board holds.
class ObjectiveBlockModelFactory : public BlockModelFactory {
public:
    struct Settings {
        int32_t spawnRatePercent = 0;
        // With fewer moves left than this, the block is always spawned.
        int32_t forceSpawnRemainingMove = 0;
        BlockData objectiveBlock;
        static void Describe(TypeDescription<Settings> type);
    };

    explicit ObjectiveBlockModelFactory(const Settings &settings) : settings(std::make_shared<Settings>(settings)) {}
    const BlockData *GetBlockData(RandomGenerator &random) override;
    bool AllowBlockInjection() override { return !CanSpawn(); }
    bool CanSpawn() override;

private:
    std::shared_ptr<const Settings> settings;
    std::vector<BlockModel *> onBoard;
};

// Takes each block from the first of several factories that has one.
class BlockModelFactoryList : public BlockModelFactory {
public:
    struct Settings {
        std::vector<Ref<BlockModelFactoryDefinition>> factories;
        static void Describe(TypeDescription<Settings> type);
    };

    explicit BlockModelFactoryList(const Settings &settings) : settings(std::make_shared<Settings>(settings)) {}
    const BlockData *GetBlockData(RandomGenerator &random) override;
    bool AllowBlockInjection() override;
    bool CanSpawn() override;

private:
    template <typename Visitor>
    bool AnyFactory(Visitor visit);

    std::shared_ptr<const Settings> settings;
};

}
