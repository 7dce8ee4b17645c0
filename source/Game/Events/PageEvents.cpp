#include "Game/Events/PageEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(MakeMapPage, "Tarrowby.MakeMapPage")
DESCRIBED_TYPE(ReturnToMapPage, "Tarrowby.ReturnToMapPage")

}
