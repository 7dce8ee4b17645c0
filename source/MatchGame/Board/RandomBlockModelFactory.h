#pragma once

#include "MatchGame/Board/BlockModelFactory.h"

#include <optional>

namespace MatchGame {

// Chooses blocks at random, by weight. The board's colour factory is of this class.
class RandomBlockModelFactory : public BlockModelFactory {
public:
    struct BlockWeight {
        static constexpr int32_t DEFAULT_WEIGHT = 10000;

        BlockData block;
        int32_t weight = DEFAULT_WEIGHT;
        // The weight at a dynamicRatio of 100. Lower ratios give a weight between `weight` and this one. Negative if
        // the weight always stays the same.
        int32_t dynamicWeight = -1;
        static void Describe(TypeDescription<BlockWeight> type);
    };
    struct Settings {
        std::vector<BlockWeight> blocks;
        static void Describe(TypeDescription<Settings> type);
    };

    // A block with its weight on this board, at first as in the settings. After changing an entry, call Reinitialize.
    struct Entry {
        const BlockData *block;
        int32_t weight;
        int32_t dynamicWeight;
        bool enabled;
    };

    explicit RandomBlockModelFactory(const Settings &settings)
        : RandomBlockModelFactory(std::make_shared<const Settings>(settings)) {}

    std::vector<Entry> &Entries() { return entries; }
    // Makes all enabled colours equally likely.
    void ResetWeights();

    void Initialize(BoardModel &board, int32_t instanceId, int32_t dynamicRatio) override;
    const BlockData *GetBlockData(RandomGenerator &random) override { return Draw(random, 0, 0); }
    int32_t GetRandomIndex(RandomGenerator &random, int32_t ignoreWeightThreshold) override;
    void GetRandomIndexList(RandomGenerator &random, std::vector<int32_t> &list, int32_t ignoreWeightThreshold,
                            bool weighted) override;
    void CopyState(const BlockModelFactory &source) override;
    // Returns a text such as "RED: 33.34% BLU: 66.66%".
    std::string ToString() const;

    // An enabled entry with a weight. normalizedWeight is its share of all weights, in parts per 10000. These shares
    // always add up to 10000.
    struct Range {
        const BlockData *block;
        int32_t weight;
        int32_t normalizedWeight;
        bool enabled;
    };
    const std::vector<Range> &Ranges() const { return ranges; }

protected:
    explicit RandomBlockModelFactory(std::shared_ptr<const Settings> settings);

    // Draws a block by weight. If all weights add up to less than maxWeight, some draws return null: with 60 of 100,
    // four in ten.
    const BlockData *Draw(RandomGenerator &random, int32_t ignoreWeightThreshold, int32_t maxWeight,
                          bool disableRange = false);

private:
    bool IsEligible(const Range &range, int32_t ignoreWeightThreshold) const;
    void NormalizeWeights();

protected:
    // The settings with which this was made. They are kept because designers may change the definition while a board is
    // being played.
    std::shared_ptr<const Settings> settings;

private:
    std::vector<Entry> entries;
    std::vector<Range> ranges;
};

// Changes the weights of the board's colours. The lists are by colour; a missing or negative weight keeps the old one.
void SetColorWeights(BoardModel &board, const std::optional<std::vector<int32_t>> &weights,
                     const std::optional<std::vector<int32_t>> &dynamicWeights);

// Draws blocks by weight. When a draw gives none, a fallback factory chooses the block.
class SpawnerBlockModelFactory : public RandomBlockModelFactory {
public:
    struct Settings : RandomBlockModelFactory::Settings {
        Ref<BlockModelFactoryDefinition> fallbackFactoryDefinition;
        int32_t maxWeight = 10000;
        static void Describe(TypeDescription<Settings> type);
    };

    explicit SpawnerBlockModelFactory(const Settings &settings)
        : RandomBlockModelFactory(std::make_shared<const Settings>(settings)) {}
    const BlockData *GetBlockData(RandomGenerator &random) override;
};

}
