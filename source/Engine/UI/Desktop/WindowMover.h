#pragma once

#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Canvas/RectTransform.h"

namespace Norvex {

// Lets the user drag a window, which stays within its parent. Must be on the window's title bar.
class WindowMover final : public RectComponent, public IDragHandler {
public:
    void OnPotentialDrag(PointerEvent &event) override;
    void OnDrag(PointerEvent &event) override;

    static void Describe(TypeDescription<WindowMover> type);

private:
    Ref<RectTransform> window;
    // The vector from the window's pivot to the pointer.
    Vector2 grip;
};

}
