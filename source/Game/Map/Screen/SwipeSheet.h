#pragma once

#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// Lies over the island so that a swipe turns the page, and hands each tap on to what lies below.
class SwipeSheet final : public Component,
                         public IPointerDownHandler,
                         public IPointerUpHandler,
                         public IPointerClickHandler {
public:
    void OnPointerDown(PointerEvent &event) override;
    void OnPointerUp(PointerEvent &event) override;
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<SwipeSheet> type);

private:
    SceneObject *FindBelow(const Vector2 &screen) const;

    // The object below the sheet where the finger went down.
    Ref<SceneObject> touched;
};

}
