/*
 * Arranges reward elements around the middle of a container. RefreshLayout gathers the active
 * elements, picks a scale and a spacing from their number and the room, stretches the spacing if
 * too little height is filled, and then places the rows from top to bottom. It keeps no state
 * between calls, so it has to be called again whenever elements are switched on or off.
 */
#include "Game/LiveEvents/TwoOffers/DualOffersDynamicRewardsLayout.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

#include <numeric>

namespace Tarrowby {

void DualOffersDynamicRewardsLayout::RefreshLayout() const {
    constexpr size_t longestColumn = 5;
    constexpr Vector2 middle{0.5f, 0.5f};

    std::vector<RectTransform *> active;
    for (const Ref<RectTransform> &element : elements)
        if (element && element->Host()->IsActiveSelf())
            active.push_back(element.Get());
    // Also protects the calculations below, which divide by count and subtract one from it.
    if (!container || active.empty())
        return;
    // With the pivot and both anchors in the middle, the position (0, 0) centres an element in its
    // parent.
    for (RectTransform *element : active) {
        element->SetPivot(middle);
        element->SetAnchorMin(middle);
        element->SetAnchorMax(middle);
    }

    const size_t count = active.size();
    const Vector2 room = container->Size() - Vector2::Filled(2 * padding);
    const float height =
        std::accumulate(active.begin(), active.end(), 0.f,
                        [](float sum, const RectTransform *element) { return sum + element->Height(); }) /
        float(count);
    const bool isColumn = count <= longestColumn;
    // Six elements take 6 / 2 + 1 = 4 rows of 1, 2, 2 and 1; seven also take 4, of 1, 2, 2 and 2.
    const size_t rows = isColumn ? count : count / 2 + 1;
    const auto gaps = float(rows - 1);

    // With the default scales, one element gets 1, three get 0.85, and five or more get 0.7.
    float scale = std::lerp(baseScale, minScale, std::min(float(count - 1) * 0.25f, 1.f));
    float spacing = scale * verticalSpacing;
    if (isColumn) {
        const float needed = spacing * gaps + scale * height * float(count);
        if (needed > room.y) {
            // Scale and spacing shrink by the same factor, so the column then fits exactly, even
            // if the scale drops below minScale. If 1000 is needed and 800 is there, both are
            // multiplied by 0.8.
            scale *= room.y / needed;
            spacing = scale * verticalSpacing;
        }
    } else if (spacing * gaps > room.y) {
        spacing = std::max(room.y / gaps, minVerticalSpacing);
    }
    const float rowHeight = scale * height;
    const auto filled = [&] { return spacing * gaps + rowHeight * float(rows); };
    // A single row has no gaps to widen, and gaps would be a divisor of zero. With a room of 800,
    // a fill of 0.75 and 400 filled, two gaps grow by 100 each.
    if (rows >= 2 && room.y * heightFillPercent > filled())
        spacing += (room.y * heightFillPercent - filled()) / gaps;

    // The middle of the top row. For a filled height of 500 and rows of 100, y starts at 200 and
    // the last row ends up at -200.
    float y = (filled() - rowHeight) / 2;
    for (size_t i = 0; i < count; y -= rowHeight + spacing) {
        const bool isPair = !isColumn && i > 0 && i + 1 < count;
        float x = 0;
        if (isPair) {
            const float width = active[i]->Width() * scale;
            // Half the distance between the pair's middles. A scaled width of 200 and a gap of 50
            // give x = 125. In a narrow room the gap is at most half of what the two widths leave
            // over.
            x = (width + std::min(horizontalSpacing, (room.x - width * 2) / 2)) / 2;
            active[i++]->SetAnchoredPosition({-x, y});
        }
        active[i++]->SetAnchoredPosition({x, y});
    }
    for (RectTransform *element : active)
        element->SetLocalScale(Vector3::Filled(scale));
}

void DualOffersDynamicRewardsLayout::Describe(TypeDescription<DualOffersDynamicRewardsLayout> type) {
    using Self = DualOffersDynamicRewardsLayout;
    type.Base<Component>()
        .Fields<&Self::container, &Self::elements, &Self::verticalSpacing, &Self::horizontalSpacing,
                &Self::minVerticalSpacing, &Self::baseScale, &Self::minScale, &Self::padding,
                &Self::heightFillPercent>();
}
DESCRIBED_TYPE(DualOffersDynamicRewardsLayout, "Tarrowby.DualOffersDynamicRewardsLayout")

}
