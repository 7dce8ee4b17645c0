/*
 * Moves a block that the player drags to another cell. OnDrag remembers the block, and OnValidDrop
 * or OnInvalidDrop ends the drag by forgetting it. IsValidDrag is a separate query that OnDrag
 * doesn't call, so a caller has to ask it first.
 */
#include "SecondEngine/Breaking/DragDropMechanic.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"

#include <algorithm>

namespace PuzzleGame {

void DragDropMechanic::Describe(TypeDescription<DragDropMechanic> type) {
    type.Base<Mechanic>()
        .Fields<&DragDropMechanic::traits, &DragDropMechanic::depth, &DragDropMechanic::onBeforeValidDrop,
                &DragDropMechanic::onValidDrop>()
        .Mark(Handlers<&DragDropMechanic::OnDrag, &DragDropMechanic::OnValidDrop, &DragDropMechanic::OnInvalidDrop>());
}
DESCRIBED_TYPE(DragDropMechanic, "PuzzleGame.DragDropMechanic")

bool DragDropMechanic::IsValidDrag(const Vector3Int &dragCell) const {
    const Block block = Simulator().GetBlock(dragCell);
    // An empty cell can't be dragged from. If no traits are set, every block passes.
    return block && std::ranges::all_of(traits, [&](const Ref<Trait> &trait) { return block.GetTraitBool(trait); });
}

void DragDropMechanic::OnDrag(const Vector3Int &dragCell) { draggedBlock = Simulator().GetBlock(dragCell); }

void DragDropMechanic::OnValidDrop(const Vector2Int &dropCell) {
    BoardSimulator &simulator = Simulator();
    // The drag is over whatever happens next, so the block is forgotten before the checks that may
    // return early.
    const Block block = std::exchange(draggedBlock, nullptr);
    // With a default depth of 1, a drop on (3, 5) goes to (3, 5, 1).
    const Vector3Int target{dropCell.x, dropCell.y, depth ? depth->DefaultValue() : 0};
    // The board plays on during a drag. If the block or the target has been taken or locked, the block stays where it
    // was.
    if (!block || !simulator.Contains(block) || simulator.IsLocked(block) || simulator.IsLocked(block.Cell()) ||
        !simulator.BoardSpace().IsFree(target) || simulator.GetBlock(target))
        return;
    // Raised before the position changes, so handlers still see the block at its old place.
    onBeforeValidDrop.Invoke(block);
    block.SetPosition(BoardSimulator::GetCellCenter(target));
    onValidDrop.Invoke(simulator.GetBlock(target));
}

}
