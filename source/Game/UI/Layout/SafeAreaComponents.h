#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/RectTransform.h"

// Keep parts of a screen clear of rounded corners and cameras, or let them reach under those.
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

// Makes rectangles larger by the unsafe margin of the edge that their pivot lies on. The screen asks for that.
class ExpandBySafeArea final : public Component {
public:
    void ApplySafeArea();
    // Takes their present sizes for those without any margin.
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
