/*
 * Adapts layout groups to the rectangles around them. CenterLayoutPadding turns the parent's
 * length and the lengths of the outermost items and caps into a leading and a trailing padding,
 * along one axis. PassThroughLayoutGroup works the other way: it holds no arrangement of its own,
 * but derives a length from a group elsewhere and asks for another layout pass when that length
 * has changed.
 */
#include "Game/UI/Layout/GroupAdapters.h"

#include "Engine/Utilities/Extensions.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// A configured size wins over the real one. With 0, a missing item or cap yields 0, because the
// cast of a null pointer is null again.
float CenterLayoutPadding::LengthOf(const Transform *item, float given) const {
    const auto *rect = dynamic_cast<const RectTransform *>(item);
    return given == 0 && rect ? Along(rect->Size(), axis) : given;
}

void CenterLayoutPadding::CenterPadding() {
    if (!parent || !layoutGroup || layoutGroup->GetTransform()->Children().empty())
        return;
    const std::vector<Transform *> &items = layoutGroup->GetTransform()->Children();
    // Caps are children of the group too, so they are stepped over: with a startCap the first item
    // has index 1, and with an endCap the last one is the second from the end.
    float first = LengthOf(Norvex::Extensions::TryGet(items, startCap ? 1 : 0), itemSize);
    float last = LengthOf(Norvex::Extensions::TryGet(items, std::ssize(items) - (endCap ? 2 : 1)), itemSize);
    if (reverseOrder)
        std::swap(first, last);

    // With a room of 500, a first item of 100 and a startCap of 40, the padding is (500 - 100) / 2
    // - 40 = 160. Padding and cap then take up 200, which puts the item's middle at 250 if the
    // group has no spacing.
    const float room = Along(parent->Size(), axis);
    const bool isUpright = axis == RectTransform::Axis::Vertical;
    LayoutPadding padding = layoutGroup->Padding();
    (isUpright ? padding.top : padding.left) =
        Math::RoundToInt((room - first) / 2 - LengthOf(startCap.Get(), startCapSize));
    (isUpright ? padding.bottom : padding.right) =
        Math::RoundToInt((room - last) / 2 - LengthOf(endCap.Get(), endCapSize));
    // A change of size leads back into CenterPadding, so an unchanged padding isn't set again.
    if (padding != layoutGroup->Padding())
        layoutGroup->SetPadding(padding);
}

LayoutLength PassThroughLayoutGroup::Length(RectTransform::Axis axis) const {
    if (!layoutGroup)
        return {0, 0, 0};
    const LayoutLength inner = layoutGroup->Length(axis);
    // The least size is compared with the padded length: 80 plus a padding of 20 is raised to a
    // least size of 120, not to 140.
    const float least = Along(Vector2(minimumWidth, minimumHeight), axis);
    const float padding = Along(Vector2(paddingLeft + paddingRight, paddingTop + paddingBottom), axis);
    return {std::max(least, inner.minimum + padding), std::max(least, inner.preferred + padding),
            inner.flexible + padding};
}

// The size that this component gets may change the group's size again, so the layout is repeated until the size stays
// the same.
void PassThroughLayoutGroup::MeasureLayout(RectTransform::Axis axis) {
    const float preferred = Length(axis).preferred;
    // The exchange stores the new length even if no rebuild follows. Each axis has its own
    // remembered value, so a change of width doesn't hide one of height.
    if (std::exchange(Along(lastPreferred, axis), preferred) != preferred)
        Layout::MarkForRebuild(GetRectTransform());
}

void CenterLayoutPadding::Describe(TypeDescription<CenterLayoutPadding> type) {
    using Self = CenterLayoutPadding;
    type.Base<Component>()
        .Fields<&Self::parent, &Self::layoutGroup, &Self::startCap, &Self::endCap, &Self::reverseOrder, &Self::axis,
                &Self::itemSize, &Self::startCapSize, &Self::endCapSize>()
        .Methods<&Self::RefreshPaddingForCentering>();
}
void PassThroughLayoutGroup::Describe(TypeDescription<PassThroughLayoutGroup> type) {
    using Self = PassThroughLayoutGroup;
    type.Base<RectComponent>()
        .Fields<&Self::layoutGroup, &Self::minimumWidth, &Self::minimumHeight, &Self::paddingLeft, &Self::paddingRight,
                &Self::paddingTop, &Self::paddingBottom>();
}

DESCRIBED_TYPE(CenterLayoutPadding, "Tarrowby.CenterLayoutPadding")
DESCRIBED_TYPE(PassThroughLayoutGroup, "Tarrowby.PassThroughLayoutGroup")

}
