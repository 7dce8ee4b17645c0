#pragma once

#include "Game/LiveEvents/AirshipChase/IAirshipChase.h"

namespace Tarrowby {

// The race of the airships as a competition.
class IAirshipChasePVPModel : public virtual IAirshipChase {};

}
