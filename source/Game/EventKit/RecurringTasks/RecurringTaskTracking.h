#pragma once

#include "Game/EventKit/Quests/BaseQuestTracking.h"

// Components that report events with recurring tasks to analytics.
namespace Tarrowby {

// Reports the event as a whole: how many of its tasks are over.
class RecurringTaskEventQuestTracking final : public BaseQuestTracking {
public:
    std::string GetEventId(Norvex::IEventModel &) const override { return eventId; }
    int32_t GetRequiredQuantity(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;

    static void Describe(TypeDescription<RecurringTaskEventQuestTracking> type);

private:
    std::string eventId;
};

// Reports the event's current task, by the task's own name.
class RecurringTaskQuestTracking : public BaseQuestTracking {
public:
    std::string GetEventId(Norvex::IEventModel &model) const override;
    std::string GetSubEventId(Norvex::IEventModel &model) const override { return GetEventId(model); }

    static void Describe(TypeDescription<RecurringTaskQuestTracking> type);

private:
    std::string eventTaskId;
};

// Reports a milestone.
class RecurringTaskRewardQuestTracking final : public BaseQuestTracking {
public:
    std::string GetEventId(Norvex::IEventModel &model) const override;
    int32_t GetRequiredQuantity(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;

    static void Describe(TypeDescription<RecurringTaskRewardQuestTracking> type);

private:
    std::string eventId;
    // The name of the variable that tells how many tickets the milestone needs.
    std::string requiredQuantityId = "ticketsNeeded";
};

}
