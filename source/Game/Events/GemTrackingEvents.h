#pragma once

#include "Game/Events/QuestTrackingEvents.h"

// Analytics events about the live events that the servers keep for a player.
namespace Tarrowby {

struct BaseGemTrackingEvent : FlowEvent<BaseGemTrackingEvent, TaskUpdateEvent>,
                              Tells<BaseGemTrackingEvent, Norvex::IDataEvent> {
    using Details = std::map<std::string, std::string>;

    // Whether both report the same progress, so that only one is sent. Events without Data are always sent.
    bool HasSameData(const BaseGemTrackingEvent &other) const {
        return CompletionRate == other.CompletionRate && SubEventId == other.SubEventId && Data && Data == other.Data;
    }

    // Resets everything but the type of score, also in derived events.
    void Reset() override { ResetAllBut(&BaseGemTrackingEvent::ScoreType); }

    std::string SubEventId;
    std::optional<int32_t> TaskRequiredQuantity;
    std::optional<int32_t> TaskCurrentQuantity;
    // In percent.
    int32_t CompletionRate = 0;
    std::optional<Details> Data;
    int32_t RoundsSinceStart = 0;
    std::string StartDate;
    std::string EndDate;
    std::string ScoreType;
};
struct GemStartEvent : FlowEvent<GemStartEvent, BaseGemTrackingEvent> {
    void Reset() override { BaseGemTrackingEvent::Reset(); }
};
struct GemUpdateEvent : FlowEvent<GemUpdateEvent, BaseGemTrackingEvent> {
    void Reset() override { BaseGemTrackingEvent::Reset(); }
};

// Sent when the event with the daily tasks begins.
struct DailySpecialGemStartEvent : FlowEvent<DailySpecialGemStartEvent, TaskStartEvent> {
    std::string SubEventId;
    // The level that the player has come to.
    int32_t LevelCD = 0;
    // Dates such as "2026-12-24"; empty if there is none.
    std::string StartDate;
    std::string EndDate;
};
struct DailySpecialGemUpdateEvent : FlowEvent<DailySpecialGemUpdateEvent, TaskUpdateEvent> {
    std::string SubEventId;
    int32_t LevelCD = 0;
    std::string StartDate;
    std::string EndDate;
    Dictionary Data = nullptr;
};

}
