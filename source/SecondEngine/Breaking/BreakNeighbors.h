#pragma once

#include "SecondEngine/Breaking/BreakerPattern.h"
#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

class PassThroughMechanic;

// When a block breaks, also hits those of its neighbours that can be broken by a neighbour.
class BreakNeighbors final : public Mechanic, public IInitialSetup {
public:
    void InitialSetup() override;
    void TryBreakNeighbors(const Block &block);
    void TryBreakNeighbors(const Vector3Int &cell);
    void TryBreakCell(const Vector3Int &cell);

    static void Describe(TypeDescription<BreakNeighbors> type);

private:
    Ref<ShapeDefinition> neighbors;
    Ref<PassThroughMechanic> passThroughMechanic;
    Ref<Trait> breaksNeighborsTrait, breakableByNeighborTrait;
    // Asks for a hit on the neighbour's cell.
    ActiveEvent<Vector3Int> onBreak;
};

}
