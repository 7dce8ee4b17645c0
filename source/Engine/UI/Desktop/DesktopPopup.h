#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Canvas/RectTransform.h"

namespace Norvex {

// A list of choices, a menu or the like that floats above everything. A click outside closes it.
class DesktopPopup final : public RectComponent, public IPointerDownHandler, public IScrollHandler {
public:
    Signal<DesktopPopup> Closed;

    // Shows a copy of the model above everything on the owner's canvas. The popup has the keyboard focus until it
    // closes; then the focus goes back to where it was.
    static DesktopPopup *Open(const SceneObject &model, const ComponentAccess &owner);
    // Returns the popup that was opened last, or null.
    static DesktopPopup *Topmost();
    static bool IsAnyOpen() { return Topmost() != nullptr; }

    RectTransform &Panel() const { return *panel; }
    // Adds another panel, a copy of this model. It closes together with the popup.
    RectTransform &AddPanel(const SceneObject &model);

    // Places a panel below the anchor, or above if there is more room; at least as wide as the anchor.
    void PlaceBelow(RectTransform &which, const RectTransform &anchor) const;
    // Places a panel to the right of the anchor, or else to the left.
    void PlaceBeside(RectTransform &which, const RectTransform &anchor) const;
    // Places a panel's upper left corner at a position on the screen, as far as there is room.
    void PlaceAt(RectTransform &which, const Vector2 &screen) const;

    void Close();

    void OnPointerDown(PointerEvent &event) override;
    // Keeps the mouse wheel from scrolling what is behind the popup.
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
