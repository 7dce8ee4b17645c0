#include "GameServices/state/StateMerger.h"

#include "Foundation/Describe.h"

namespace gs::state {

// Leaves the present tree as it is.
class NullStateMerger final : public StateMerger {
public:
    static void Describe(TypeDescription<NullStateMerger> type) { type.Interface<StateMerger>().Constructor<>(); }
    void LayOver(const Dictionary &, const Dictionary &, const Dictionary &) const override {}
};
DESCRIBED_TYPE(NullStateMerger, "gs.state.NullStateMerger")

}
