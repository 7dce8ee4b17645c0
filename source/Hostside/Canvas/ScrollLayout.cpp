/*
 * Gives the first child the full width and at least the height of the rectangle, and lets it
 * scroll only when its preferred height exceeds the room by one unit or more.
 */
#include "Hostside/Canvas/ScrollLayout.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Scene/SceneObject.h"

#include <algorithm>

namespace Hostside {

void ScrollLayout::Describe(TypeDescription<ScrollLayout> type) {
    type.Base<LayoutGroup>().Fields<&ScrollLayout::hint>();
}
DESCRIBED_TYPE(ScrollLayout, "Hostside.ScrollLayout")

LayoutLength ScrollLayout::Measure(Axis axis) {
    return {0, Children().empty() ? 0 : Layout::LengthOf(*Children().front(), axis).preferred, -1};
}

void ScrollLayout::ArrangeLayout(Axis axis) {
    if (Children().empty())
        return;
    RectTransform &page = *Children().front();
    const float room = Along(GetRectTransform()->Size(), axis);
    if (axis == Axis::Horizontal)
        return Place(page, axis, 0, room);

    // With a preferred height of 500 and room for 300, 200 is hidden: a child scrolled by 250 is
    // placed at -200 with a length of 500. The current scroll is read back from the child, so a
    // new layout keeps it. An excess below 1 doesn't count as scrolling.
    const float hidden = std::max(Length(axis).preferred - room, 0.0f);
    const bool scrolls = hidden >= 1;
    const float scrolled = page.AnchoredPosition().y + page.Height() * (1 - page.Pivot().y);
    Place(page, axis, scrolls ? -std::clamp(scrolled, 0.0f, hidden) : 0, room + hidden);
    SetScrolling(scrolls);
}

void ScrollLayout::SetScrolling(bool scrolls) {
    if (ScrollView *view = GetComponent<ScrollView>())
        view->SetEnabled(scrolls);
    if (RectMask *mask = GetComponent<RectMask>())
        mask->SetEnabled(scrolls);
    if (hint)
        hint->SetActive(scrolls);
}

}
