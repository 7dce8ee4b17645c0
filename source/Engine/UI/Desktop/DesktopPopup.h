#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Canvas/RectTransform.h"

namespace Norvex {

// Something that floats over everything for a while: a list of choices, a menu. A press beside it closes it.
class DesktopPopup final : public RectComponent, public IPointerDownHandler, public IScrollHandler {
public:
    Signal<DesktopPopup> Closed;

    // Shows a copy of the model over all that stands on the owner's canvas. The keyboard is its own until it closes;
    // then it goes back to whoever had it.
    static DesktopPopup *Open(const SceneObject &model, const ComponentAccess &owner);
    // The one that was opened last, or none.
    static DesktopPopup *Topmost();
    static bool IsAnyOpen() { return Topmost() != nullptr; }

    RectTransform &Panel() const { return *panel; }
    // Another copy, which stands beside the first one and goes with it.
    RectTransform &AddPanel(const SceneObject &model);

    // Below the rectangle, or above it where there is more room; at least as wide.
    void PlaceBelow(RectTransform &which, const RectTransform &anchor) const;
    // To its right, or else to its left.
    void PlaceBeside(RectTransform &which, const RectTransform &anchor) const;
    // With the upper left corner at a point of the screen, as far as there is room.
    void PlaceAt(RectTransform &which, const Vector2 &screen) const;

    void Close();

    void OnPointerDown(PointerEvent &event) override;
    // What lies behind must not move.
    void OnScroll(PointerEvent &) override {}

    static void Describe(TypeDescription<DesktopPopup> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Rect AreaOf(const RectTransform &rect) const;
    void Place(RectTransform &which, const Vector2 &upperLeft) const;

    Ref<RectTransform> panel;
    Ref<SceneObject> selectedBefore;
};

}
