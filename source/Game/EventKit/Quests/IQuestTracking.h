#pragma once

#include "Engine/Analytics/EventFields.h"

namespace Norvex {
class IRewardSource;
}

namespace Tarrowby {

// A component of an event that provides what analytics report about the event's rewards.
class IQuestTracking {
public:
    virtual ~IQuestTracking() = default;
    virtual Norvex::AnalyticsData GetDataByContext(const Norvex::IRewardSource &context) const = 0;
};

}
