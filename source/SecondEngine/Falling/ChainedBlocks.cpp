/*
 * Builds chains from linked blocks and takes one block off a chain for each hit. FinalSetup
 * follows the direction traits from each head and stores the members in order, with the length of
 * the chain as the hit points of each. OnBlockBreak locks the members' cells. OnBlockBroken
 * unlocks them, removes the tail from the list and passes the hit on to it through tryBreak, or
 * raises onCompleteBreak if no block remains.
 */
#include "SecondEngine/Falling/ChainedBlocks.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Core/Directions.h"
#include "SecondEngine/Events/Handlers.h"

#include <algorithm>

namespace PuzzleGame {

void ChainedBlocks::Describe(TypeDescription<ChainedBlocks> type) {
    type.Base<Mechanic>()
        .Fields<&ChainedBlocks::chainKey, &ChainedBlocks::origin, &ChainedBlocks::nextCellDir, &ChainedBlocks::hp,
                &ChainedBlocks::refresh, &ChainedBlocks::tryBreak, &ChainedBlocks::onCompleteBreak>()
        .Mark(Handlers<&ChainedBlocks::RefreshAll, &ChainedBlocks::OnBlockBreak, &ChainedBlocks::OnBlockBroken>());
}
DESCRIBED_TYPE(ChainedBlocks, "PuzzleGame.ChainedBlocks")

bool ChainedBlocks::IsChained(const Block &block) const {
    int32_t key;
    return block.TryGetNonDefaultTraitValue(chainKey, key);
}

// The result points into `chains`, so it is valid only until that list changes.
ChainedBlocks::Chain *ChainedBlocks::Find(const Block &block) {
    const auto found = std::ranges::find(chains, block.GetTraitValue(chainKey), &Chain::key);
    return IsChained(block) && found != chains.end() ? &*found : nullptr;
}

// Returns the blocks of the chain from its head on. If it has a gap or a circle, reports that, makes single blocks of
// it and returns an empty list.
std::vector<Block> ChainedBlocks::CollectFrom(const Block &head) const {
    std::vector<Block> blocks{head};
    std::string problem;
    // Each turn either adds a block that isn't in the list yet or sets `problem`, so the loop ends
    // even if the links form a circle.
    while (problem.empty() && blocks.back().GetTraitValue(nextCellDir) != 0) {
        const auto direction = Directions::Key(blocks.back().GetTraitValue(nextCellDir));
        const Vector3Int cell = blocks.back().Cell() + Directions::ToVector(direction);
        if (const Block next = Simulator().GetBlock(cell); !next)
            problem = Format("Missing block in chain at {0}", ToText(cell));
        else if (std::ranges::count(blocks, next) > 0)
            problem = Format("The chain leads back into itself at {0}", ToText(cell));
        else
            blocks.push_back(next);
    }
    if (problem.empty())
        return blocks;
    Console::Error(problem);
    // With the default key, IsChained is false for these blocks, and hits on them no longer
    // concern this mechanic.
    for (const Block &block : blocks)
        block.SetTrait(chainKey, chainKey->DefaultValue());
    return {};
}

void ChainedBlocks::FinalSetup() {
    chains.clear();
    for (const Block &block : Simulator().Blocks()) {
        if (!IsChained(block) || !block.GetTraitBool(origin))
            continue;
        // Find returns the first chain with a key, so a second chain with the same key could never
        // be reached. The first head found keeps the key.
        if (Find(block)) {
            Console::Error(Format("Two chains have the key {0}", block.GetTraitValue(chainKey)));
            continue;
        }
        const int32_t key = block.GetTraitValue(chainKey);
        const std::vector<Block> blocks = CollectFrom(block);
        // In a chain of three blocks, each member gets 3.
        for (const Block &member : blocks)
            member.SetTrait(hp, int32_t(blocks.size()));
        if (!blocks.empty())
            chains.push_back({key, blocks, {}});
    }
}

void ChainedBlocks::RefreshAll() {
    for (const Chain &chain : chains)
        RefreshChain(chain);
}

void ChainedBlocks::RefreshChain(const Chain &chain) {
    for (const Block &block : chain.blocks)
        block.RaiseParameter(refresh, BlockParameter(chain.blocks));
}

void ChainedBlocks::OnBlockBreak(const Block &block) {
    Chain *chain = block.GetTraitValue(hp) == 0 ? nullptr : Find(block);
    if (!chain)
        return;
    for (const Block &member : chain->blocks) {
        // Notes only the cells that were really locked here, so that OnBlockBroken doesn't unlock
        // a cell whose lock was refused.
        if (Simulator().TryLock(member.Cell(), this))
            chain->lockedCells.push_back(member.Cell());
        else
            Console::Error(Format("failed to lock {0}", ToText(member)));
    }
}

void ChainedBlocks::OnBlockBroken(const Block &block) {
    Chain *chain = Find(block);
    if (!chain)
        return;
    RefreshChain(*chain);
    // A removed tail keeps its key, so Find still returns its old chain. When that block breaks,
    // the chain must not lose another one.
    if (std::ranges::count(chain->blocks, block) == 0)
        return;
    // Takes the list out of the chain first, so that the next hit starts with an empty one.
    const std::vector<Vector3Int> lockedCells = std::exchange(chain->lockedCells, {});
    for (const Vector3Int &cell : lockedCells)
        Simulator().Unlock(cell, this);
    const Block tail = chain->blocks.back();
    chain->blocks.pop_back();
    if (chain->blocks.empty()) {
        // The offset of the pointer within the vector is the chain's index. `chain` must not be
        // used after the erase, while `tail` is a copy and can still be passed on.
        chains.erase(chains.begin() + (chain - chains.data()));
        onCompleteBreak.Invoke(tail);
        return;
    }
    // After a hit on a chain of three, the two remaining members have 2 and the old tail has 1.
    for (const Block &member : chain->blocks)
        member.SetTrait(hp, int32_t(chain->blocks.size()));
    tail.SetTrait(hp, 1);
    // Comes last, when the chain is already shortened: handlers may lead back to OnBlockBroken
    // with the tail, which must then be missing from the list.
    tryBreak.Invoke(tail.Cell());
}

}
