/*
 * Fits rectangles to the screen's safe area in two opposite ways: one class moves anchors inwards
 * to stay within it, the other adds the cut-off margin to a rectangle's size. Both remember the
 * last safe area to skip needless work. ExpandBySafeArea also relies on sizes saved before a
 * margin was added, and does not call its ApplySafeArea by itself.
 */
#include "Game/UI/Layout/SafeAreaComponents.h"

#include "Engine/UI/Layout/ScreenManager.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using Norvex::ScreenManager;

void SafeAreaAnchorBinder::Bind() {
    if (ScreenManager::SafeArea() != LastSafeArea)
        ApplySafeArea(ScreenManager::SafeArea());
}

void SafeAreaAnchorBinder::ApplySafeArea(const Rect &area) {
    const Vector2 screen = ScreenManager::Size();
    RectTransform &root = RequireRect(*Host());
    // Anchors are fractions of the screen: an area from 100 to 1900 on a height of 2000 gives 0.05
    // and 0.95.
    root.SetAnchorMin({area.XMin() / screen.x, area.YMin() / screen.y});
    root.SetAnchorMax({area.XMax() / screen.x, area.YMax() / screen.y});
    LastSafeArea = area;
}

void ExpandBySafeArea::CacheSizeDeltas() {
    originalSizeDeltas.clear();
    for (const Ref<RectTransform> &rect : expandingRectTransforms) {
        if (!rect)
            Console::Warning("Missing or null in m_ExpandingRectTransforms: " + Name());
        // A null entry gets a zero size, which keeps the indexes of the two lists in step.
        originalSizeDeltas.push_back(rect ? rect->SizeDelta() : Vector2());
    }
}

void ExpandBySafeArea::ApplySafeArea() {
    const Rect safe = ScreenManager::SafeArea();
    if (!fullScreenRectTransform || (safe == lastSafeArea && fullScreenRectTransform->Size() == lastDimension))
        return;
    // Sizes saved after a margin was added would count that margin twice, so they are not saved
    // again while the number of rectangles stays the same.
    if (originalSizeDeltas.size() != expandingRectTransforms.size())
        CacheSizeDeltas();
    const Vector2 screen = ScreenManager::Size();
    if (screen.x < 1 || screen.y < 1)
        return;

    // Stored only after the check of the screen's size, so that a call made too early does not
    // make a later one return at once.
    lastSafeArea = safe;
    lastDimension = fullScreenRectTransform->Size();
    const auto marginAt = [](float pivot, float low, float high) { return pivot == 0 ? low : pivot == 1 ? high : 0; };
    for (size_t i = 0; i < expandingRectTransforms.size(); ++i) {
        RectTransform *rect = expandingRectTransforms[i].Get();
        if (!rect)
            continue;
        const Vector2 margin(marginAt(rect->Pivot().x, safe.XMin(), screen.x - safe.XMax()),
                             marginAt(rect->Pivot().y, safe.YMin(), screen.y - safe.YMax()));
        // Converts pixels to canvas units: on a screen 1000 pixels wide with a full-screen
        // rectangle 500 wide, a margin of 100 adds 50. Starting from the saved size keeps repeated
        // calls from adding up.
        rect->SetSizeDelta(originalSizeDeltas[i] + margin * (lastDimension.x / screen.x));
    }
}

void SafeAreaAnchorBinder::Describe(TypeDescription<SafeAreaAnchorBinder> type) {
    type.Base<Norvex::AbstractBindableComponent>();
}
void ExpandBySafeArea::Describe(TypeDescription<ExpandBySafeArea> type) {
    type.Base<Component>()
        .Fields<&ExpandBySafeArea::fullScreenRectTransform, &ExpandBySafeArea::expandingRectTransforms>()
        .Methods<&ExpandBySafeArea::ApplySafeArea, &ExpandBySafeArea::CacheSizeDeltas>();
}

DESCRIBED_TYPE(SafeAreaAnchorBinder, "Tarrowby.SafeAreaAnchorBinder")
DESCRIBED_TYPE(ExpandBySafeArea, "Tarrowby.ExpandBySafeArea")

}
