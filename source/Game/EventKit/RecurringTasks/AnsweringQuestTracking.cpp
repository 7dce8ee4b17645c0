/*
 * Builds the analytics details of an answer from the state of its task.
 */
#include "Game/EventKit/RecurringTasks/AnsweringQuestTracking.h"

#include "Game/EventKit/RecurringTasks/AnsweringQuestModels.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

BaseQuestTracking::Details AnsweringTaskQuestTracking::AnswerOf(const AnsweringTaskQuestModel &task) {
    const List items = task.Items();
    // The number falls as progress rises: 10 items and a progress of 3 give "7". The signed cast
    // keeps the subtraction from wrapping.
    return {{"answer_id", items ? ToText(int64_t(items.Count()) - task.TaskProgress()) : ""},
            {"select_result", task.DidAnswerCorrect() ? "True" : "False"}};
}

void AnsweringTaskQuestTracking::Describe(TypeDescription<AnsweringTaskQuestTracking> type) {
    type.Base<RecurringTaskQuestTracking>();
}

}
