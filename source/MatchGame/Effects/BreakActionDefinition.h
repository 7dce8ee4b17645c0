#pragma once

#include "MatchGame/Board/BreakContext.h"
#include "MatchGame/Commands/Queue.h"

namespace MatchGame {

class Simulator;

// What happens to a block when it breaks. The block's definition names the usual action, which a mechanic can replace
// for a break that it causes. An action keeps no state.
class BreakActionDefinition : public NamedAsset {
public:
    virtual void Apply(Simulator &simulator, BreakContext &context, uint32_t delay, Queue &queue) const {}
    static void Describe(TypeDescription<BreakActionDefinition> type);
};

}
