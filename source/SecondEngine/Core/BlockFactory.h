#pragma once

#include "SecondEngine/Core/Block.h"
#include "SecondEngine/Core/SlotList.h"

#include "Engine/Utilities/Randomizer.h"

#include <memory>
#include <vector>

namespace PuzzleGame {

// Draws random items by their weights, with the randomizer of the board. A draw takes one random number, or two if the
// weights differ, however many items there are.
template <typename T>
class WeightListDeterministic {
public:
    explicit WeightListDeterministic(Norvex::Randomizer &rand) : rand(&rand) {}

    // Even an item with a weight of 0 can be drawn.
    void Add(T item, int32_t weight) {
        entries.push_back({std::move(item), std::max(weight, 1)});
        isCurrent = false;
    }
    // Removes the first entry with this item.
    bool Remove(const T &item) {
        const auto found = std::ranges::find(entries, item, &Entry::item);
        if (found == entries.end())
            return false;
        entries.erase(found);
        isCurrent = false;
        return true;
    }
    int32_t Count() const { return int32_t(entries.size()); }
    // Draws an item; nullopt if the list is empty.
    std::optional<T> Next() {
        if (entries.empty())
            return std::nullopt;
        if (!isCurrent)
            Prepare();
        const size_t index = size_t(rand->CreateInt(0, Count()));
        if (isEven || rand->CreateInt(0, int32_t(total)) < entries[index].share)
            return entries[index].item;
        return entries[entries[index].alias].item;
    }
    Norvex::Randomizer &Randomizer() const { return *rand; }

private:
    // Each entry stands for an equal part of all draws. Where its own weight doesn't fill that part, the rest belongs
    // to one other entry, its alias.
    struct Entry {
        T item;
        int32_t weight;
        int64_t share = 0;
        size_t alias = 0;
    };

    void Prepare() {
        isCurrent = true;
        total = 0;
        isEven = true;
        for (const Entry &entry : entries) {
            total += entry.weight;
            isEven &= entry.weight == entries.front().weight;
        }
        // The entries that weigh less than the average, and all others.
        std::vector<size_t> &poor = places[0], &rich = places[1];
        poor.clear();
        rich.clear();
        for (size_t i = 0; i < entries.size(); ++i) {
            entries[i].share = int64_t(entries[i].weight) * Count();
            entries[i].alias = i;
            (entries[i].share < total ? poor : rich).push_back(i);
        }
        while (!poor.empty() && !rich.empty()) {
            const size_t taker = poor.back(), giver = rich.back();
            poor.pop_back();
            entries[taker].alias = giver;
            entries[giver].share -= total - entries[taker].share;
            if (entries[giver].share < total) {
                rich.pop_back();
                poor.push_back(giver);
            }
        }
    }

    Norvex::Randomizer *rand;
    std::vector<Entry> entries;
    std::vector<size_t> places[2];
    int64_t total = 0;
    bool isEven = true;
    bool isCurrent = false;
};

// The kinds of blocks that a factory makes. Each can have a limit of how many may live at a time.
class BlockWeightedList : public Target {
public:
    struct Member {
        Ref<BlockDefinition> definition;
        int32_t weight = 1;
        // How many such blocks may live at a time; 0 for any number.
        int32_t maxInstances = 0;
        // Further traits of the new blocks, such as a colour.
        std::vector<TraitValue> traitValues;
        // How many such blocks live now.
        int32_t instances = 0;

        static void Describe(TypeDescription<Member> type);
    };

    std::vector<Member> members;

    // Called when a load begins, so no block lives yet.
    void InitialSetup(Norvex::Randomizer &randomizer);
    // Draws a member by weight; null if there is none.
    Member *Next();
    void Add(Member &member);
    void Remove(Member &member);
    // Null before the first load.
    Norvex::Randomizer *Randomizer() const { return blocks ? &blocks->Randomizer() : nullptr; }
    // Returns the values that the members set for this trait, without duplicates.
    const std::vector<int32_t> &GetTraitValues(const Ref<Trait> &trait);
    // Counts the new block until it breaks.
    void Track(Member &member, const Block &block);

    static void Describe(TypeDescription<BlockWeightedList> type);

private:
    void OnBreak(size_t index, uint32_t load);

    std::optional<WeightListDeterministic<size_t>> blocks;
    Ref<Trait> lastTrait;
    std::vector<int32_t> traitValues;
    // How often the board has been loaded. Blocks from earlier loads no longer change `instances`.
    uint32_t loads = 0;
};

// Base class for ways to create the blocks of a spawner.
class BlockCreator : public DataAsset {
public:
    // Returns `Block()` if no block is to be created.
    virtual Block TryCreateBlock(BlockWeightedList &weightedList, const Vector3Int &cell,
                                 const TraitSet *defaultTraits) const = 0;
    // Called when the loading of a board begins.
    virtual void InitialSetup() {}

    static void Describe(TypeDescription<BlockCreator> type);
};

// Makes a block of a kind that is drawn from the weighted list.
class RandomBlockCreator : public BlockCreator {
public:
    Block TryCreateBlock(BlockWeightedList &weightedList, const Vector3Int &cell,
                         const TraitSet *defaultTraits) const override;

    static void Describe(TypeDescription<RandomBlockCreator> type);
};

// Sometimes makes a helper, a block that can't be broken, unless there are too many of them.
class HelperCreator final : public RandomBlockCreator {
public:
    Block TryCreateBlock(BlockWeightedList &weightedList, const Vector3Int &cell,
                         const TraitSet *defaultTraits) const override;
    void InitialSetup() override;

    static void Describe(TypeDescription<HelperCreator> type);

private:
    int32_t maxHelpers = 3;
    // In percent. The real chance is one percent less.
    int32_t probability = 50;
    Ref<Trait> helperBlockTrait, breakableTrait;

    mutable int32_t activeHelpers = 0;
    uint32_t loads = 0;
};

// Asks several creators in turn, until one makes a block.
class BlockCreatorSet final : public BlockCreator {
public:
    void Add(BlockCreator &creator) { creators.push_back(&creator); }
    Block TryCreateBlock(BlockWeightedList &weightedList, const Vector3Int &cell,
                         const TraitSet *defaultTraits) const override;
    void InitialSetup() override;

    static void Describe(TypeDescription<BlockCreatorSet> type);

private:
    std::vector<Ref<BlockCreator>> creators;
};

// Makes the blocks of a spawner. Several spawners may share one.
class BlockFactory {
public:
    Ref<BlockCreator> blockCreator;
    BlockWeightedList weightedList;

    // Every block that the factory makes gets defaultTraits.
    void Initialize(Norvex::Randomizer &randomizer, const PuzzleGame::TraitSet &defaultTraits);
    Block TryCreateBlock(const Vector3Int &cell);
    const std::vector<int32_t> &GetTraitValues(const Ref<Trait> &trait) { return weightedList.GetTraitValues(trait); }
    const PuzzleGame::TraitSet &TraitSet() const { return traitSet; }

    static void Describe(TypeDescription<BlockFactory> type);

private:
    PuzzleGame::TraitSet traitSet;
};

}
