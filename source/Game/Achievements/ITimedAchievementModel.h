#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// An achievement as the event that it is while its time runs.
class ITimedAchievementModel : public virtual Norvex::IEventModel {
public:
    // A number of its configuration.
    virtual int32_t ConfigData(std::string_view key, int32_t defaultValue) const = 0;
};

}
