#pragma once

#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {

// A list with a tall header that scrolls away, and a low header that replaces it. If the player lets go between the
// two, the list scrolls on to one of them. The headers and the content must be anchored to the top.
class CollapsableHeaderScrollRect final : public ScrollView, public IPointerDownHandler, public IPointerUpHandler {
public:
    // The scroll distance from which only the low header is visible.
    float HeaderOffset() const { return header->Height() - headerCollapsed->Height(); }
    // Towards the top of the list.
    bool MovingUp() const { return Velocity().y < 0; }
    bool NeedsToSnap() const { return Scrolled() > 0 && Scrolled() < HeaderOffset(); }
    float GetSnapTarget() const { return MovingUp() ? 0 : HeaderOffset(); }

    // Scrolls smoothly to the beginning. ResetToBeginning jumps there.
    void ScrollToBeginning();
    void ResetToBeginning();

    void OnPointerDown(PointerEvent &event) override { Hold(); }
    void OnBeginDrag(PointerEvent &event) override;
    void OnDrag(PointerEvent &event) override;
    void OnEndDrag(PointerEvent &event) override;
    void OnPointerUp(PointerEvent &event) override;
    void OnScroll(PointerEvent &event) override;

    static void Describe(TypeDescription<CollapsableHeaderScrollRect> type);

protected:
    void OnLateUpdate() override;

private:
    float Scrolled() const { return Content()->AnchoredPosition().y; }
    void StopAt(float scrolled);
    void Hold();
    void PlaceHeaders();

    Ref<RectTransform> header;
    Ref<RectTransform> headerCollapsed;
    Ref<CanvasGroup> headerCollapsedCg;
    float snapSpeed = 10;

    bool isHeld = false;
    // The scroll position that the content approaches until the next touch.
    std::optional<float> snapTarget;
};

}
