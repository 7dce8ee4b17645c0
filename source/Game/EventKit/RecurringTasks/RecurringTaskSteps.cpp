/*
 * Registers three quest classes by name with the type description system. Each one declares
 * BaseTBQuestModel as its base and carries the mark from EventSettings. None lists fields of its
 * own: the one setting read in their class bodies, "ticketsNeeded", comes from the quest's
 * variables by key.
 */
#include "Game/EventKit/RecurringTasks/RecurringTaskSteps.h"

#include "Game/EventKit/EventSettings.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void RecurringTaskRewardQuestModel::Describe(TypeDescription<RecurringTaskRewardQuestModel> type) {
    type.Base<BaseTBQuestModel>().Mark(EventSettings());
}
void RecurringTaskAttemptQuestModel::Describe(TypeDescription<RecurringTaskAttemptQuestModel> type) {
    type.Base<BaseTBQuestModel>().Mark(EventSettings());
}
void RecurringTaskCurrencyQuestModel::Describe(TypeDescription<RecurringTaskCurrencyQuestModel> type) {
    type.Base<BaseTBQuestModel>().Mark(EventSettings());
}
DESCRIBED_TYPE(RecurringTaskRewardQuestModel, "Tarrowby.RecurringTaskRewardQuestModel")
DESCRIBED_TYPE(RecurringTaskAttemptQuestModel, "Tarrowby.RecurringTaskAttemptQuestModel")
DESCRIBED_TYPE(RecurringTaskCurrencyQuestModel, "Tarrowby.RecurringTaskCurrencyQuestModel")

}
