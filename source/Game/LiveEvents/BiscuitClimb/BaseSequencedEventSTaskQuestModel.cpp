/*
 * Keeps the index of the current task in the quest's state data and looks the tasks up in the
 * config's list. Activation goes back to the first task, and later writes of the index are clamped
 * to the list.
 */
#include "Game/LiveEvents/BiscuitClimb/BaseSequencedEventSTaskQuestModel.h"

#include "Game/EventKit/EventSettings.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void BaseSequencedEventSTaskQuestModel::SetTaskIndex(int32_t value) {
    // With three tasks, 7 becomes 2 and -1 becomes 0. An empty list has a maximum of -1, which the
    // outer max still lifts to 0.
    SetStateData("taskIndex", std::max(0, std::min(value, MaxTaskIndex())));
}

int32_t BaseSequencedEventSTaskQuestModel::MaxTaskIndex() const {
    const List tasks = Tasks();
    return tasks ? int32_t(tasks.Count()) - 1 : 0;
}

// An entry that is not a dictionary counts as missing too.
Dictionary BaseSequencedEventSTaskQuestModel::TaskAt(int32_t taskIndex) const {
    const List tasks = Tasks();
    const bool isThere = tasks && taskIndex >= 0 && size_t(taskIndex) < tasks.Count();
    return isThere && tasks[size_t(taskIndex)].IsDictionary() ? tasks[size_t(taskIndex)].AsDictionary() : nullptr;
}

void BaseSequencedEventSTaskQuestModel::Activate() {
    BaseStandardizedQuestModel::Activate();
    SetStateData("taskIndex", 0);
}

void BaseSequencedEventSTaskQuestModel::TerminateEvent() {
    // The flag comes first, so that whoever hears of the termination finds EventComplete() true.
    SetIsTerminated(true);
    RaiseTerminated();
}

void BaseSequencedEventSTaskQuestModel::Describe(TypeDescription<BaseSequencedEventSTaskQuestModel> type) {
    type.Base<BaseStandardizedQuestModel>().Abstract().Mark(EventSettings().Has<List>("tasks"));
}
DESCRIBED_TYPE(BaseSequencedEventSTaskQuestModel, "Tarrowby.BaseSequencedEventSTaskQuestModel")

}
