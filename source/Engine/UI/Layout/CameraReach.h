#pragma once

#include "Foundation/Geometry.h"

namespace Hostside {
class Camera;
class Component;
}

namespace Norvex {

// Returns a camera that can see this position, or else the main one. The map is too far away for the main camera, and
// has its own.
const Hostside::Camera *CameraThatReaches(const Foundation::Vector3 &place);

// Converts a position that another camera may see, such as one on the map, to the same point on the component's canvas.
Foundation::Vector3 PlaceOnCanvasOf(const Hostside::Component &component, const Foundation::Vector3 &place);

}
