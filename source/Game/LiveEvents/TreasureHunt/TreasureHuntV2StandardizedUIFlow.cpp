/*
 * Chooses which popup the hunt's flow opens with. A hunt that is ready to start but was not
 * started yet gets the invitation, and in every other case, also without a hunt model, the base
 * class fills the queue.
 */
#include "Game/EventKit/Flow/EventUIFlow.h"
#include "Game/LiveEvents/TreasureHunt/ITreasureHuntModels.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

class TreasureHuntV2StandardizedUIFlow final : public StandardizedPopupUiFlow {
public:
    static void Describe(TypeDescription<TreasureHuntV2StandardizedUIFlow> type) {
        type.Base<StandardizedPopupUiFlow>().Fields<&TreasureHuntV2StandardizedUIFlow::startEventPopupConfig>();
    }

private:
    void CreateQueue() override {
        const auto hunt = ModelAs<ITreasureHuntV2GemModel>();
        if (hunt && PlayerFacingState() == PlayerFacingStates::START && !hunt->EventWasStarted())
            EnqueueCopyOf(startEventPopupConfig);
        else
            StandardizedPopupUiFlow::CreateQueue();
    }

    // Queued as a copy, so the template itself can be used again.
    PopupTemplate startEventPopupConfig;
};
DESCRIBED_TYPE(TreasureHuntV2StandardizedUIFlow, "Tarrowby.TreasureHuntV2StandardizedUIFlow")

}
