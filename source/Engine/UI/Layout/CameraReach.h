#pragma once

#include "Foundation/Geometry.h"

namespace Hostside {
class Camera;
class Component;
}

namespace Norvex {

// The map stands beyond the reach of the main camera, and has one of its own. The main one, if none reaches the place.
const Hostside::Camera *CameraThatReaches(const Foundation::Vector3 &place);

// Where the canvas of the component shows a place that another camera may see, such as one on the map.
Foundation::Vector3 PlaceOnCanvasOf(const Hostside::Component &component, const Foundation::Vector3 &place);

}
