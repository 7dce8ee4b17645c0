#pragma once

#include "SecondEngine/Breaking/BreakerPattern.h"
#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

// A booster that the player aims at a cell.
class BoosterMechanic : public Mechanic {
public:
    // Raised when the booster is used, with the cells on which it acts.
    OrderedEvent<std::vector<Vector3Int>, Ref<BreakerPattern>> onApply;

    virtual void Apply(const Vector3Int &inputCell, const Ref<BreakerPattern> &pattern) = 0;

    static void Describe(TypeDescription<BoosterMechanic> type);
};

}
