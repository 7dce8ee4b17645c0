#pragma once

#include "Game/Events/QuestTrackingEvents.h"

#include <cmath>

// How far the player is with something that has steps, as analytics are told.
namespace Tarrowby {

struct TaskEvent : Norvex::IGameEvent, Norvex::IDataEvent, Tells<TaskEvent, Norvex::IEventId, IQuestTask> {
    // In percent, to the nearest even number from the half. None without both quantities, or where nothing is required.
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

// A reset keeps all but the id.
struct GenericTaskStartEvent : FlowEvent<GenericTaskStartEvent, TaskEvent> {
    void Reset() override { EventId.clear(); }
};
struct GenericTaskUpdateEvent : FlowEvent<GenericTaskUpdateEvent, TaskEvent> {
    void Reset() override { EventId.clear(); }
};

// Those of events that last for a set time.
struct TimeboxStartEvent : FlowEvent<TimeboxStartEvent, TaskStartEvent>, Tells<TimeboxStartEvent, IQuestTask> {
    std::optional<int32_t> CompletionRate() const override { return 0; }

    std::string SubEventId;
    std::optional<int32_t> TaskRequiredQuantity;
    std::optional<int32_t> TaskCurrentQuantity;
};
struct TimeboxUpdateEvent : FlowEvent<TimeboxUpdateEvent, TaskUpdateEvent>, Tells<TimeboxUpdateEvent, IQuestTask> {
    // The rate stays.
    void Reset() override { ResetAllBut(&TimeboxUpdateEvent::CompletionRate); }

    std::string SubEventId;
    std::optional<int32_t> TaskRequiredQuantity;
    std::optional<int32_t> TaskCurrentQuantity;
    // In percent.
    std::optional<int32_t> CompletionRate = 0;
};

}
