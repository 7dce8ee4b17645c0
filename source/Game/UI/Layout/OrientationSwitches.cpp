/*
 * Adjusts parts of the interface to portrait or landscape. OrientationOffsetSwitcher chooses
 * between two sets of margins, and ToggleScrollbar between two settings for showing scrollbars.
 * EditorCanvasScalarOrienter instead compares the orientation on every update with the one it saw
 * before, and acts only on a change: it notifies its listeners and then sets the canvas scaler's
 * reference resolution.
 */
#include "Game/UI/Layout/OrientationSwitches.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Canvas/Slider.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Norvex::OrientationDetector;

void OrientationOffsetSwitcher::SetOffsets() {
    if (!rectTransform)
        return;
    const bool isPortrait = OrientationDetector::CurrentOrientation() == OrientationDetector::Orientation::Portrait;
    // The four values are bound by position, not by name, so their order here must match that of
    // the offsets type. Whatever isn't portrait takes the landscape set.
    const auto [left, right, top, bottom] = isPortrait ? portraitOffsets : landscapeOffsets;
    rectTransform->SetOffsetMin({left, bottom});
    // The upper right corner is offset outwards by positive values. The signs are turned so that
    // all four settings are margins inwards: a right of 20 becomes an x of -20.
    rectTransform->SetOffsetMax({-right, -top});
}

// Kept before the first change, so that each later resolution is derived from the original one and
// repeated turns don't build on each other.
void EditorCanvasScalarOrienter::OnCreated() { startResolution = canvasScaler->ReferenceResolution(); }

void EditorCanvasScalarOrienter::OnUpdate() {
    const Orientation orientation = CurrentOrientation();
    // Stores the current orientation and compares the previous one in a single step, so that a
    // turn is handled once and not on each frame.
    if (std::exchange(priorOrientation, orientation) == orientation)
        return;
    // Listeners run before the scaler is changed, so they still find the old reference resolution
    // there.
    onOrientationChanged.Invoke(int32_t(orientation));
    const bool isTurned = orientation == Orientation::Landscape || startOrientation == Orientation::Landscape;
    canvasScaler->SetReferenceResolution(isTurned ? Vector2(startResolution.y, startResolution.x) : startResolution);
}

void ToggleScrollbar::ToggleOn(OrientationDetector::Orientation orientation) {
    if (scrollData.empty())
        return Console::Warning("No scroller data!");
    const bool isWanted = orientation == OrientationDetector::Orientation::Portrait ? portrait : landscape;
    // With webOnly, the bars are actively hidden on other platforms, even if the flag for this
    // orientation is set; they aren't just left as they were.
    SetBarsShown(isWanted && (!webOnly || Platform::IsWeb));
}

void ToggleScrollbar::SetBarsShown(bool areShown) {
    for (const ToggleScrollbarData &entry : scrollData) {
        // An entry counts only if it has both parts; an incomplete one is passed over and the rest
        // are still handled.
        if (!entry.scrollRect || !entry.scrollbar)
            continue;
        entry.scrollbar->Host()->SetActive(areShown);
        // A hidden bar is also detached from its scroll view, which then no longer drives it.
        // Showing it attaches it again.
        entry.scrollRect->SetVerticalScrollbar(areShown ? entry.scrollbar.Get() : nullptr);
    }
}

void OrientationOffsetSwitcher::Describe(TypeDescription<OrientationOffsetSwitcher> type) {
    type.Base<Component>()
        .Fields<&OrientationOffsetSwitcher::rectTransform, &OrientationOffsetSwitcher::portraitOffsets,
                &OrientationOffsetSwitcher::landscapeOffsets>()
        .Methods<&OrientationOffsetSwitcher::SetOffsets>();
}
void EditorCanvasScalarOrienter::Describe(TypeDescription<EditorCanvasScalarOrienter> type) {
    using Self = EditorCanvasScalarOrienter;
    // startResolution and priorOrientation are left out here, as both are filled in while the
    // component runs.
    type.Base<Component>().Fields<&Self::canvasScaler, &Self::startOrientation, &Self::onOrientationChanged>();
}
void ToggleScrollbarData::Describe(TypeDescription<ToggleScrollbarData> type) {
    type.Fields<&ToggleScrollbarData::name, &ToggleScrollbarData::scrollRect, &ToggleScrollbarData::scrollbar>();
}
void ToggleScrollbar::Describe(TypeDescription<ToggleScrollbar> type) {
    type.Base<Component>()
        .Fields<&ToggleScrollbar::landscape, &ToggleScrollbar::portrait, &ToggleScrollbar::webOnly,
                &ToggleScrollbar::scrollData>()
        .Methods<&ToggleScrollbar::ToggleOn, &ToggleScrollbar::ShowScrollBars, &ToggleScrollbar::HideScrollBars>();
}

DESCRIBED_TYPE(OrientationOffsetSwitcher, "Tarrowby.OrientationOffsetSwitcher")
DESCRIBED_TYPE(EditorCanvasScalarOrienter, "Tarrowby.EditorCanvasScalarOrienter")
DESCRIBED_TYPE(ToggleScrollbar, "Tarrowby.ToggleScrollbar")

}
