#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// An achievement that is also a timed event.
class ITimedAchievementModel : public virtual Norvex::IEventModel, public virtual Norvex::IHasConfigData {};

}
