/*
 * Joins an event made of tasks with the quest that carries it. The quest's expiry overrides the
 * state that the tasks report, payments go through PaidOnce under an id for each task and attempt,
 * and a won task begins a run. The descriptions of some simpler quest models follow at the end.
 */
#include "Game/EventKit/Quests/StandardizedTasksQuestModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/Player/Runs.h"

#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

StandardizedTasksQuestModel::~StandardizedTasksQuestModel() = default;

Norvex::PlayerFacingStates StandardizedTasksQuestModel::CurrentState() const {
    // Expiry comes first: an expired quest is at its end, whatever its tasks say.
    return State() == Norvex::QuestModelState::Expired ? Norvex::PlayerFacingStates::END
                                                       : StandardizedTasks::CurrentState();
}

bool StandardizedTasksQuestModel::PayTask(const Action &pay) {
    if (OptionalSourceData)
        OptionalSourceData->Reset(false);
    // A lost task may pay, too, and can be tried again. So each lost attempt gets an id of its own.
    const int64_t attempt = TaskState() == EventTaskState::Won ? 0 : Norvex::DateTimeUtil::GetUnixTime();
    // A won task with index 2 has the id "2/0" at each call, so a repeated payment can be
    // recognized. A lost one has the Unix time in place of the 0, which keeps a later attempt
    // apart from it.
    Norvex::PaidOnce::PayQuest(Id(), Format("{0}/{1}", TaskIndex(), attempt), pay);
    return true;
}

void StandardizedTasksQuestModel::OnCompletingTask(bool won) {
    // A lost task leaves the run as it is.
    if (won)
        BeginRun(*this);
}

void StandardizedTasksQuestModel::DebugResetEvent() {
    // Comes before the reset, while the event's old state is still there. DebugResetTask keeps the
    // same order.
    CountRun();
    StandardizedTasks::DebugResetEvent();
}
void StandardizedTasksQuestModel::DebugResetTask() {
    CountRun();
    StandardizedTasks::DebugResetTask();
}

void StandardizedTasksQuestModel::Describe(TypeDescription<StandardizedTasksQuestModel> type) {
    // Described as abstract, so it serves as a base for other models, and the "tasks" setting is
    // declared here once for them.
    type.Base<BaseStandardizedQuestModel>().Abstract().Mark(EventSettings().Has<List>("tasks"));
}
DESCRIBED_TYPE(StandardizedTasksQuestModel, "Tarrowby.StandardizedTasksQuestModel")

void StubStandardizedQuestModel::Describe(TypeDescription<StubStandardizedQuestModel> type) {
    type.Base<BaseStandardizedQuestModel>();
}
DESCRIBED_TYPE(StubStandardizedQuestModel, "Tarrowby.StubStandardizedQuestModel")

void RewardChoiceQuestModel::Describe(TypeDescription<RewardChoiceQuestModel> type) { type.Base<BaseTBQuestModel>(); }
DESCRIBED_TYPE(RewardChoiceQuestModel, "Tarrowby.RewardChoiceQuestModel")

void WinLevelsQuestModel::Describe(TypeDescription<WinLevelsQuestModel> type) {
    type.Base<BaseTBQuestModel>().Mark(EventSettings());
}
DESCRIBED_TYPE(WinLevelsQuestModel, "Tarrowby.WinLevelsQuestModel")

}
