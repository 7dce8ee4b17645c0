#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// While this event runs, a win at the first attempt earns a medal.
class IGoldMedalQuestModel : public virtual Norvex::IEventModel {};

}
