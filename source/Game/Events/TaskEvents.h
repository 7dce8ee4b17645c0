#pragma once

#include "Game/Events/QuestTrackingEvents.h"

#include <cmath>

// For analytics: how far the player is with something that has steps.
namespace Tarrowby {

struct TaskEvent : Norvex::IGameEvent, Norvex::IDataEvent, Tells<TaskEvent, Norvex::IEventId, IQuestTask> {
    // In percent, with halves rounded to the nearest even number. Null without both quantities, or if nothing is
    // required.
    std::optional<int32_t> CompletionRate() const override {
        if (!TaskCurrentQuantity || TaskRequiredQuantity.value_or(0) == 0)
            return std::nullopt;
        return int32_t(std::nearbyint(float(*TaskCurrentQuantity) / float(*TaskRequiredQuantity) * 100));
    }
    Norvex::AnalyticsData Data() const override { return data; }

    std::string EventId;
    std::string SubEventId;
    std::optional<int32_t> TaskRequiredQuantity;
    std::optional<int32_t> TaskCurrentQuantity;
    Norvex::AnalyticsData data;
};

// Reset clears only the id.
struct GenericTaskStartEvent : FlowEvent<GenericTaskStartEvent, TaskEvent> {
    void Reset() override { EventId.clear(); }
};
struct GenericTaskUpdateEvent : FlowEvent<GenericTaskUpdateEvent, TaskEvent> {
    void Reset() override { EventId.clear(); }
};

// Tells analytics that a timebox has begun, such as unlimited hearts or a sale.
struct TimeboxStartEvent : FlowEvent<TimeboxStartEvent, TaskStartEvent>, Tells<TimeboxStartEvent, IQuestTask> {
    std::optional<int32_t> CompletionRate() const override { return 0; }

    std::string SubEventId;
    std::optional<int32_t> TaskRequiredQuantity;
    std::optional<int32_t> TaskCurrentQuantity;
};
struct TimeboxUpdateEvent : FlowEvent<TimeboxUpdateEvent, TaskUpdateEvent>, Tells<TimeboxUpdateEvent, IQuestTask> {
    void Reset() override { ResetAllBut(&TimeboxUpdateEvent::CompletionRate); }

    std::string SubEventId;
    std::optional<int32_t> TaskRequiredQuantity;
    std::optional<int32_t> TaskCurrentQuantity;
    // In percent.
    std::optional<int32_t> CompletionRate = 0;
};

}
