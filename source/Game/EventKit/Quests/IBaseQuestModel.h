#pragma once

#include "Game/EventKit/IEventTraits.h"

namespace Tarrowby {

// A quest of the game, as lower floors know it (Quests/BaseQuestModel.h).
class IBaseQuestModel : public virtual Norvex::IEventModel, public virtual IHasStateData {};

}
