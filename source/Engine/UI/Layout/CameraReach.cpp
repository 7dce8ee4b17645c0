/*
 * Finds a camera whose depth range contains a position, and uses it to carry the position over to
 * a canvas: from the world to the screen with that camera, then back into the world with the
 * canvas's own.
 */
#include "Engine/UI/Layout/CameraReach.h"

#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Drawing/Camera.h"

#include <algorithm>

namespace Norvex {

const Hostside::Camera *CameraThatReaches(const Foundation::Vector3 &place) {
    using Hostside::Camera;
    const auto reaches = [&](const Camera *camera) {
        const float depth = camera->WorldToViewportPoint(place).z;
        // Only the depth counts, so a position beside the visible area is still reached.
        return depth >= camera->NearClip() && depth <= camera->FarClip();
    };
    const Camera *main = Camera::Main();
    const auto other = std::ranges::find_if(Camera::All(), reaches);
    // The main camera wins if it reaches the place, and is also the answer, possibly null, if no
    // camera does.
    return (main && reaches(main)) || other == Camera::All().end() ? main : *other;
}

Foundation::Vector3 PlaceOnCanvasOf(const Hostside::Component &component, const Foundation::Vector3 &place) {
    const Hostside::Camera *view = CameraThatReaches(place);
    const Hostside::Canvas *canvas = Hostside::Canvas::Of(component);
    if (!view || !canvas)
        return place;
    const Foundation::Vector3 seen = view->WorldToScreenPoint(place);
    const Hostside::Camera *own = canvas->WorldCamera();
    // For a canvas without a camera, the screen point itself is the result.
    return own ? own->ScreenToWorldPoint(seen) : seen;
}

}
