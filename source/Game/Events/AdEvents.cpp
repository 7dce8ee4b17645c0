/*
 * Names the events about adverts and video rewards. AdRewardedEvent extends RewardReceivedEvent
 * but has a name of its own, so the two stay distinct.
 */
#include "Game/Events/AdEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(AdRewardedEvent, "Tarrowby.AdRewardedEvent")
DESCRIBED_TYPE(NoVideoEvent, "Tarrowby.NoVideoEvent")
DESCRIBED_TYPE(LateVideoRewardEvent, "Tarrowby.LateVideoRewardEvent")
DESCRIBED_TYPE(TBAdRequestEvent, "Tarrowby.TBAdRequestEvent")
DESCRIBED_TYPE(TBAdResponseEvent, "Tarrowby.TBAdResponseEvent")
DESCRIBED_TYPE(GameAdsEvent, "Tarrowby.GameAdsEvent")

}
