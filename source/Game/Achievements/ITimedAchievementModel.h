#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// An achievement as the event that it is while its time runs.
class ITimedAchievementModel : public virtual Norvex::IEventModel, public virtual Norvex::IHasConfigData {};

}
