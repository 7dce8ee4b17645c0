#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/RectTransform.h"

// Components that keep elements of a screen clear of rounded corners and cameras, or extend elements below these.
namespace Tarrowby {

// Anchors its rectangle to the safe area whenever its screen is shown.
class SafeAreaAnchorBinder final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override { LastSafeArea = {}; }
    // In pixels.
    void ApplySafeArea(const Rect &area);

    static void Describe(TypeDescription<SafeAreaAnchorBinder> type);

private:
    Rect LastSafeArea;
};

// Enlarges rectangles at the screen's edges by the margin that the safe area leaves there. A rectangle's pivot, 0 or 1,
// tells at which edge it lies.
class ExpandBySafeArea final : public Component {
public:
    void ApplySafeArea();
    // Saves the rectangles' current sizes as their sizes without a margin.
    void CacheSizeDeltas();

    static void Describe(TypeDescription<ExpandBySafeArea> type);

private:
    Ref<RectTransform> fullScreenRectTransform;
    std::vector<Ref<RectTransform>> expandingRectTransforms;

    std::vector<Vector2> originalSizeDeltas;
    Vector2 lastDimension;
    Rect lastSafeArea;
};

}
