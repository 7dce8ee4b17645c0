/*
 * Lays out a list's items in rows along one axis and keeps views for just a range of them. SetData
 * and AddData fill data, then CalculateSizes walks it with a cursor and writes places, which holds
 * one entry per item at the same index. OnContainerScrolled searches places for the range in the
 * viewport and moves the window to it. The window gets views from GetScrollObject and gives them
 * up through ReleaseScrollObject, both backed by the pool. New items therefore have no views until
 * the next scroll call.
 */
#include "Game/UI/Lists/PooledSingleAxisLayoutContainerV2.h"

#include "Game/Events/ListEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

static TypedLogger &ListLogger() { return Services::GetLogger<PooledSingleAxisLayoutContainerV2>(); }

PooledSingleAxisLayoutContainerV2::PooledSingleAxisLayoutContainerV2()
    : scrollObjectPool([this](SceneObject &prototype) { return Allocate(prototype); }),
      window([this](int index, int) { return GetScrollObject(index); },
             [this](ScrollObjectV2 &view) { ReleaseScrollObject(view); }) {}

void PooledSingleAxisLayoutContainerV2::OnCreated() {
    RectTransform &rect = *GetRectTransform();
    Vector2 min = rect.AnchorMin(), max = rect.AnchorMax();
    // Both anchors meet at the top or left in the growing direction, so that the size delta there
    // equals the size; OnContainerScrolled reads the list's length from it. The other axis keeps
    // its anchors and can still stretch with the parent.
    Along(min, Growing()) = Along(max, Growing()) = Along(ScrollObjectV2::TopLeft, Growing());
    rect.SetAnchorMin(min);
    rect.SetAnchorMax(max);
}

void PooledSingleAxisLayoutContainerV2::OnDestroyed() { Cleanup(true, true); }

// --- Items ---

void PooledSingleAxisLayoutContainerV2::SetData(const TemplateMapping &templateMapping,
                                                std::vector<ListItem> scrollObjData, bool destroyPooledObjects,
                                                bool quietUpdate) {
    if (!quietUpdate) {
        // Cleanup also empties the template map, so the new one must be assigned after it.
        Cleanup(destroyPooledObjects, true);
        templateDictionary = templateMapping;
    }
    const size_t countBefore = std::exchange(data, std::move(scrollObjData)).size();
    CalculateSizes(0);
    if (quietUpdate && data.size() != countBefore)
        ReApplySizes();
}

void PooledSingleAxisLayoutContainerV2::AddData(const std::vector<ListItem> &additionalData) {
    data.insert(data.end(), additionalData.begin(), additionalData.end());
    // Count is the number of places, which hasn't grown yet, so without centred rows just the new
    // items are checked and laid out.
    CalculateSizes(Count());
    ReApplySizes();
}

void PooledSingleAxisLayoutContainerV2::Cleanup(bool destroyScrollObjects, bool clearData) {
    ClearScrollerAndReleaseAllScrollObjects(destroyScrollObjects);
    if (!clearData)
        return;
    places.clear();
    data.clear();
    templateDictionary.clear();
}

void PooledSingleAxisLayoutContainerV2::ClearScrollerAndReleaseAllScrollObjects(bool destroyObjects) {
    window.Clear();
    if (!destroyObjects)
        return;
    // Includes the views that lie idle in the pool, so that they also drop their items before the
    // pool destroys them.
    for (const Ref<ScrollObjectV2> &view : std::exchange(allViews, {}))
        if (view)
            view->CleanupForDestroy();
    scrollObjectPool.DestroyAll();
}

// --- Layout ---

void PooledSingleAxisLayoutContainerV2::SetVerticalPadding(int top, int bottom) {
    padding.top = top;
    padding.bottom = bottom;
}

void PooledSingleAxisLayoutContainerV2::CalculateSizes(int recalculateFrom) {
    // Lists with centred rows are laid out from the first item on, since CenterRows shifts every row, even one that is
    // centred already.
    places.resize(centerExpandVerticallyElements ? 0 : size_t(std::clamp(recalculateFrom, 0, Count())));
    // Items that keep their places were checked earlier, so the check starts behind them. It must
    // precede the layout, as dropping an item moves the later ones to lower indices.
    DropItemsWithoutTemplate(Count());
    // The code below reads the last place, so an empty list has to return here.
    if (data.empty()) {
        window.Clear();
        GetRectTransform()->SetSize(Growing(), hidePaddingWhenEmpty ? 0 : padding.Of(Growing()));
        return;
    }
    Cursor cursor = CursorAtEnd();
    while (places.size() < data.size())
        Append(templateDictionary[data[places.size()]->TemplateType()]->GetSize(), cursor);
    if (centerExpandVerticallyElements)
        CenterRows();
    SetLength(EndOf(Count() - 1) + PaddingAfter(Growing()));
}

void PooledSingleAxisLayoutContainerV2::DropItemsWithoutTemplate(int from) {
    const auto hasNone = [this](const ListItem &item) {
        const auto found = templateDictionary.find(item->TemplateType());
        if (found != templateDictionary.end() && found->second)
            return false;
        ListLogger().Error("Template Mapping is missing for data whose scroll object type is {0}",
                           NameOf(item->TemplateType()));
        return true;
    };
    data.erase(std::remove_if(data.begin() + from, data.end(), hasNone), data.end());
}

// Rebuilds the cursor from the last row, so that added items continue that row. Its end is the
// furthest end of all its items, as a longer item may stand before the last one.
auto PooledSingleAxisLayoutContainerV2::CursorAtEnd() const -> Cursor {
    if (places.empty())
        return {padding.Before(Growing()), padding.Before(Growing()), padding.Before(Cross())};
    const int last = Count() - 1;
    Cursor cursor{StartOf(last), 0, Along(places.back().start + places.back().size + spacing, Cross())};
    for (int index = FirstOfRow(last); index <= last; ++index)
        cursor.rowEnd = std::max(cursor.rowEnd, EndOf(index));
    return cursor;
}

// Places one item and moves the cursor on. In a vertical list 320 wide, with no padding and a
// spacing of 10, items of 100 by 50 start at 0, 110 and 220 across. The cursor then stands at 330,
// past the edge, so the next row starts at 50 + 10 = 60.
void PooledSingleAxisLayoutContainerV2::Append(Vector2 size, Cursor &cursor) {
    const float crossStart = padding.Before(Cross());
    const auto wrap = [&] { cursor = {cursor.rowEnd + Along(spacing, Growing()), cursor.rowEnd, crossStart}; };
    // Refers into size, so a breadth filled in here is also stored in the place, where Place and
    // CursorAtEnd read it.
    float &breadth = Along(size, Cross());
    if (breadth <= 0)
        breadth = std::max(CrossEnd() - crossStart, 0.0f);

    // An item too broad for the list still goes at the start of a row. Without the first test it
    // would wrap there too and leave an extra gap.
    if (cursor.cross > crossStart && cursor.cross + breadth > CrossEnd())
        wrap();
    places.push_back(
        {expandVertically ? Vector2(cursor.cross, cursor.rowStart) : Vector2(cursor.rowStart, cursor.cross), size});
    cursor.cross += breadth + Along(spacing, Cross());
    cursor.rowEnd = std::max(cursor.rowEnd, cursor.rowStart + Along(size, Growing()));
    if (cursor.cross >= CrossEnd())
        wrap();
}

void PooledSingleAxisLayoutContainerV2::CenterRows() {
    // Works backwards; after the inner loop, last is the final item of the row before. The shift
    // leaves the starts in the growing direction alone, so FirstOfRow still finds the rows.
    for (int last = Count() - 1; last >= 0;) {
        const int first = FirstOfRow(last);
        const ItemPlace &outermost = places[size_t(last)];
        const float shift = (CrossEnd() - Along(outermost.start + outermost.size + spacing, Cross())) / 2;
        for (; last >= first; --last)
            Along(places[size_t(last)].start, Cross()) += shift;
    }
}

void PooledSingleAxisLayoutContainerV2::SetLength(float length) {
    GetRectTransform()->SetSize(Growing(), length);
    if (layoutElement)
        layoutElement->SetLength(RectTransform::Axis::Vertical, {length, length, length});
}

void PooledSingleAxisLayoutContainerV2::ReApplySizes() {
    // After a quiet update with fewer items the window can reach past the end of places, hence the
    // second limit.
    for (int index = window.First(); index <= window.Last() && index < Count(); ++index)
        if (ScrollObjectV2 *view = window.At(index))
            Place(*view, index);
}

// The item's coordinate is a positive distance from the pivot, even in a vertical list, where
// Place negates it. An index out of range gives the list's own position.
Vector3 PooledSingleAxisLayoutContainerV2::GetLocalPositionForIndex(int index, bool centered) const {
    Vector3 position = GetTransform()->LocalPosition();
    if (index >= 0 && index < Count())
        (expandVertically ? position.y : position.x) = centered ? (StartOf(index) + EndOf(index)) / 2 : StartOf(index);
    return position;
}

Vector3 PooledSingleAxisLayoutContainerV2::GetWorldPositionForIndex(int index, bool centered) const {
    return GetWorldPositionFor(GetLocalPositionForIndex(index, centered));
}

Vector3 PooledSingleAxisLayoutContainerV2::GetWorldPositionFor(const Vector3 &localPosition) const {
    return GetTransform()->TransformPoint(localPosition);
}

// --- Scrolling ---

void PooledSingleAxisLayoutContainerV2::OnContainerScrolled(const Vector2 &contentStartPos,
                                                            const Vector2 &contentEndPos, const Vector2 &velocity,
                                                            bool forceRefresh) {
    if (places.empty() || (staticLoadContents && !forceRefresh))
        return;
    const float start = Along(contentStartPos, Growing());
    const float end = Along(contentEndPos, Growing());
    const float length = Along(GetRectTransform()->SizeDelta(), Growing());
    if (start > length - PaddingAfter(Growing()) || end < padding.Before(Growing()))
        return OnContainerNotVisible();

    // If no item is in sight, first and last are both -1, and the window gets the empty range from
    // 0 to -1.
    const int first = staticLoadContents ? 0 : FirstVisibleIndex(start);
    int last = first;
    while (first >= 0 && last + 1 < Count() && (staticLoadContents || StartOf(last + 1) <= end))
        ++last;

    // Must be set before the window moves, because GetScrollObject reads it for views that come
    // in. The speed loses its fraction first: with a threshold of 0, 0.9 isn't fast but 1.5 is.
    isMovingFast = Math::TruncateToInt(std::abs(Along(velocity, Growing()))) > dummyScrollObjectVelocityThreshold;
    const bool hasMoved = window.MoveTo(std::max(first, 0), last);
    RefreshKeptViews();
    if (hasMoved)
        TryReorderHierarchyByIndex();
    DispatchTheLastScrollObjectStatusEvent(last == Count() - 1);
    ApplyCarouselEffect(contentStartPos, contentEndPos);
}

// Items of one row got their start from the same cursor value, so comparing the floats for
// equality works.
int PooledSingleAxisLayoutContainerV2::FirstOfRow(int index) const {
    while (index > 0 && StartOf(index - 1) >= StartOf(index))
        --index;
    return index;
}

// The first item of the last row that begins before this position; -1 if the position is after the last item.
int PooledSingleAxisLayoutContainerV2::FirstVisibleIndex(float start) const {
    if (start > EndOf(Count() - 1))
        return -1;
    // The binary search relies on starts that don't decrease. With three items per row and rows at
    // 0, 60 and 120, a start of 70 finds item 6 as the first that begins later, steps back to 5
    // and returns 3, the first of its row.
    const auto next = std::ranges::partition_point(
        places, [&](const ItemPlace &place) { return Along(place.start, Growing()) < start; });
    return FirstOfRow(std::max(0, int(next - places.begin()) - 1));
}

void PooledSingleAxisLayoutContainerV2::RefreshKeptViews() {
    // The move doesn't set up views that stay in the window again, so dummies among them become
    // full views here once the list is slow.
    for (int index = window.First(); index <= window.Last(); ++index) {
        if (ScrollObjectV2 *view = window.At(index)) {
            view->RefreshDummyState(isMovingFast);
            continue;
        }
        ListLogger().Error("Active Object not found for index {0} which should have been active", index);
        window.Refill(index);
    }
}

void PooledSingleAxisLayoutContainerV2::TryReorderHierarchyByIndex() {
    if (!reorderHierarchyByIndex)
        return;
    for (int place = 0; const Ref<ScrollObjectV2> &view : window.Views())
        if (view)
            view->GetTransform()->SetSiblingIndex(place++);
}

void PooledSingleAxisLayoutContainerV2::DispatchTheLastScrollObjectStatusEvent(bool isVisible) {
    LastScrollObjectStatusEvent event;
    event.IsVisible = isVisible;
    Services::Event()->Dispatch(event);
}

// Must run after the window has moved, since it overrides the position from Place. With the
// default curve, radius and depth, an item of 100 by 50 whose middle is 300 from the viewport's
// gets a scale of 0.85. Its corner moves in by 7.5 and 3.75, and its depth is -200.
void PooledSingleAxisLayoutContainerV2::ApplyCarouselEffect(const Vector2 &contentStartPos,
                                                            const Vector2 &contentEndPos) {
    if (!enableCarouselEffect)
        return;
    const float middle = Along(contentStartPos + contentEndPos, Growing()) / 2;
    const float innerWidth = GetRectTransform()->Width() - float(padding.left + padding.right);
    for (int index = window.First(); index <= window.Last() && index < Count(); ++index) {
        const ScrollObjectV2 *view = window.At(index);
        if (!view)
            continue;
        // A copy, so centring the item here doesn't change places. The item is centred as if it
        // were alone in its row.
        auto [start, size] = places[size_t(index)];
        if (expandVertically && centerExpandVerticallyElements)
            start.x = (innerWidth - size.x) / 2 + float(padding.left);
        const float away =
            Math::InverseLerp(0, carouselEffectRadius, std::abs((StartOf(index) + EndOf(index)) / 2 - middle));
        const float scale = carouselScaleCurve.Evaluate(away);
        // Keeps the view's middle in place while the view shrinks.
        const Vector2 corner = start + size * (1 - scale) / 2;
        view->GetTransform()->SetLocalScale({scale, scale, 1});
        view->GetTransform()->SetLocalPosition({corner.x, -corner.y, -away * std::max(carouselDepthOffset, 0.0f)});
    }
}

// --- Views ---

SceneObject *PooledSingleAxisLayoutContainerV2::Allocate(SceneObject &prototype) {
    SceneObject *object = Instantiate(&prototype, GetTransform());
    // Anchors the view to the list's upper left, so that it stays in place when the list gets longer.
    RectTransform &rect = RequireRect(*object);
    rect.SetAnchorMin(ScrollObjectV2::TopLeft);
    rect.SetAnchorMax(ScrollObjectV2::TopLeft);
    object->SetActive(true);
    allViews.push_back(object->GetComponent<ScrollObjectV2>());
    return object;
}

ScrollObjectV2 *PooledSingleAxisLayoutContainerV2::GetScrollObject(int index) {
    const ListItem item = data[size_t(index)];
    const Ref<ScrollObjectV2> &prototype = templateDictionary[item->TemplateType()];
    if (!prototype) {
        ListLogger().Error("Failed to get scroll object from the pool for type {0}", NameOf(item->TemplateType()));
        return nullptr;
    }
    const auto view = scrollObjectPool.Get(*prototype->Host())->GetComponent<ScrollObjectV2>();
    // Comes before the setup, so that an override of SetupWithData finds the view in its place.
    Place(*view, index);
    view->SetupWithData(item, index, isMovingFast);
    return view;
}

void PooledSingleAxisLayoutContainerV2::Place(ScrollObjectV2 &view, int index) const {
    const auto &[start, size] = places[size_t(index)];
    // A view with no breadth of its own takes the one filled in by Append. Setting the size delta
    // sets the size because Allocate made the anchors meet.
    if (Along(view.GetSize(), Cross()) <= 0)
        view.GetRectTransform()->SetSizeDelta(size);
    view.GetTransform()->SetLocalPosition({start.x, -start.y, 0});
}

void PooledSingleAxisLayoutContainerV2::ReleaseScrollObject(ScrollObjectV2 &view) {
    // GetSize may be 0 on the axis the view fills, so the greater of both sizes counts. A view of
    // 100 by 50 goes to 1000, 500, right of and above the list's corner.
    view.GetTransform()->SetLocalPosition(Math::Max(view.GetSize(), view.GetRectTransform()->Size()) * 10);
    scrollObjectPool.Release(*view.Host());
    view.ResetOnGettingPooled();
}

void PooledSingleAxisLayoutContainerV2::Describe(TypeDescription<PooledSingleAxisLayoutContainerV2> type) {
    using Self = PooledSingleAxisLayoutContainerV2;
    type.Base<RectComponent>()
        .Fields<&Self::staticLoadContents, &Self::layoutElement, &Self::hidePaddingWhenEmpty, &Self::expandVertically,
                &Self::centerExpandVerticallyElements, &Self::reorderHierarchyByIndex, &Self::padding, &Self::spacing,
                &Self::dummyScrollObjectVelocityThreshold, &Self::enableCarouselEffect, &Self::carouselScaleCurve,
                &Self::carouselEffectRadius, &Self::carouselDepthOffset>();
}
DESCRIBED_TYPE(PooledSingleAxisLayoutContainerV2, "Tarrowby.PooledSingleAxisLayoutContainerV2")

}
