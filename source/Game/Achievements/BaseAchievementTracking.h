#pragma once

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Events/FlowEvent.h"
#include "Game/Events/TaskFields.h"

#include <map>
#include <optional>

namespace Tarrowby {

// Tells analytics that an achievement has begun, and how far the player already is in it.
struct AchievementStartEvent
    : FlowEvent<AchievementStartEvent>,
      Tells<AchievementStartEvent, Norvex::IEventId, IAchievementEvent, IQuestTask, Norvex::IDataEvent> {
    std::string EventId;
    std::optional<std::string> SubEventId;
    std::optional<int32_t> TaskRequiredQuantity;
    std::optional<int32_t> TaskCurrentQuantity;
    // In percent.
    std::optional<int32_t> CompletionRate = 0;
    std::map<std::string, std::string> Data;
};
struct AchievementUpdateEvent : FlowEvent<AchievementUpdateEvent, AchievementStartEvent>,
                                Tells<AchievementUpdateEvent, ITaskId> {
    std::optional<std::string> TaskId;
};

// Tells analytics when an achievement begins, and how it progresses. Derived classes supply the numbers.
class BaseAchievementTracking : public DataAsset, public IAchievementTracking {
public:
    void TrackStart(IAchievementModel &model) override;
    // Reports nothing before there is some progress.
    void TrackProgress(IAchievementModel &model) override;

    virtual int32_t GetRequiredQuantity(const IAchievementModel &model) const { return 0; }
    // In whole percent, rounded down.
    virtual int32_t GetCompletionRate(const IAchievementModel &model) const;
    virtual std::string GetEventId(const IAchievementModel &model) const { return model.Id(); }
    virtual std::optional<std::string> GetSubEventId(const IAchievementModel &model) const { return {}; }
    virtual std::optional<std::string> GetTaskId(const IAchievementModel &model) const { return {}; }
    virtual std::optional<int32_t> GetCurrentQuantity(const IAchievementModel &model) const { return {}; }
    virtual std::map<std::string, std::string> GetData(const IAchievementModel &model) const { return {}; }

    static void Describe(TypeDescription<BaseAchievementTracking> type);

protected:
    void DispatchUpdateEvent(const IAchievementModel &model) const;
    void Fill(AchievementStartEvent &event, const IAchievementModel &model) const;
};

}
