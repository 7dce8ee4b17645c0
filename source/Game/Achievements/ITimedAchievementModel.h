/*
 * Joins an event model with configuration data, through virtual bases that derived models share.
 */
#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class ITimedAchievementModel : public virtual Norvex::IEventModel, public virtual Norvex::IHasConfigData {};

}
