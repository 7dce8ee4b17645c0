/*
 * Gathers blocks into sets keyed by the value of keyedTrait. Ingest adds a block once to its set,
 * and Tick later turns each set that is large enough and free of locked blocks into tryBreak
 * events.
 */
#include "SecondEngine/Breaking/BreakSet.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"

#include <algorithm>

namespace PuzzleGame {

void BreakSet::Describe(TypeDescription<BreakSet> type) {
    type.Base<Mechanic>().Fields<&BreakSet::minCount, &BreakSet::keyedTrait, &BreakSet::tryBreak>().Mark(
        Handlers<&BreakSet::Ingest>());
}
DESCRIBED_TYPE(BreakSet, "PuzzleGame.BreakSet")

std::vector<Block> &BreakSet::GetSet(const Block &block) {
    const int32_t value = block.GetTraitValue(keyedTrait);
    const auto known = std::ranges::find(setMap, value, &Set::value);
    // An unknown value gets a new, empty set. Adding it may move the others, so a returned
    // reference holds only until the next new value.
    return known != setMap.end() ? known->blocks : setMap.emplace_back(Set{value, {}}).blocks;
}

void BreakSet::Ingest(const Block &block) {
    std::vector<Block> &blocks = GetSet(block);
    if (std::ranges::count(blocks, block) == 0)
        blocks.push_back(block);
}

void BreakSet::Tick(const PuzzleGame::Tick &) {
    if (Simulator().IsBusy())
        return;
    // Loops by index, since blocks that break may add further sets.
    for (size_t i = 0; i < setMap.size(); ++i) {
        std::vector<Block> &blocks = setMap[i].blocks;
        if (int32_t(blocks.size()) < minCount ||
            std::ranges::any_of(blocks, [this](const Block &block) { return Simulator().IsLocked(block); }))
            continue;
        cells.clear();
        for (const Block &block : blocks)
            cells.push_back(block.Cell());
        // Cleared before the events, so that blocks ingested by handlers are kept for a later
        // pass.
        blocks.clear();
        for (const Vector3Int &cell : cells)
            tryBreak.Invoke(cell);
    }
}

}
