#pragma once

#include "Hostside/Canvas/RectTransform.h"

namespace Tarrowby {

// Places the rewards of an offer: up to five in a column; of more, the first stands alone above rows of two. The more
// there are, the smaller they get.
class DualOffersDynamicRewardsLayout final : public Component {
public:
    // Places the active elements.
    void RefreshLayout() const;

    static void Describe(TypeDescription<DualOffersDynamicRewardsLayout> type);

private:
    Ref<RectTransform> container;
    std::vector<Ref<RectTransform>> elements;
    float verticalSpacing = 100;
    float horizontalSpacing = 50;
    float minVerticalSpacing = 30;
    float baseScale = 1;
    float minScale = 0.7f;
    float padding = 20;
    // The rows fill at least this part of the height.
    float heightFillPercent = 0.75f;
};

}
