#pragma once

#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// Of the event that boosts a reward.
class BoostARewardData final : public StateComponent {
public:
    BoostARewardData() : StateComponent("boostARewardData") {}

    // The end of the event for which the feature last began anew, in Unix seconds.
    STORED_KEY(LastKnownStateEndTimestamp, "lastKnownStateEndTimestamp", int64_t, 0, WriteBack);
    // Since the last boost.
    STORED_KEY(WonLevels, "wonLevels", int32_t, 0, WriteBack);
};

}
