/*
 * Creates the blocks of a spawner and limits how many of some kinds live at a time.
 * BlockFactory::Initialize() must come first in each load, since it fills the weighted list and
 * resets the creators. TryCreateBlock() then asks the creator, which draws a member from the list,
 * makes its block and sets the traits. Limits are kept by listeners to the block's break, which
 * carry the number of their load, so that a block from an earlier load can't change the new
 * counts.
 */
#include "SecondEngine/Core/BlockFactory.h"

#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"

#include <algorithm>

namespace PuzzleGame {

// --- Weighted block list ---

void BlockWeightedList::Member::Describe(TypeDescription<Member> type) {
    type.Fields<&Member::definition, &Member::weight, &Member::maxInstances, &Member::traitValues>()
        .State<&Member::instances>("instances");
}

void BlockWeightedList::Describe(TypeDescription<BlockWeightedList> type) {
    type.Fields<&BlockWeightedList::members>();
}

void BlockWeightedList::InitialSetup(Norvex::Randomizer &randomizer) {
    ++loads;
    // Forgets the cached trait values, since the members may have changed since the last load.
    lastTrait = nullptr;
    blocks.emplace(randomizer);
    for (Member &member : members) {
        member.instances = 0;
        Add(member);
    }
}

BlockWeightedList::Member *BlockWeightedList::Next() {
    const std::optional<size_t> index = blocks ? blocks->Next() : std::nullopt;
    return index ? &members[*index] : nullptr;
}

// The list stores indices into `members`, so the member must be an element of that vector, and the
// vector must keep its order during a load.
void BlockWeightedList::Add(Member &member) { blocks->Add(size_t(&member - members.data()), member.weight); }

void BlockWeightedList::Remove(Member &member) { blocks->Remove(size_t(&member - members.data())); }

void BlockWeightedList::Track(Member &member, const Block &block) {
    if (member.maxInstances <= 0)
        return;
    // A member at its limit leaves the draw. With maxInstances 2, the second block removes it, and
    // the next break brings it back.
    if (++member.instances == member.maxInstances)
        Remove(member);
    struct Counted {
        BlockWeightedList *list;
        uint32_t index, load;
        void operator()(const Block &, Fix64) const { list->OnBreak(index, load); }
    };
    block.OnBreak().AddOnce({this, Counted{this, uint32_t(&member - members.data()), loads}});
}

void BlockWeightedList::OnBreak(size_t index, uint32_t load) {
    if (load != loads)
        return;
    Member &member = members[index];
    // Compares the count from before the decrement, so the member is added again only when it
    // leaves its limit, not at each break. Otherwise it would be in the list twice and be drawn
    // too often.
    if (member.instances-- == member.maxInstances)
        Add(member);
}

const std::vector<int32_t> &BlockWeightedList::GetTraitValues(const Ref<Trait> &trait) {
    // The last answer is kept for repeated calls with the same trait. A call with another trait
    // overwrites the vector that was returned before.
    if (trait == lastTrait && trait)
        return traitValues;
    lastTrait = trait;
    traitValues.clear();
    for (const Member &member : members) {
        const auto value = std::ranges::find(member.traitValues, trait, &TraitValue::trait);
        // Members that set 3, 5 and 3 give 3 and 5, in the order of the members.
        if (value != member.traitValues.end() && std::ranges::count(traitValues, value->value) == 0)
            traitValues.push_back(value->value);
    }
    return traitValues;
}

// --- How a block is made ---

void BlockCreator::Describe(TypeDescription<BlockCreator> type) { type.Base<DataAsset>().Abstract(); }
DESCRIBED_TYPE(BlockCreator, "PuzzleGame.BlockCreator")

void RandomBlockCreator::Describe(TypeDescription<RandomBlockCreator> type) { type.Base<BlockCreator>(); }
DESCRIBED_TYPE(RandomBlockCreator, "PuzzleGame.RandomBlockCreator")

Block RandomBlockCreator::TryCreateBlock(BlockWeightedList &weightedList, const Vector3Int &cell,
                                         const TraitSet *defaultTraits) const {
    BlockWeightedList::Member *member = weightedList.Next();
    if (!member || !member->definition)
        return {};
    const Block block = member->definition->CreateBlock(cell);
    // Goes from general to specific: the factory's traits, then those of the kind, then those of
    // the member, whose values are set last.
    if (defaultTraits)
        block.SetTraits(*defaultTraits);
    block.SetTraits(member->definition->traits);
    block.SetTraits(member->traitValues);
    weightedList.Track(*member, block);
    return block;
}

void HelperCreator::Describe(TypeDescription<HelperCreator> type) {
    type.Base<RandomBlockCreator>()
        .Fields<&HelperCreator::maxHelpers, &HelperCreator::probability, &HelperCreator::helperBlockTrait,
                &HelperCreator::breakableTrait>()
        .State<&HelperCreator::activeHelpers>("activeHelpers");
}
DESCRIBED_TYPE(HelperCreator, "PuzzleGame.HelperCreator")

void HelperCreator::InitialSetup() {
    activeHelpers = 0;
    ++loads;
}

Block HelperCreator::TryCreateBlock(BlockWeightedList &weightedList, const Vector3Int &cell,
                                    const TraitSet *defaultTraits) const {
    Norvex::Randomizer *randomizer = weightedList.Randomizer();
    // Draws a number even if no helper can be made, so that later random numbers are the same in both cases.
    const int32_t chance = randomizer ? randomizer->CreateInt(0, 100) : 0;
    // With a probability of 50, the numbers 51 to 99 pass, which is 49 of 100. Before the first
    // load there is no randomizer, and the chance of 0 gives no helper for probabilities up to
    // 100.
    if (chance <= 100 - probability || activeHelpers >= maxHelpers)
        return {};
    // The helper also counts towards the limit of its member in the weighted list.
    const Block block = RandomBlockCreator::TryCreateBlock(weightedList, cell, defaultTraits);
    if (!block)
        return {};
    ++activeHelpers;
    // Subtracts 1 if the block is from the current load, otherwise 0. `loads` is read when the
    // block breaks, while `load` keeps the value from its creation.
    const auto onBreak = [this, load = loads](const Block &, Fix64) { activeHelpers -= load == loads; };
    block.OnBreak().AddOnce({this, onBreak});
    // These come after the traits of the kind and the member, so that neither can make a helper
    // breakable.
    block.SetTrait(helperBlockTrait, 1);
    block.SetTrait(breakableTrait, 0);
    return block;
}

void BlockCreatorSet::Describe(TypeDescription<BlockCreatorSet> type) {
    type.Base<BlockCreator>().Fields<&BlockCreatorSet::creators>();
}
DESCRIBED_TYPE(BlockCreatorSet, "PuzzleGame.BlockCreatorSet")

void BlockCreatorSet::InitialSetup() {
    for (const Ref<BlockCreator> &creator : creators)
        creator->InitialSetup();
}

Block BlockCreatorSet::TryCreateBlock(BlockWeightedList &weightedList, const Vector3Int &cell,
                                      const TraitSet *defaultTraits) const {
    // The order matters: a creator that always makes a block hides those after it. One that makes
    // none may still have drawn random numbers, as HelperCreator does.
    for (const Ref<BlockCreator> &creator : creators) {
        if (Block block = creator->TryCreateBlock(weightedList, cell, defaultTraits))
            return block;
    }
    return {};
}

// --- Factories ---

void BlockFactory::Describe(TypeDescription<BlockFactory> type) {
    type.Fields<&BlockFactory::blockCreator, &BlockFactory::weightedList>();
}

void BlockFactory::Initialize(Norvex::Randomizer &randomizer, const PuzzleGame::TraitSet &defaultTraits) {
    weightedList.InitialSetup(randomizer);
    if (blockCreator)
        blockCreator->InitialSetup();
    traitSet = defaultTraits;
}

Block BlockFactory::TryCreateBlock(const Vector3Int &cell) {
    // Without a creator, no block is made and no random number is drawn.
    return blockCreator ? blockCreator->TryCreateBlock(weightedList, cell, &traitSet) : Block();
}

}
