#pragma once

#include "Game/EventKit/Gem/GemTrackingComponent.h"

namespace Tarrowby {

class TreasureHuntV2GemModel;

// Reports the hunt's progress to analytics, with the numbers of the task and the chest.
class TreasureHuntV2Tracking final : public GemTrackingComponent {
public:
    std::string GetEventId(Norvex::IEventModel &model) const override;
    std::string GetSubEventId(Norvex::IEventModel &model) const override;
    int32_t GetCompletionRate(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;
    int32_t GetRequiredQuantity(Norvex::IEventModel &model) const override;

    static void Describe(TypeDescription<TreasureHuntV2Tracking> type);

protected:
    std::optional<Details> GetData(Norvex::IEventModel &model) const override;
};

}
