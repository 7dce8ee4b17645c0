#pragma once

#include "SecondEngine/Core/Block.h"
#include "SecondEngine/Core/SlotList.h"

#include "Engine/Utilities/Randomizer.h"

#include <memory>
#include <vector>

namespace PuzzleGame {

// Draws items as often as their weights say, from the randomizer of the board. A draw takes one number, or two where
// the weights differ, however many items there are.
template <typename T>
class WeightListDeterministic {
public:
    explicit WeightListDeterministic(Norvex::Randomizer &rand) : rand(&rand) {}

    // A weight below 1 counts as 1.
    void Add(T item, int32_t weight) {
        entries.push_back({std::move(item), std::max(weight, 1)});
        isCurrent = false;
    }
    // The first one.
    bool Remove(const T &item) {
        const auto found = std::ranges::find(entries, item, &Entry::item);
        if (found == entries.end())
            return false;
        entries.erase(found);
        isCurrent = false;
        return true;
    }
    int32_t Count() const { return int32_t(entries.size()); }
    // None of an empty list.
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
    // Each entry stands for an equal part of all draws. Where its own weight doesn't fill the part, it shares it with
    // one other entry, its alias.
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
        // What is left of each weight, in parts of the total.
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
        // 0 for any number.
        int32_t maxInstances = 0;
        // Such as a colour.
        std::vector<TraitValue> traitValues;
        // Those that live.
        int32_t instances = 0;

        static void Describe(TypeDescription<Member> type);
    };

    std::vector<Member> members;

    // A load begins: none lives yet.
    void InitialSetup(Norvex::Randomizer &randomizer);
    // One by chance, or none.
    Member *Next();
    void Add(Member &member);
    void Remove(Member &member);
    // None before the first load.
    Norvex::Randomizer *Randomizer() const { return blocks ? &blocks->Randomizer() : nullptr; }
    // The first value of the trait for each member that has one.
    const std::vector<int32_t> &GetTraitValues(const Ref<Trait> &trait);
    // Counts the new block until it breaks.
    void Track(Member &member, const Block &block);

    static void Describe(TypeDescription<BlockWeightedList> type);

private:
    void OnBreak(size_t index, uint32_t load);

    std::optional<WeightListDeterministic<size_t>> blocks;
    Ref<Trait> lastTrait;
    std::vector<int32_t> traitValues;
    // Blocks of an earlier load count for nothing.
    uint32_t loads = 0;
};

// Decides how a block is made.
class BlockCreator : public DataAsset {
public:
    // None where it makes none.
    virtual Block TryCreateBlock(BlockWeightedList &weightedList, const Vector3Int &cell,
                                 const TraitSet *defaultTraits) const = 0;
    // A load begins.
    virtual void InitialSetup() {}

    static void Describe(TypeDescription<BlockCreator> type);
};

// One of the kinds, by chance.
class RandomBlockCreator : public BlockCreator {
public:
    Block TryCreateBlock(BlockWeightedList &weightedList, const Vector3Int &cell,
                         const TraitSet *defaultTraits) const override;

    static void Describe(TypeDescription<RandomBlockCreator> type);
};

// Now and then a helper: a block that can't be broken, while there are not too many of them.
class HelperCreator final : public RandomBlockCreator {
public:
    Block TryCreateBlock(BlockWeightedList &weightedList, const Vector3Int &cell,
                         const TraitSet *defaultTraits) const override;
    void InitialSetup() override;

    static void Describe(TypeDescription<HelperCreator> type);

private:
    int32_t maxHelpers = 3;
    // In percent, less one.
    int32_t probability = 50;
    Ref<Trait> helperBlockTrait, breakableTrait;

    mutable int32_t activeHelpers = 0;
    uint32_t loads = 0;
};

// The first of several that makes one.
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

    // The traits go to every block that it makes.
    void Initialize(Norvex::Randomizer &randomizer, const PuzzleGame::TraitSet &defaultTraits);
    // Or none.
    Block TryCreateBlock(const Vector3Int &cell);
    const std::vector<int32_t> &GetTraitValues(const Ref<Trait> &trait) { return weightedList.GetTraitValues(trait); }
    const PuzzleGame::TraitSet &TraitSet() const { return traitSet; }

    static void Describe(TypeDescription<BlockFactory> type);

private:
    PuzzleGame::TraitSet traitSet;
};

}
