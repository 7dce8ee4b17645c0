/*
 * Drags a window by a grip: OnPotentialDrag stores where the pointer holds the window, and OnDrag
 * keeps that distance while it limits the window to its parent. Both work in the parent's local
 * space, so OnPotentialDrag has to run before the first OnDrag.
 */
#include "Engine/UI/Desktop/WindowMover.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace Norvex {

void WindowMover::Describe(TypeDescription<WindowMover> type) {
    type.Base<RectComponent>().Fields<&WindowMover::window>();
}
DESCRIBED_TYPE(WindowMover, "Norvex.WindowMover")

void WindowMover::OnPotentialDrag(PointerEvent &event) {
    const RectTransform *room = window ? window->ParentRect() : nullptr;
    const auto pointer = room ? room->ScreenToLocal(event.position, event.PressCamera()) : std::nullopt;
    // OnDrag uses the window and its parent without a check, so no drag may start unless both were
    // found here.
    event.isDragging = pointer && event.button == PointerButton::Left;
    if (pointer)
        grip = *pointer - window->LocalPosition().XY();
}

void WindowMover::OnDrag(PointerEvent &event) {
    const RectTransform &room = *window->ParentRect();
    const auto pointer = room.ScreenToLocal(event.position, event.PressCamera());
    if (!pointer)
        return;
    // Both rects are relative to their own pivot. With a room from -500 to 500 and a window from
    // -100 to 100, x may run from -400 to 400.
    const Rect inside = room.Rect(), own = window->Rect();
    // Like std::clamp, but returns `least` if it exceeds `most`: then the window is larger than the room.
    const auto within = [](float place, float least, float most) { return std::max(std::min(place, most), least); };
    const Vector2 wanted = *pointer - grip;
    const Vector2 placed(within(wanted.x, inside.x - own.x, inside.XMax() - own.XMax()),
                         within(wanted.y, inside.y - own.y, inside.YMax() - own.YMax()));
    // Anchored and local position differ by an offset that depends on the anchors, so only the
    // difference is added.
    window->SetAnchoredPosition(window->AnchoredPosition() + placed - window->LocalPosition().XY());
}

}
