/*
 * Holds two rules around breaking. CollapseAt collects the group connected to the tapped block
 * and, if it is large enough, hands each of its cells to BreakMechanic. DestroyCellMechanic acts
 * at the other end, removing a cell once the hit on its block is over.
 */
#include "SecondEngine/Breaking/CollapseMechanic.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Breaking/BreakMechanic.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Matching/MatchMechanic.h"

namespace PuzzleGame {

void CollapseMechanic::Describe(TypeDescription<CollapseMechanic> type) {
    type.Base<Mechanic>()
        .Fields<&CollapseMechanic::minimumMembers, &CollapseMechanic::breakMechanic, &CollapseMechanic::matchMaker>()
        .Mark(Handlers<&CollapseMechanic::CollapseAt>());
}
DESCRIBED_TYPE(CollapseMechanic, "PuzzleGame.CollapseMechanic")

void CollapseMechanic::InitialSetup() {
    FindRule(breakMechanic);
    FindRule(matchMaker.matchMechanic);
}

void CollapseMechanic::CollapseAt(const Vector3Int &origin) {
    // A tap outside the existing tiles is treated like one on an empty cell.
    const Block block = Simulator().TileExists(origin) ? Simulator().GetBlock(origin) : Block();
    if (!block)
        return;
    members.Clear();
    matchMaker.GetConnectedObjects(block, origin, members);
    if (members.Count() < minimumMembers)
        return;
    // The group is complete before the first hit, because a hit can take its block off the board
    // at once and so cut the connection to the rest.
    for (const int32_t number : members)
        breakMechanic->TryBreakAt(Vector3Int(Simulator().BoardSpace().CellAt(number)));
}

void DestroyCellMechanic::Describe(TypeDescription<DestroyCellMechanic> type) {
    type.Base<Mechanic>().Mark(Handlers<&DestroyCellMechanic::OnBlockBroken>());
}
DESCRIBED_TYPE(DestroyCellMechanic, "PuzzleGame.DestroyCellMechanic")

void DestroyCellMechanic::OnBlockBroken(const Block &block) {
    // The cell stays if the block has survived the hit, or if another block has fallen in.
    if (!Simulator().Contains(block) && !Simulator().BoardSpace().IsReserved(block.Cell()))
        Simulator().RemoveCell(block.Cell());
}

}
