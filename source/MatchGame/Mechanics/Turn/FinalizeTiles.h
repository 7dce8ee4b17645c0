#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct FinalizeTilesSettings : MechanicSettings {
    struct BlockByDirection {
        Ref<BlockDefinition> block;
        Directions::Key direction = Directions::Key::None;
        static void Describe(TypeDescription<BlockByDirection> type);
    };

    // Blocks that can close several sides of their tile. ShouldDisplay of a block's variant says which: index 0 is the
    // north side, 1 the south, 2 the east and 3 the west.
    std::vector<Ref<BlockDefinition>> directionalBlockers;
    // Blocks that each close one side of their tile.
    std::vector<BlockByDirection> blockers;
    static void Describe(TypeDescription<FinalizeTilesSettings> type);
};

// Gives the tiles their gravity at the start of a level, and the walls that blocks make. Without it nothing falls.
class FinalizeTiles final : public MechanicOf<FinalizeTilesSettings> {
public:
    using MechanicOf::MechanicOf;
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override { return false; }
};

}
