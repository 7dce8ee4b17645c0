#include "GameServices/state/StateMerger.h"

#include "Foundation/Describe.h"

namespace gs::state {

// Adds none of this device's changes to the other device's tree, so they are lost.
class NullStateMerger final : public StateMerger {
public:
    static void Describe(TypeDescription<NullStateMerger> type) { type.Interface<StateMerger>().Constructor<>(); }
    void LayOver(const Dictionary &, const Dictionary &, const Dictionary &) const override {}
};
DESCRIBED_TYPE(NullStateMerger, "gs.state.NullStateMerger")

}
