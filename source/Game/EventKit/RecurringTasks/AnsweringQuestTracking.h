#pragma once

#include "Game/EventKit/RecurringTasks/RecurringTaskTracking.h"

namespace Tarrowby {

class AnsweringTaskQuestModel;

// Reports a task like its base class, and adds which question the player has answered, and how.
class AnsweringTaskQuestTracking : public RecurringTaskQuestTracking {
public:
    static void Describe(TypeDescription<AnsweringTaskQuestTracking> type);

protected:
    static Details AnswerOf(const AnsweringTaskQuestModel &task);
};

}
