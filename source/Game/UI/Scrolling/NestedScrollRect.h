#pragma once

#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {

// A scroll view within something else that is dragged: a drag that begins across its own way goes to that.
class InnerScrollView : public ScrollView {
public:
    void OnBeginDrag(PointerEvent &event) override;
    void OnDrag(PointerEvent &event) override;
    void OnEndDrag(PointerEvent &event) override;

    static void Describe(TypeDescription<InnerScrollView> type);

protected:
    // Without one it keeps every drag.
    virtual IDragHandler *Outer() const = 0;

private:
    IDragHandler *Receiver() const { return routeToParent ? Outer() : nullptr; }

    bool routeToParent = false;
};

// Within another scroll view.
class NestedScrollRect final : public InnerScrollView {
public:
    void OnPotentialDrag(PointerEvent &event) override;

    static void Describe(TypeDescription<NestedScrollRect> type);

protected:
    void OnStart() override;
    IDragHandler *Outer() const override { return parentScrollRect.Get(); }

private:
    // The nearest one above, if none is named.
    Ref<ScrollView> parentScrollRect;
};

}
