#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct FinalizeTilesSettings : MechanicSettings {
    struct BlockByDirection {
        Ref<BlockDefinition> block;
        Directions::Key direction = Directions::Key::None;
        static void Describe(TypeDescription<BlockByDirection> type);
    };

    // Blocks that can close several sides of their tile. Each displayed entry of the variant's data closes one side:
    // entry 0 the north, 1 the south, 2 the east and 3 the west.
    std::vector<Ref<BlockDefinition>> directionalBlockers;
    // Blocks that close one side each.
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
