#pragma once

#include "Game/Events/FlowEvent.h"

#include "Engine/Analytics/ClickEvents.h"

#include <cmath>

// How far the player is with something that has steps, as analytics are told.
namespace Tarrowby {

struct TaskEvent : Norvex::IGameEvent, Norvex::IDataEvent {
    // In percent, to the nearest even number from the half. None without both quantities, or where nothing is required.
    std::optional<int32_t> CompletionRate() const {
        if (!TaskCurrentQuantity || TaskRequiredQuantity.value_or(0) == 0)
            return std::nullopt;
        return int32_t(std::nearbyint(float(*TaskCurrentQuantity) / float(*TaskRequiredQuantity) * 100));
    }
    const Norvex::AnalyticsData &Data() const override { return data; }
    void SetData(Norvex::AnalyticsData newData) override { data = std::move(newData); }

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

}
