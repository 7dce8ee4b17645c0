/*
 * Turns event models into the ids and quantities that analytics asks for. Each method gets a
 * general event model, casts it to the class it can read, and falls back to a bare id or 0 if the
 * cast fails. Required and current quantity belong together and must stay in one unit: tasks for
 * the whole event, tickets for a milestone.
 */
#include "Game/EventKit/RecurringTasks/RecurringTaskTracking.h"

#include "Game/EventKit/RecurringTasks/RecurringTaskQuestModel.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

#include <cmath>

namespace Tarrowby {

using Norvex::IEventModel;

int32_t RecurringTaskEventQuestTracking::GetRequiredQuantity(IEventModel &model) const {
    const auto *event = dynamic_cast<const RecurringTaskEventQuestModel *>(&model);
    const List tasks = event ? event->tasks() : nullptr;
    return tasks ? int32_t(tasks.Count()) : 0;
}
std::optional<int32_t> RecurringTaskEventQuestTracking::GetCurrentQuantity(IEventModel &model) const {
    const auto *event = dynamic_cast<const RecurringTaskEventQuestModel *>(&model);
    // The index counts from 0, so it equals the number of tasks before the current one: at index 2
    // of 5 tasks, 2 of 5 are over.
    return event ? event->currentTaskIndex() : 0;
}

std::string RecurringTaskQuestTracking::GetEventId(IEventModel &model) const {
    const auto *task = dynamic_cast<const RecurringTaskQuestModel *>(&model);
    const Value id = task ? ValueAt(task->CurrentTask(), "id") : Value();
    // The underscore stays even without a text id: the prefix "daily" gives "daily_quiz" for a
    // task with the id "quiz", and "daily_" for no task.
    return Format("{0}_{1}", eventTaskId, id.IsText() ? id.AsText() : "");
}

std::string RecurringTaskRewardQuestTracking::GetEventId(IEventModel &model) const {
    const auto *milestone = dynamic_cast<const BaseQuestModel *>(&model);
    const Norvex::ServiceRef<Norvex::IQuestModelManager> quests;
    const auto *event =
        milestone ? dynamic_cast<const RecurringTaskEventQuestModel *>(quests->GetById(milestone->MainQuestId()))
                  : nullptr;
    // The suffix counts from 1, so milestones reached during the task at index 0 report "_1". A
    // negative index or an unknown event leaves the plain id.
    return event && event->currentTaskIndex() >= 0 ? Format("{0}_{1}", eventId, event->currentTaskIndex() + 1)
                                                   : eventId;
}
int32_t RecurringTaskRewardQuestTracking::GetRequiredQuantity(IEventModel &model) const {
    const auto *milestone = dynamic_cast<const BaseTBQuestModel *>(&model);
    return milestone ? milestone->GetVarsData<int32_t>(requiredQuantityId, 0) : 0;
}
std::optional<int32_t> RecurringTaskRewardQuestTracking::GetCurrentQuantity(IEventModel &model) const {
    const auto *milestone = dynamic_cast<const BaseTBQuestModel *>(&model);
    // Progress is a fraction of the required tickets. Rounding to the nearest number keeps float
    // error from losing a ticket: a product of 6.9999995 counts as 7.
    return milestone ? int32_t(std::nearbyint(milestone->Progress() * float(GetRequiredQuantity(model)))) : 0;
}

void RecurringTaskEventQuestTracking::Describe(TypeDescription<RecurringTaskEventQuestTracking> type) {
    type.Base<BaseQuestTracking>().Fields<&RecurringTaskEventQuestTracking::eventId>();
}
void RecurringTaskQuestTracking::Describe(TypeDescription<RecurringTaskQuestTracking> type) {
    type.Base<BaseQuestTracking>().Fields<&RecurringTaskQuestTracking::eventTaskId>();
}
void RecurringTaskRewardQuestTracking::Describe(TypeDescription<RecurringTaskRewardQuestTracking> type) {
    type.Base<BaseQuestTracking>()
        .Fields<&RecurringTaskRewardQuestTracking::eventId, &RecurringTaskRewardQuestTracking::requiredQuantityId>();
}
DESCRIBED_TYPE(RecurringTaskEventQuestTracking, "Tarrowby.RecurringTaskEventQuestTracking")
DESCRIBED_TYPE(RecurringTaskQuestTracking, "Tarrowby.RecurringTaskQuestTracking")
DESCRIBED_TYPE(RecurringTaskRewardQuestTracking, "Tarrowby.RecurringTaskRewardQuestTracking")

}
