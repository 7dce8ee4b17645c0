/*
 * Carries a competition's progress to analytics, with a start event and an update event for each
 * of two kinds of competition. All four build on the task events, which supply EventId. The first
 * pair also lists the interfaces that expose its fields; the live-event pair lists none of its own
 * and adds dates and a Data dictionary instead.
 */
#pragma once

#include "Game/Events/QuestTrackingEvents.h"

// What competitions tell analytics. What a competition doesn't know is null.
namespace Tarrowby {

// Norvex::IEventId isn't listed because TaskStartEvent already brings it, and an interface
// inherited twice is not found by dynamic_cast. IQuestTask::From reads the event's members by
// name, so SubEventId, both quantities and CompletionRate must keep their names.
struct PVPStartEvent : FlowEvent<PVPStartEvent, TaskStartEvent>, Tells<PVPStartEvent, IPVPTask, IQuestTask> {
    std::string SubEventId;
    std::optional<int32_t> TaskRequiredQuantity;
    std::optional<int32_t> TaskCurrentQuantity;
    // In percent.
    std::optional<int32_t> CompletionRate = 0;
    std::string TeamId;
    int32_t Score = 0;
};
struct PVPUpdateEvent : FlowEvent<PVPUpdateEvent, TaskUpdateEvent>,
                        Tells<PVPUpdateEvent, IPVPTask, IQuestTask, Norvex::ICategoryAndStateProvider> {
    std::string SubEventId;
    std::optional<int32_t> TaskRequiredQuantity;
    std::optional<int32_t> TaskCurrentQuantity;
    // Starts at 0, not null, so a sender that doesn't know the percentage has to clear it.
    std::optional<int32_t> CompletionRate = 0;
    std::string TeamId;
    int32_t Score = 0;
    int32_t RoundsSinceStart = 0;
    std::string Category;
    std::string State;
    int32_t Position = 0;
    std::string GroupInfo;
};

// The same two events, but for competitions that the live-event service keeps.
struct GemPvpStartEvent : FlowEvent<GemPvpStartEvent, TaskStartEvent> {
    std::string SubEventId;
    std::optional<int32_t> TaskRequiredQuantity;
    std::optional<int32_t> TaskCurrentQuantity;
    // Not optional, unlike in PVPStartEvent: an unknown rate can't be told from 0 percent.
    int32_t CompletionRate = 0;
    std::string TeamId;
    int32_t Score = 0;
    // Dates such as "2026-12-24"; empty if there is none.
    std::string StartDate;
    std::string EndDate;
    Dictionary Data = nullptr;
};
// Has the fields of GemPvpStartEvent and adds rounds, category and state, but not the Position and
// GroupInfo of PVPUpdateEvent.
struct GemPvpUpdateEvent : FlowEvent<GemPvpUpdateEvent, TaskUpdateEvent> {
    std::string SubEventId;
    std::optional<int32_t> TaskRequiredQuantity;
    std::optional<int32_t> TaskCurrentQuantity;
    int32_t CompletionRate = 0;
    std::string TeamId;
    int32_t Score = 0;
    std::string StartDate;
    std::string EndDate;
    Dictionary Data = nullptr;
    int32_t RoundsSinceStart = 0;
    std::string Category;
    std::string State;
};

}
