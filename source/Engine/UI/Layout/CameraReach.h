#pragma once

#include "Foundation/Geometry.h"

namespace Hostside {
class Camera;
}

namespace Norvex {

// The map stands beyond the reach of the main camera, and has one of its own. The main one, if none reaches the place.
const Hostside::Camera *CameraThatReaches(const Foundation::Vector3 &place);

}
