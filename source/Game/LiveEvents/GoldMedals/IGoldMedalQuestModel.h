#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// While it runs, a win at the first attempt earns a medal.
class IGoldMedalQuestModel : public virtual Norvex::IEventModel {};

}
