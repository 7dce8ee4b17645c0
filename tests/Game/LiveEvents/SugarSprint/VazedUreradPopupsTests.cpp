/*
 * Checks which popup flow and configuration a sprint leads to at its end, using a fake event whose
 * answers come from facts written as text.
 */
#include "Game/EventKit/Popups/EventPopupsFixture.h"

#include "Game/LiveEvents/SugarSprint/IVazedUreradV2QuestModel.h"

namespace Tarrowby {
namespace {

// The fake implements the real interfaces, so the flow can ask it as it would ask the quest model.
struct FakeSprint : EventOfFacts, Norvex::IPlayerFacingStateProvider, IVazedUreradV2QuestModel {
    FACT(Norvex::PlayerFacingStates, CurrentState)
    FACT(bool, ShowUnlockPopup)
    FACT(bool, ShowFullRaceEndAnimation)
    FACT(bool, IsTaskSequenceCompleted)
    FACT(EventTaskState, TaskState)
};

TEST_F(EventPopupsTest, ASprintEndsByWhatThePlayerHasRun) {
    // The rows share one state and differ in the sequence or task facts, which alone decide the
    // configuration and the last column.
    ExpectFlows<FakeSprint>(
        {{"VazedUreradV2StandardizedUIFlow", "allRacesCompleteConfig", "CurrentState=3 IsTaskSequenceCompleted", "own"},
         {"VazedUreradV2StandardizedUIFlow", "endPopupConfigNotOptedIn", "CurrentState=3 TaskState=3", "own"},
         {"VazedUreradV2StandardizedUIFlow", "endPopupConfigNotOptedIn", "CurrentState=3 TaskState=4", "end"}});
}

}
}
