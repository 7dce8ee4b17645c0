/*
 * Passes a break on to the surrounding cells. Given a breaking block, or the cell where it stands,
 * it walks the neighbour shape around it and offers each cell to TryBreakCell. That method raises
 * onBreak for blocks that accept such hits, and removes nothing itself.
 */
#include "SecondEngine/Breaking/BreakNeighbors.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Falling/PassThroughMechanic.h"

namespace PuzzleGame {

template <typename Parameter>
using NeighborHandler = void (BreakNeighbors::*)(const Parameter &);

void BreakNeighbors::Describe(TypeDescription<BreakNeighbors> type) {
    type.Base<Mechanic>()
        .Fields<&BreakNeighbors::neighbors, &BreakNeighbors::passThroughMechanic, &BreakNeighbors::breaksNeighborsTrait,
                &BreakNeighbors::breakableByNeighborTrait, &BreakNeighbors::onBreak>()
        .Mark(
            Handlers<NeighborHandler<Block>(&BreakNeighbors::TryBreakNeighbors),
                     NeighborHandler<Vector3Int>(&BreakNeighbors::TryBreakNeighbors), &BreakNeighbors::TryBreakCell>());
}
DESCRIBED_TYPE(BreakNeighbors, "PuzzleGame.BreakNeighbors")

void BreakNeighbors::InitialSetup() { FindRule(passThroughMechanic); }

void BreakNeighbors::TryBreakNeighbors(const Vector3Int &cell) {
    // An empty cell has no block whose traits could allow the spread, so nothing happens.
    if (const Block block = Simulator().GetBlock(cell))
        TryBreakNeighbors(block);
}

void BreakNeighbors::TryBreakNeighbors(const Block &block) {
    if (!neighbors || !block.GetTraitBool(breaksNeighborsTrait))
        return;
    // Each call has an enumerator of its own, since a neighbour may break its own neighbours before this call returns.
    Shape::DepthFirstEnumerator walk;
    walk.Reset(block.Cell(), neighbors->shape, Simulator().BoardSpace());
    while (walk.MoveNext()) {
        Vector3Int above;
        // If passThroughMechanic intercepts the cell, `above` is tried in its place, matching the
        // redirection in BreakMechanic::FindTarget.
        const bool isCovered = passThroughMechanic && passThroughMechanic->InterceptDefault(walk.Current(), above);
        TryBreakCell(isCovered ? above : walk.Current());
    }
}

void BreakNeighbors::TryBreakCell(const Vector3Int &cell) {
    const Block block = Simulator().GetBlock(cell);
    // The event carries the cell that the block itself reports, not the argument.
    if (block && block.GetTraitBool(breakableByNeighborTrait))
        onBreak.Invoke(block.Cell());
}

}
