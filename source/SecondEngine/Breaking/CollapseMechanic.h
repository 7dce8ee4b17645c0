#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Matching/MatchMaker.h"

namespace PuzzleGame {

class BreakMechanic;

// Tap to collapse: a tap breaks the whole group of connected blocks of one colour.
class CollapseMechanic final : public Mechanic, public IInitialSetup {
public:
    void InitialSetup() override;
    void CollapseAt(const Vector3Int &origin);

    static void Describe(TypeDescription<CollapseMechanic> type);

private:
    // The size of the smallest group that a tap breaks.
    int32_t minimumMembers = 2;
    Ref<BreakMechanic> breakMechanic;
    PuzzleGame::MatchMaker matchMaker;
    // The numbers of the tapped group's cells.
    SlotList members;
};

// Makes floors crumble: when a block has broken, its cell is removed, too. On boards with falling blocks, breaking has
// to take some time, since that keeps other blocks out of the cell.
class DestroyCellMechanic final : public Mechanic {
public:
    // Removes the block's cell if the block has gone. Called when the hit on the block is over.
    void OnBlockBroken(const Block &block);

    static void Describe(TypeDescription<DestroyCellMechanic> type);
};

}
