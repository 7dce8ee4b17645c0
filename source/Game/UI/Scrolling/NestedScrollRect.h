#pragma once

#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {

// The base of scroll views inside something else that can be dragged. A drag across the scroll view's own direction is
// passed on to the outer object.
class InnerScrollView : public ScrollView {
public:
    void OnBeginDrag(PointerEvent &event) override;
    void OnDrag(PointerEvent &event) override;
    void OnEndDrag(PointerEvent &event) override;

    static void Describe(TypeDescription<InnerScrollView> type);

protected:
    // The outer object. If null, the scroll view handles every drag itself.
    virtual IDragHandler *Outer() const = 0;

private:
    IDragHandler *Receiver() const { return routeToParent ? Outer() : nullptr; }

    bool routeToParent = false;
};

// A scroll view within another scroll view, to which it passes drags across its own direction.
class NestedScrollRect final : public InnerScrollView {
public:
    void OnPotentialDrag(PointerEvent &event) override;

    static void Describe(TypeDescription<NestedScrollRect> type);

protected:
    void OnStart() override;
    IDragHandler *Outer() const override { return parentScrollRect.Get(); }

private:
    // The outer scroll view; if null, the nearest one above in the hierarchy.
    Ref<ScrollView> parentScrollRect;
};

}
