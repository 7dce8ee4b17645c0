#pragma once

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/LiveEvents/ILowTimeProvider.h"

namespace Norvex {

// The layer of a competition, which also tells when that is about to end.
class IPvpStandardizedEventLayer : public IStandardizedEventLayer, public virtual ILowTimeProvider {};

}
