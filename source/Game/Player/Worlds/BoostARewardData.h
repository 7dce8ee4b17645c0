#pragma once

#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// What the event that boosts a reward remembers.
class BoostARewardData final : public StateComponent {
public:
    BoostARewardData() : StateComponent("boostARewardData") {}

    // The end of the event for which the feature was last reset, in Unix seconds.
    STORED_KEY(LastKnownStateEndTimestamp, "lastKnownStateEndTimestamp", int64_t, 0, WriteBack);
    // The levels won since the last boost.
    STORED_KEY(WonLevels, "wonLevels", int32_t, 0, WriteBack);
};

}
