#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct TappableBreakersSettings : MechanicSettings {
    std::vector<Ref<BlockDefinition>> blocks;
    static void Describe(TypeDescription<TappableBreakersSettings> type);
};

// In levels with the gameplay modifier of the same name, a tap also sets off the kinds of blocks that the settings
// list.
class TappableBreakers final : public MechanicOf<TappableBreakersSettings> {
public:
    using MechanicOf::MechanicOf;
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override { return false; }
};

}
