/*
 * Names the events about hearts, rewards and purchases. The TB variants extend the plain ones, but
 * are sent and heard as events of their own.
 */
#include "Game/Events/EconomyEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(HeartsChangedEvent, "Tarrowby.HeartsChangedEvent")
DESCRIBED_TYPE(RewardReceivedEvent, "Tarrowby.RewardReceivedEvent")
DESCRIBED_TYPE(TBRewardReceivedEvent, "Tarrowby.TBRewardReceivedEvent")
DESCRIBED_TYPE(GameItemBuyEvent, "Tarrowby.GameItemBuyEvent")
DESCRIBED_TYPE(TBGameItemBuyEvent, "Tarrowby.TBGameItemBuyEvent")
DESCRIBED_TYPE(GameBalanceEvent, "Tarrowby.GameBalanceEvent")

}
