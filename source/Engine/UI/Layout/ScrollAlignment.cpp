/*
 * Turns a share of the parent's width or height into equal padding on two opposite sides of the
 * layout group. AlignmentType chooses the axis, and the detected orientation chooses which
 * percentage and step are used.
 */
#include "Engine/UI/Layout/ScrollAlignment.h"

#include "Engine/UI/Layout/OrientationComponents.h"
#include "Foundation/Describe.h"

namespace Norvex {

void ScrollAlignment::SetUpPadding() {
    if (AlignmentType == PaddingAlignmentType::Width)
        AlignWidthUsingPadding();
    else if (AlignmentType == PaddingAlignmentType::Height)
        AlignHeightUsingPadding();
}

void ScrollAlignment::AlignWidthUsingPadding() {
    const int32_t padding = PaddingFor(parentTransform->Width());
    // SetPadding gets a whole new value, so top and bottom fall back to their defaults.
    layoutGroup->SetPadding({.left = padding, .right = padding});
}

void ScrollAlignment::AlignHeightUsingPadding() {
    const int32_t padding = PaddingFor(parentTransform->Height());
    layoutGroup->SetPadding({.top = padding, .bottom = padding});
}

int32_t ScrollAlignment::PaddingFor(float parentLength) const {
    const bool isPortrait = OrientationDetector::CurrentOrientation() == OrientationDetector::Orientation::Portrait;
    const auto refPadding =
        float(isPortrait ? refPaddingValues.refPaddingPortrait : refPaddingValues.refPaddingLandscape);
    const float percentage = isPortrait ? refPaddingValues.portraitPercentage : refPaddingValues.landscapePercentage;
    // Without a step, the division below would have no finite result to convert, so there is no
    // padding.
    if (refPadding == 0)
        return 0;
    // Counts in half steps. With a parent of 1080, 5 % and a refPadding of 40, 2 * 54 / 40 = 2.7
    // becomes 3 half steps, so the padding is 60. An odd refPadding loses its fraction: one half
    // step of 15 gives 7.
    const float halfSteps = std::round(2 * (percentage / 100) * parentLength / refPadding);
    return Math::TruncateToInt(halfSteps * 0.5f * refPadding);
}

void ScrollAlignment::refPaddingHolder::Describe(TypeDescription<refPaddingHolder> type) {
    type.Fields<&refPaddingHolder::refPaddingPortrait, &refPaddingHolder::portraitPercentage,
                &refPaddingHolder::refPaddingLandscape, &refPaddingHolder::landscapePercentage>();
}
void ScrollAlignment::Describe(TypeDescription<ScrollAlignment> type) {
    type.Base<Component>()
        .Fields<&ScrollAlignment::AlignmentType, &ScrollAlignment::layoutGroup, &ScrollAlignment::parentTransform,
                &ScrollAlignment::refPaddingValues>()
        .Methods<&ScrollAlignment::SetUpPadding>();
}

DESCRIBED_ENUM(PaddingAlignmentType, "Norvex.PaddingAlignmentType", {"Width", PaddingAlignmentType::Width},
               {"Height", PaddingAlignmentType::Height})
DESCRIBED_TYPE(ScrollAlignment, "Norvex.ScrollAlignment")

}
