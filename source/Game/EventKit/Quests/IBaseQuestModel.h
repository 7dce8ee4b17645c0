#pragma once

#include "Game/EventKit/IEventTraits.h"

namespace Tarrowby {

// A quest of the game, as an interface for code that mustn't include Quests/BaseQuestModel.h.
class IBaseQuestModel : public virtual Norvex::IEventModel, public virtual IHasStateData {};

}
