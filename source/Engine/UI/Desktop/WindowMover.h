#pragma once

#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Canvas/RectTransform.h"

namespace Norvex {

// On the head of a window: the window is dragged by it, and stays within its parent.
class WindowMover final : public RectComponent, public IDragHandler {
public:
    void OnPotentialDrag(PointerEvent &event) override;
    void OnDrag(PointerEvent &event) override;

    static void Describe(TypeDescription<WindowMover> type);

private:
    Ref<RectTransform> window;
    // From its pivot to the pointer.
    Vector2 grip;
};

}
