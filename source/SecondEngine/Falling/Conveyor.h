#pragma once

#include "SecondEngine/Core/Mechanic.h"

#include <vector>

namespace PuzzleGame {

// Keeps the settings of conveyors. They don't move anything yet.
class Conveyor final : public Mechanic {
public:
    struct ConveyorDirection {
        Vector3Int direction;

        static void Describe(TypeDescription<ConveyorDirection> type);
    };

    static void Describe(TypeDescription<Conveyor> type);

private:
    Ref<BlockDefinition> conveyorDef;
    Ref<Trait> depth;
    std::vector<ConveyorDirection> conveyorDirections;
};

}
