#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct TappableBreakersSettings : MechanicSettings {
    std::vector<Ref<BlockDefinition>> blocks;
    static void Describe(TypeDescription<TappableBreakersSettings> type);
};

// In levels with the modifier of this name, these kinds of blocks also go off at a tap.
class TappableBreakers final : public MechanicOf<TappableBreakersSettings> {
public:
    using MechanicOf::MechanicOf;
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override { return false; }
};

}
