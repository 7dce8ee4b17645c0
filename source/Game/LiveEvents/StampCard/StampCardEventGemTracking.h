#pragma once

#include "Game/EventKit/Gem/GemTrackingComponent.h"

#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

class StampCardEventGemModel;

// A component of the stamp card that reports to analytics each card, and what happens on it.
class StampCardEventGemTracking final : public GemTrackingComponent {
public:
    void StartTracking(Norvex::IEventModel &model) { TrackStart(model); }
    // eventType is one of the events in StampCardEventGemConstants, 'reward' the reward that was claimed.
    void TrackProgress(Norvex::IEventModel &model, std::string_view eventType,
                       const Norvex::RewardModel *reward = nullptr);

    std::string GetEventId(Norvex::IEventModel &model) const override;

    static void Describe(TypeDescription<StampCardEventGemTracking> type);

protected:
    void TrackStart(Norvex::IEventModel &model) override;
    std::string GetScoreType(Norvex::IEventModel &model) const override;
    // Nullopt if the model is no stamp card.
    std::optional<Details> GetStartData(Norvex::IEventModel &model) const override;
    std::optional<Details> GetData(Norvex::IEventModel &model) const override;

private:
    static Details CommonData(const StampCardEventGemModel &card);

    std::string lastEventType;
    std::optional<Norvex::RewardModel> lastReward;
};

}
