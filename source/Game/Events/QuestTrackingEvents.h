#pragma once

#include "Game/Events/FlowEvent.h"
#include "Game/Events/TaskFields.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

// What quests tell analytics of their tasks. What a quest doesn't know is null.
namespace Tarrowby {

struct TaskStartEvent : FlowEvent<TaskStartEvent>, Tells<TaskStartEvent, Norvex::IEventId> {
    std::string EventId;
};
struct TaskUpdateEvent : FlowEvent<TaskUpdateEvent>, Tells<TaskUpdateEvent, Norvex::IEventId> {
    std::string EventId;
};

struct BaseQuestEvent
    : FlowEvent<BaseQuestEvent, TaskUpdateEvent>,
      Tells<BaseQuestEvent, IQuestTask, ILeaderboardDataEvent, Norvex::IDataEvent, Norvex::ICategoryAndStateProvider> {
    using Details = std::map<std::string, std::string>;

    std::string SubEventId;
    std::optional<int32_t> TaskRequiredQuantity;
    std::optional<int32_t> TaskCurrentQuantity;
    // In percent.
    std::optional<int32_t> CompletionRate = 0;
    Details Data;
    int32_t RoundsSinceStart = 0;
    std::string Category;
    std::string State;
    std::string StartDate;
    std::string EndDate;
    std::optional<int32_t> LeaderboardScore;
    std::optional<int32_t> LeaderboardPosition;
    std::optional<int32_t> DistanceFromTop;
    std::optional<int32_t> DistanceFromNext;
    std::string LeaderboardId;
    std::vector<Details> LeaderboardDetail;
};
struct QuestStartEvent : FlowEvent<QuestStartEvent, BaseQuestEvent> {};
struct QuestUpdateEvent : FlowEvent<QuestUpdateEvent, BaseQuestEvent>, Tells<QuestUpdateEvent, IScoreEvent> {
    std::optional<int32_t> Score;
};

// The base of events about one task of a quest that has several.
struct BaseQuestTaskEvent : FlowEvent<BaseQuestTaskEvent, BaseQuestEvent>, Tells<BaseQuestTaskEvent, ITaskId> {
    std::string TaskId;
};
struct QuestTaskStartEvent : FlowEvent<QuestTaskStartEvent, BaseQuestTaskEvent> {};
struct QuestTaskUpdateEvent : FlowEvent<QuestTaskUpdateEvent, BaseQuestTaskEvent> {};

// The base of events about quests in which teams compete.
struct BasePVPEvent : FlowEvent<BasePVPEvent, BaseQuestEvent>, Tells<BasePVPEvent, IPVPTask, IScoreEvent> {
    std::string TeamId;
    std::optional<int32_t> Score = 0;
};

}
