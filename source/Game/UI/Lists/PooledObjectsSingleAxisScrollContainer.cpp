/*
 * Shows a long list or grid with few views by turning item lengths into end positions and
 * searching these for the items in the viewport. Initialize has to run first; then SetData stores
 * the items, BuildContainer measures them, and OnContainerScrolled moves the window, which takes
 * and releases views through the pool. Adding and removing items recalculates the ends, adjusts
 * the window and finishes in FinishEdit. Ends and window must agree, because the padding is worked
 * out from both.
 */
#include "Game/UI/Lists/PooledObjectsSingleAxisScrollContainer.h"

#include "Foundation/Describe.h"
#include "Foundation/Random.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

PooledObjectsSingleAxisScrollContainer::PooledObjectsSingleAxisScrollContainer()
    : objectPool([this](SceneObject &prototype) { return Allocate(prototype); }),
      window([this](int index, int place) { return TakeView(index, place); },
             [this](View &view) { ReleaseView(view); }) {}

void PooledObjectsSingleAxisScrollContainer::Initialize(bool initVertical) {
    axis = ScrollAxis(initVertical);
    layoutGroup = GetComponent<LayoutGroup>();
    // Clearing the items hands all views back before the pool destroys its objects.
    SetData({});
    objectPool.DestroyAll();
    if (const auto line = GetComponent<LinearLayoutGroup>())
        spaceBetweenTwoScrollIndex = line->Spacing();
    else if (const auto grid = GetComponent<GridLayoutGroup>())
        InitializeGrid(*grid);
}

void PooledObjectsSingleAxisScrollContainer::InitializeGrid(GridLayoutGroup &grid) {
    const RectTransform::Axis across = ScrollAxis(axis != RectTransform::Axis::Vertical);
    const float gap = spaceBetweenTwoScrollIndex = Along(grid.Spacing(), axis);
    const float available = Along(GetRectTransform()->Size(), across) - grid.Padding().Of(across);
    // The last cell needs no gap after it, so one gap is added to the room: with 320 available,
    // cells of 100 and a gap of 10, 330 / 110 gives 3 cells, where 320 / 110 would give 2. At
    // least 1 is needed, as CalculateEnds divides by this number.
    int cells = std::max(1, Math::TruncateToInt((available + gap) / (Along(grid.CellSize(), across) + gap)));
    if (grid.ConstraintCount() > 0)
        cells = std::min(cells, grid.ConstraintCount());
    noOfCellsOnNonScrollingAxis = cells;
    FillAcross(grid, axis);
    FixCellsAcross(grid, axis, cells);
    // CalculateEnds takes a row's length from its first cell, so cells can't change their lengths
    // one by one.
    supportDynamicSizingAlongScrollAxis = false;
}

// --- Building ---

void PooledObjectsSingleAxisScrollContainer::SetData(std::vector<ScrollItem> newData) {
    // Clearing the lengths below makes Count() 0 until BuildContainer runs, so a scroll in between
    // asks for no views.
    window.Clear();
    data = std::move(newData);
    dataViewSizes.clear();
    dataViewEndPos.clear();
}

void PooledObjectsSingleAxisScrollContainer::BuildContainer(std::optional<int>) {
    window.Clear();
    dataViewSizes.assign(data.size(), data.empty() ? 0 : ItemLength());
    CalculateEnds();
    UpdatePadding();
    if (data.empty()) {
        if (clearPoolOnEmptyData)
            objectPool.DestroyAll();
        return;
    }
    Layout::RebuildImmediately(GetRectTransform());
    GetRectTransform()->SetSize(axis, layoutGroup->Length(axis).preferred);
}

void PooledObjectsSingleAxisScrollContainer::ClearData() {
    if (!layoutGroup)
        return;
    SetData({});
    objectPool.DestroyAll();
    UpdatePadding();
    UpdateLength(true);
}

float PooledObjectsSingleAxisScrollContainer::ItemLength() const {
    const auto grid = GetComponent<GridLayoutGroup>();
    return Along(grid ? grid->CellSize() : templateReference->GetComponent<RectTransform>()->SizeDelta(), axis);
}

// Only the first cell of a row moves the end on. With lengths of 100, a gap of 10 and three cells
// to a row, five cells end at 110, 110, 110, 220 and 220. In a list, three such items end at 110,
// 220 and 320, because the last one gives up its gap.
void PooledObjectsSingleAxisScrollContainer::CalculateEnds() {
    dataViewEndPos.clear();
    float end = 0;
    for (int i = 0; i < Count(); ++i) {
        if (i % noOfCellsOnNonScrollingAxis == 0)
            end += dataViewSizes[size_t(i)] + spaceBetweenTwoScrollIndex;
        dataViewEndPos.push_back(end);
    }
    if (!IsGrid() && Count() > 0)
        dataViewEndPos.back() -= spaceBetweenTwoScrollIndex;
}

void PooledObjectsSingleAxisScrollContainer::UpdatePadding() {
    const float total = Count() > 0 ? dataViewEndPos.back() : 0;
    if (window.IsEmpty())
        return SetEndPaddings(*layoutGroup, axis, Math::RoundToInt(total), 0);
    // In a grid, the first view must begin a row; otherwise the end of the cell before it would
    // already include its own row.
    const float before = window.First() > 0 ? dataViewEndPos[size_t(window.First() - 1)] : 0;
    const bool showsLast = window.Last() == Count() - 1;
    // Ends include the gap after the item, but the layout group puts none after its last view, so
    // it is added back. With five items of 100, a gap of 10 and views for items 1 and 2, 110 goes
    // before them and 540 - 330 + 10 = 220 after them.
    const float after = showsLast ? 0 : total - dataViewEndPos[size_t(window.Last())] + spaceBetweenTwoScrollIndex;
    SetEndPaddings(*layoutGroup, axis, padding.x + Math::RoundToInt(before), padding.y + Math::RoundToInt(after));
}

void PooledObjectsSingleAxisScrollContainer::UpdateLength(bool notifies) {
    const float length = Count() > 0 ? dataViewEndPos.back() + float(padding.x + padding.y) : 0;
    GetRectTransform()->SetSize(axis, length);
    if (notifies)
        ScrollingAxisSizeChanged.Raise(length);
}

float PooledObjectsSingleAxisScrollContainer::GetDataIndexPositionOffset(int dataIndex) const {
    if (dataIndex < 0 || dataIndex >= Count())
        return 0;
    return dataViewEndPos[size_t(dataIndex)] - dataViewSizes[size_t(dataIndex)] - spaceBetweenTwoScrollIndex;
}

// --- Scrolling ---

void PooledObjectsSingleAxisScrollContainer::OnContainerScrolled(const Vector2 &contentStartPos,
                                                                 const Vector2 &contentEndPos) {
    lastSeen = {contentStartPos, contentEndPos};
    if (Count() == 0)
        return;
    const float start = Along(contentStartPos, axis);
    const float end = Along(contentEndPos, axis);
    // Gives the index of the first item that ends beyond a place, or Count() if none does. The
    // binary search relies on ends that never decrease.
    const auto firstBeyond = [this](float place) {
        return int(std::ranges::upper_bound(dataViewEndPos, place) - dataViewEndPos.begin());
    };
    // Stays the empty range if the viewport is wholly outside the items. Otherwise, with ends of
    // 110, 220, 330, 440 and 540 and a viewport from 150 to 300, first is 1 and last is 2.
    int first = 0, last = -1;
    if (dataViewEndPos.back() > start && end > 0) {
        first = firstBeyond(start);
        // The last item that gets a view; in a grid, this is the last one of its row.
        last = firstBeyond(dataViewEndPos[size_t(std::min(firstBeyond(end), Count() - 1))]) - 1;
    }
    if (window.MoveTo(first, last))
        UpdatePadding();
}

// --- Edits ---

void PooledObjectsSingleAxisScrollContainer::UpdateDataAt(int dataIndex, ScrollItem updatedData) {
    if (dataIndex < 0 || dataIndex >= std::ssize(data))
        return;
    data[size_t(dataIndex)] = std::move(updatedData);
    if (View *view = window.At(dataIndex))
        view->UpdateDynamicScrollObject(data[size_t(dataIndex)], dataIndex);
}

void PooledObjectsSingleAxisScrollContainer::RefreshContainerPooledObjectAt(int dataIndex) {
    if (View *view = window.At(dataIndex))
        view->RefreshView();
}

void PooledObjectsSingleAxisScrollContainer::AddDataAt(int insertIndex, ScrollItem newData) {
    if (insertIndex < 0 || insertIndex > Count())
        return;
    // Worked out before the insertion, which changes Count(). An item added behind a visible last
    // one, or to an empty list, gets its view without waiting for a scroll.
    const bool followsLiveEnd = insertIndex == Count() && (Count() == 0 || window.Holds(Count() - 1));
    data.insert(data.begin() + insertIndex, std::move(newData));
    dataViewSizes.insert(dataViewSizes.begin() + insertIndex, ItemLength());
    CalculateEnds();
    if (followsLiveEnd)
        window.MoveTo(std::min(window.First(), insertIndex), insertIndex);
    else
        window.OnInserted(insertIndex);
    FinishEdit(true);
}

void PooledObjectsSingleAxisScrollContainer::RemoveDataAt(int removeIndex, bool invokeSizeChange) {
    if (removeIndex < 0 || removeIndex >= Count())
        return;
    data.erase(data.begin() + removeIndex);
    dataViewSizes.erase(dataViewSizes.begin() + removeIndex);
    CalculateEnds();
    window.OnRemoved(removeIndex, Count());
    FinishEdit(invokeSizeChange);
}

void PooledObjectsSingleAxisScrollContainer::FinishEdit(bool notifies) {
    // An edit shifts the indices of the items behind it. The size callback asks the view for its
    // index, so an old one would store a length for the wrong item.
    for (int index = window.First(); index <= window.Last(); ++index)
        if (View *view = window.At(index))
            view->OnDataIndexUpdated(index);
    // In a grid, the change has moved cells into other rows. Chooses the views again, so that they begin with a whole
    // row.
    if (IsGrid())
        OnContainerScrolled(lastSeen.start, lastSeen.end);
    UpdatePadding();
    UpdateLength(notifies);
}

void PooledObjectsSingleAxisScrollContainer::OnViewSizeChanged(int dataIndex, float length) {
    if (dataIndex < 0 || dataIndex >= Count() || std::abs(length - dataViewSizes[size_t(dataIndex)]) < 0.01f)
        return;
    dataViewSizes[size_t(dataIndex)] = length;
    CalculateEnds();
    // A resized item inside the window leaves the padding as it is: the ends before the window
    // stay, and the total and the end of the last view change by the same amount.
    if (!window.Holds(dataIndex))
        UpdatePadding();
    UpdateLength(true);
}

// --- Views ---

SceneObject *PooledObjectsSingleAxisScrollContainer::Allocate(SceneObject &prototype) {
    SceneObject *object = Instantiate(&prototype, GetTransform());
    if (const auto view = object->GetComponent<AbstractDynamicScrollObject>()) {
        view->ResetDynamicScrollObject();
        object->SetActive(false);
    }
    return object;
}

auto PooledObjectsSingleAxisScrollContainer::TakeView(int index, int place) -> View * {
    const int variants = int(otherTemplateVariants.size());
    // With two variants the choice is 0, 1 or 2: 0 is the template, 1 and 2 are the variants at 0
    // and 1. It is made anew for each view taken, so an item may come back with another look.
    const int choice = variants > 0 ? SharedRandom().NextInt(0, variants + 1) : 0;
    SceneObject &object =
        *objectPool.Get(choice == 0 ? *templateReference : *otherTemplateVariants[size_t(choice - 1)]);
    View &view = Require(object.GetComponent<View>(), "item view");
    object.GetTransform()->SetSiblingIndex(place);
    object.SetActive(true);
    view.UpdateDynamicScrollObject(data[size_t(index)], index);
    // The callback asks for the index when it runs, because edits may have moved the item since.
    if (supportDynamicSizingAlongScrollAxis)
        view.ScrollObjectRectTransformSizeChanged = [this, shown = &view](const Vector2 &size) {
            OnViewSizeChanged(shown->SelfDataIndex(), Along(size, axis));
        };
    return &view;
}

void PooledObjectsSingleAxisScrollContainer::ReleaseView(View &view) {
    // Pooled objects remain children of the container, so they go behind the active views to keep
    // sibling indices equal to places in the window.
    view.GetTransform()->SetAsLastSibling();
    view.ResetDynamicScrollObject();
    view.ScrollObjectRectTransformSizeChanged = nullptr;
    view.Host()->SetActive(false);
    objectPool.Release(*view.Host());
}

void PooledObjectsSingleAxisScrollContainer::Describe(TypeDescription<PooledObjectsSingleAxisScrollContainer> type) {
    using Self = PooledObjectsSingleAxisScrollContainer;
    type.Base<RectComponent>()
        .Fields<&Self::templateReference, &Self::otherTemplateVariants, &Self::padding,
                &Self::supportDynamicSizingAlongScrollAxis, &Self::clearPoolOnEmptyData>();
}
DESCRIBED_TYPE(PooledObjectsSingleAxisScrollContainer, "Tarrowby.PooledObjectsSingleAxisScrollContainer")

}
