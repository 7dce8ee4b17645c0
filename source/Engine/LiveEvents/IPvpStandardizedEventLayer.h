#pragma once

#include "Engine/LiveEvents/EventLayers.h"

namespace Norvex {

// The layer of a competition.
class IPvpStandardizedEventLayer : public IStandardizedEventLayer {};

}
