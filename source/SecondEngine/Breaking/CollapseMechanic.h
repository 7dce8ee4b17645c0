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
    // Smaller groups stay.
    int32_t minimumMembers = 2;
    Ref<BreakMechanic> breakMechanic;
    PuzzleGame::MatchMaker matchMaker;
    // The numbers of their cells.
    SlotList members;
};

// For floors that crumble: where a block has gone, its cell goes too. Where blocks fall, they need some time to break,
// since that keeps others out of the cell.
class DestroyCellMechanic final : public Mechanic {
public:
    // For a block whose hit is over.
    void OnBlockBroken(const Block &block);

    static void Describe(TypeDescription<DestroyCellMechanic> type);
};

}
