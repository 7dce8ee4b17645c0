#pragma once

#include "Engine/UI/Screens/UIFlow.h"

namespace Tarrowby {

// The priorities of the flows below. The flow with the highest number runs first.
struct AbstractEventPreGameUIFlowPriorities {
    enum Id : int32_t { BOOST_A_REWARD, SUGAR_STREAK, SURF_STREAK, NEW_MECHANICS_REVEAL, SUPER_RAINBOW_CAKE };
};

// Shows something of a live event when a level begins, such as its free boosters.
class AbstractEventPreGameUIFlow : public Norvex::AbstractUIFlow {
public:
    int32_t GetPriority() const { return Priority(); }

protected:
    virtual int32_t Priority() const = 0;
};

}
