#pragma once

#include "Hostside/Canvas/LayoutGroup.h"

namespace Norvex {

enum class PaddingAlignmentType : int32_t { Width, Height };

// Pads two opposite sides of a layout group by a percentage of its parent's size. The result is rounded to a multiple
// of half of refPaddingPortrait or refPaddingLandscape. The group's owner calls SetUpPadding after filling it.
class ScrollAlignment final : public Component {
public:
    void SetUpPadding();
    void AlignWidthUsingPadding();
    void AlignHeightUsingPadding();

    static void Describe(TypeDescription<ScrollAlignment> type);

private:
    struct refPaddingHolder {
        int32_t refPaddingPortrait = 0;
        float portraitPercentage = 0;
        int32_t refPaddingLandscape = 0;
        float landscapePercentage = 0;

        static void Describe(TypeDescription<refPaddingHolder> type);
    };

    int32_t PaddingFor(float parentLength) const;

    PaddingAlignmentType AlignmentType = PaddingAlignmentType::Width;
    Ref<LayoutGroup> layoutGroup;
    Ref<RectTransform> parentTransform;
    refPaddingHolder refPaddingValues;
};

}
