#pragma once

#include "Game/LiveEvents/AirshipChase/IAirshipChase.h"

namespace Tarrowby {

// The airship race in its form as a competition. Its other form is a user event.
class IAirshipChasePVPModel : public virtual IAirshipChase {};

}
