#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// The event that collects the stars which are earned in levels.
class IStarBiscaneQuestModel : public virtual Norvex::IEventModel {};

}
