#pragma once

#include "Engine/Analytics/EventFields.h"
#include "Foundation/Value.h"

#include <vector>

// Fields for analytics that only the game's own events have. The fields of all events are in
// Engine/Analytics/EventFields.h. An event must not inherit one of these interfaces twice, or dynamic_cast doesn't find
// it.
namespace Tarrowby {

EVENT_FIELD(ITaskId, std::optional<std::string>, TaskId)
EVENT_FIELD(IPVPTask, std::string, TeamId)
EVENT_FIELD(IScoreEvent, std::optional<int32_t>, Score)
// In seconds.
EVENT_FIELD(IDurationEvent, std::optional<int64_t>, Duration)
// What analytics put before the item's id, with a "_" between them.
EVENT_FIELD(IPrefixItemIDEvent, std::string, Prefix)
// Whether the item was used at once, and never was in the player's stock.
EVENT_FIELD(IImmediateEvent, bool, IsImmediate)
// Where something was bought, under the name that analytics use. Purchase contexts have this field, too.
EVENT_FIELD(IPlacementID, std::string, PlacementID)

// How far the player is with something that has steps.
class IQuestTask {
public:
    template <typename Event>
    struct From;
    virtual ~IQuestTask() = default;
    virtual std::optional<std::string> SubEventId() const = 0;
    virtual std::optional<int32_t> TaskRequiredQuantity() const = 0;
    virtual std::optional<int32_t> TaskCurrentQuantity() const = 0;
    // In percent.
    virtual std::optional<int32_t> CompletionRate() const = 0;
};
// Implements the interface with the event's fields of the same names. CompletionRate may also be a function of the
// event.
template <typename Event>
struct IQuestTask::From : IQuestTask {
    std::optional<std::string> SubEventId() const override { return Self().SubEventId; }
    std::optional<int32_t> TaskRequiredQuantity() const override { return Self().TaskRequiredQuantity; }
    std::optional<int32_t> TaskCurrentQuantity() const override { return Self().TaskCurrentQuantity; }
    std::optional<int32_t> CompletionRate() const override {
        if constexpr (requires(const Event &event) { event.CompletionRate(); })
            return Self().CompletionRate();
        else
            return Self().CompletionRate;
    }

private:
    const Event &Self() const { return static_cast<const Event &>(*this); }
};

// How far the player is with an achievement.
class IAchievementEvent {
public:
    template <typename Event>
    struct From;
    virtual ~IAchievementEvent() = default;
    virtual std::string EventId() const = 0;
    virtual std::optional<std::string> SubEventId() const = 0;
    virtual std::optional<int32_t> TaskRequiredQuantity() const = 0;
    virtual std::optional<int32_t> CompletionRate() const = 0;
};
template <typename Event>
struct IAchievementEvent::From : IAchievementEvent {
    std::string EventId() const override { return Self().EventId; }
    std::optional<std::string> SubEventId() const override { return Self().SubEventId; }
    std::optional<int32_t> TaskRequiredQuantity() const override { return Self().TaskRequiredQuantity; }
    std::optional<int32_t> CompletionRate() const override { return Self().CompletionRate; }

private:
    const Event &Self() const { return static_cast<const Event &>(*this); }
};

// Where the player stands in a ranking.
class ILeaderboardDataEvent {
public:
    using Entries = std::vector<std::map<std::string, std::string>>;

    template <typename Event>
    struct From;
    virtual ~ILeaderboardDataEvent() = default;
    virtual std::optional<int32_t> LeaderboardScore() const = 0;
    virtual std::optional<int32_t> LeaderboardPosition() const = 0;
    virtual std::optional<int32_t> DistanceFromTop() const = 0;
    virtual std::optional<int32_t> DistanceFromNext() const = 0;
    virtual std::string LeaderboardId() const = 0;
    virtual Entries LeaderboardDetail() const = 0;
};
template <typename Event>
struct ILeaderboardDataEvent::From : ILeaderboardDataEvent {
    std::optional<int32_t> LeaderboardScore() const override { return Self().LeaderboardScore; }
    std::optional<int32_t> LeaderboardPosition() const override { return Self().LeaderboardPosition; }
    std::optional<int32_t> DistanceFromTop() const override { return Self().DistanceFromTop; }
    std::optional<int32_t> DistanceFromNext() const override { return Self().DistanceFromNext; }
    std::string LeaderboardId() const override { return Self().LeaderboardId; }
    Entries LeaderboardDetail() const override { return Self().LeaderboardDetail; }

private:
    const Event &Self() const { return static_cast<const Event &>(*this); }
};

}
