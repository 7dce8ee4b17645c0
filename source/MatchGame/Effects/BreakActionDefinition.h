#pragma once

#include "MatchGame/Board/BreakContext.h"
#include "MatchGame/Commands/Queue.h"

namespace MatchGame {

class Simulator;

// What happens to a block when it breaks. Each kind of block has a break action, and a mechanic can give a block
// another one for the break that it is about to cause. An action keeps no state.
class BreakActionDefinition : public NamedAsset {
public:
    virtual void Apply(Simulator &simulator, BreakContext &context, uint32_t delay, Queue &queue) const {}
    static void Describe(TypeDescription<BreakActionDefinition> type);
};

}
