#pragma once

#include "Game/Events/EconomyEvents.h"

#include "Engine/Analytics/AdEvents.h"
#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

// A video has been watched to its end.
struct AdRewardedEvent : FlowEvent<AdRewardedEvent, RewardReceivedEvent>, Norvex::ICategoryIDEvent {
    std::string CategoryID() const override { return {}; }
};

// The player has asked for a video that doesn't come.
struct NoVideoEvent : FlowEvent<NoVideoEvent> {};

// The reward of a video has come when nobody waited for it any more. The player has the reward already, or the
// placement keeps it for him.
struct LateVideoRewardEvent : FlowEvent<LateVideoRewardEvent> {
    std::string Placement;
};

// Which step an advert is, if it is one of several in a row.
class ISequentialAdEvent {
public:
    virtual ~ISequentialAdEvent() = default;
    bool IsInSequence() const { return SequenceStepIndex >= 0; }

    int32_t SequenceStepIndex = -1;
    int32_t SequenceStepLimit = -1;
    Norvex::RewardModels CurrentSequenceStepRewards;
};

struct TBAdRequestEvent : FlowEvent<TBAdRequestEvent, Norvex::AdRequestEvent>, ISequentialAdEvent {};
struct TBAdResponseEvent : FlowEvent<TBAdResponseEvent, Norvex::AdResponseEvent>, ISequentialAdEvent {};

// A step in showing an advert, as reported by the library that shows it.
struct GameAdsEvent : FlowEvent<GameAdsEvent> {
    std::string AdProvider;
    std::string AdEvent;
    std::string AdType;
    std::string AdPlacement;
    int32_t AdEventsOrderNum = 0;
    // Details by their names; may be null.
    Dictionary AdValue = nullptr;
    std::string AdId;
    std::string DspName;
};

}
