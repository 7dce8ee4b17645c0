#include "Game/EventKit/RecurringTasks/RecurringTaskSteps.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void RecurringTaskRewardQuestModel::Describe(TypeDescription<RecurringTaskRewardQuestModel> type) {
    type.Base<BaseTBQuestModel>();
}
void RecurringTaskAttemptQuestModel::Describe(TypeDescription<RecurringTaskAttemptQuestModel> type) {
    type.Base<BaseTBQuestModel>();
}
void RecurringTaskCurrencyQuestModel::Describe(TypeDescription<RecurringTaskCurrencyQuestModel> type) {
    type.Base<BaseTBQuestModel>();
}
DESCRIBED_TYPE(RecurringTaskRewardQuestModel, "Tarrowby.RecurringTaskRewardQuestModel")
DESCRIBED_TYPE(RecurringTaskAttemptQuestModel, "Tarrowby.RecurringTaskAttemptQuestModel")
DESCRIBED_TYPE(RecurringTaskCurrencyQuestModel, "Tarrowby.RecurringTaskCurrencyQuestModel")

}
