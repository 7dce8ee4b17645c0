#pragma once

#include "Game/Events/FlowEvent.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

// What quests tell analytics of their tasks. What a quest doesn't know is none.
namespace Tarrowby {

struct TaskUpdateEvent : FlowEvent<TaskUpdateEvent> {
    std::string EventId;
};

struct BaseQuestEvent : FlowEvent<BaseQuestEvent, TaskUpdateEvent> {
    using Details = std::map<std::string, std::string>;

    std::string SubEventId;
    std::optional<int32_t> TaskRequiredQuantity;
    std::optional<int32_t> TaskCurrentQuantity;
    // In percent.
    std::optional<int32_t> CompletionRate;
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
struct QuestUpdateEvent : FlowEvent<QuestUpdateEvent, BaseQuestEvent> {
    std::optional<int32_t> Score;
};

}
