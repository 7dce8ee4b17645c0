/*
 * Chooses which popups the sprint's flow queues. Once the player-facing state is END, a completed
 * sequence of races gets one popup and a race that was not started gets another; every other case
 * keeps the base flow's queue.
 */
#include "Game/EventKit/Flow/EventUIFlow.h"
#include "Game/LiveEvents/SugarSprint/IVazedUreradV2QuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

class VazedUreradV2StandardizedUIFlow final : public StandardizedPopupUiFlow {
public:
    static void Describe(TypeDescription<VazedUreradV2StandardizedUIFlow> type) {
        using Self = VazedUreradV2StandardizedUIFlow;
        type.Base<StandardizedPopupUiFlow>().Fields<&Self::endPopupConfigNotOptedIn, &Self::allRacesCompleteConfig>();
    }

private:
    void CreateQueue() override {
        // Null if the model is no sprint; hasEnded is then false, so race isn't used below.
        const auto race = ModelAs<IVazedUreradV2QuestModel>();
        const bool hasEnded = race && PlayerFacingState() == PlayerFacingStates::END;
        // Tested first, so a completed sequence wins over the task state.
        if (hasEnded && race->IsTaskSequenceCompleted())
            EnqueueCopyOf(allRacesCompleteConfig);
        else if (hasEnded &&
                 (race->TaskState() == EventTaskState::NotStarted || race->TaskState() == EventTaskState::Prerequisite))
            EnqueueCopyOf(endPopupConfigNotOptedIn);
        else
            StandardizedPopupUiFlow::CreateQueue();
    }

    PopupTemplate endPopupConfigNotOptedIn;
    PopupTemplate allRacesCompleteConfig;
};
DESCRIBED_TYPE(VazedUreradV2StandardizedUIFlow, "Tarrowby.VazedUreradV2StandardizedUIFlow")

}
