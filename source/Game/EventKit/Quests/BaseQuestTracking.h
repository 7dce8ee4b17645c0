#pragma once

#include "Game/EventKit/BaseEventTracking.h"
#include "Game/Events/QuestTrackingEvents.h"

namespace Tarrowby {

// The base of the components that report quests to analytics: their beginning, and each new percentage that they have
// reached.
class BaseQuestTracking : public BaseEventTracking {
public:
    static constexpr std::string_view defaultQuestCategory = "quest";
    using Details = BaseQuestEvent::Details;

    int32_t GetCompletionRate(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;
    int32_t GetRoundsSinceStart(Norvex::IEventModel &model) const override;

    // Subclasses may add to the report: a category and further data.
    virtual std::string EventCategory() const { return std::string(defaultQuestCategory); }
    virtual Details GetData(Norvex::IEventModel &) const { return {}; }
    virtual std::string GetStartDate(Norvex::IEventModel &model) const;
    virtual std::string GetEndDate(Norvex::IEventModel &model) const;
    virtual std::optional<int32_t> GetScore(Norvex::IEventModel &) const { return {}; }
    virtual std::optional<int32_t> GetLeaderboardScore(Norvex::IEventModel &) const { return {}; }
    virtual std::optional<int32_t> GetLeaderboardPosition(Norvex::IEventModel &) const { return {}; }
    virtual std::optional<int32_t> GetDistanceFromTop(Norvex::IEventModel &) const { return {}; }
    virtual std::optional<int32_t> GetDistanceFromNext(Norvex::IEventModel &) const { return {}; }
    virtual std::string GetLeaderboardId(Norvex::IEventModel &) const { return {}; }
    virtual std::vector<Details> GetLeaderboardDetail(Norvex::IEventModel &) const { return {}; }

    static void Describe(TypeDescription<BaseQuestTracking> type);

protected:
    void TrackStart(Norvex::IEventModel &model) override;
    void TrackProgress(Norvex::IEventModel &model) override;
    void SendTaskProgressEvent(Norvex::IEventModel &model, int32_t compRate);

private:
    void FillIn(BaseQuestEvent &event, Norvex::IEventModel &model, int32_t compRate) const;
};

// Reports a quest with the standard data alone. The event's id in the report is the "className" of the quest's entry in
// the calendar.
class QuestTracking final : public BaseQuestTracking {
public:
    std::string GetEventId(Norvex::IEventModel &model) const override;

    static void Describe(TypeDescription<QuestTracking> type);
};

}
