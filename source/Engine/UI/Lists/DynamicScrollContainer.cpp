/*
 * Shows a long list through a few pooled views. BuildContainer makes a view for the anchor item,
 * measures it and sets up the row numbers. CalculateAnchor then records where the content lies
 * when that item is centred, and UpdateContent turns later content positions into a range of rows
 * relative to it. The window takes and releases views for that range, while the layout group's
 * padding stands in for the hidden rows, so the total length stays the same. Initialize and
 * SetData must come first.
 */
#include "Engine/UI/Lists/DynamicScrollContainer.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Lists/ListGeometry.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/Instantiate.h"

namespace Norvex {

DynamicScrollContainer::DynamicScrollContainer()
    : objectPool([this](SceneObject &prototype) { return Allocate(prototype); }),
      window([this](int index, int place) { return TakeView(index, place); },
             [this](AbstractDynamicScrollObject &view) { ReleaseView(view); }) {}

void DynamicScrollContainer::Initialize(bool isVertical, RectTransform &viewport, Transform *trash) {
    axis = ScrollAxis(isVertical);
    scrollViewport = &viewport;
    trashCan = trash ? trash : GetTransform();
    layoutGroup = GetComponent<LayoutGroup>();
    if (const auto line = GetComponent<LinearLayoutGroup>())
        spacing = Vector2::Filled(line->Spacing());
    else if (const auto grid = GetComponent<GridLayoutGroup>())
        InitializeGrid(*grid);
}

void DynamicScrollContainer::InitializeGrid(GridLayoutGroup &grid) {
    FillAcross(grid, axis);
    spacing = grid.Spacing();
    const bool isFixed = grid.Constraint() != GridConstraint::Flexible && grid.ConstraintCount() >= 1;
    // 0 makes MeasureItems work out how many cells fit.
    constraintCount = isFixed ? grid.ConstraintCount() : 0;
    if (isFixed)
        FixCellsAcross(grid, axis, constraintCount);
    else
        grid.SetConstraint(GridConstraint::Flexible);
}

// --- Building ---

void DynamicScrollContainer::BuildContainer(std::optional<int> anchorIndex, int frameDelay) {
    window.Clear();
    if (data.empty()) {
        SetEndPaddings(*layoutGroup, axis, 0, 0);
        minScrollIndex = maxScrollIndex = -1;
        return;
    }
    const int count = int(data.size());
    anchorDataIndex = anchorIndex ? std::clamp(*anchorIndex, 0, count - 1) : count / 2;
    // One view is enough to measure, and it must exist before MeasureItems asks for its size. The
    // row numbers come after that, because a flexible grid has no constraintCount until then.
    window.MoveTo(anchorDataIndex, anchorDataIndex);
    MeasureItems();

    minScrollIndex = maxScrollIndex = anchorScrollIndex = TransformToScrollIndex(anchorDataIndex);
    lastScrollIndex = TransformToScrollIndex(count - 1);
    const float rowsInView = Along(scrollViewport->Size(), axis) / Along(itemSize + spacing, axis);
    // With a viewport of 500, items of 90 and gaps of 10, 5 rows fill the view; a list of only 3
    // rows gives 3.
    minItemCount = std::min(std::max(2, Math::CeilToInt(rowsInView)), lastScrollIndex + 1);

    UpdateScrollObjects(false);
    Layout::RebuildImmediately(GetRectTransform());
    if (frameDelay < 1)
        UpdateDynamicContentSize();
    else
        Services::Async()->StartRoutine(UpdateSizeLater(frameDelay));
}

void DynamicScrollContainer::MeasureItems() {
    const auto grid = GetComponent<GridLayoutGroup>();
    itemSize = grid ? grid->CellSize() : Require(window.At(anchorDataIndex), "item view").GetRectTransform()->Size();
    // A fixed count stays, and so does one measured by an earlier build.
    if (constraintCount > 0)
        return;
    const RectTransform::Axis across = ScrollAxis(axis != RectTransform::Axis::Vertical);
    const float cells = Along(scrollViewport->Size(), across) / Along(itemSize + spacing, across);
    constraintCount = std::max(1, Math::FloorToInt(cells));
}

Routine DynamicScrollContainer::UpdateSizeLater(int frames) {
    for (int frame = 0; frame < frames; ++frame)
        co_await NextFrame();
    UpdateDynamicContentSize();
}

void DynamicScrollContainer::UpdateDynamicContentSize() {
    // The preferred length includes the paddings, so the content is as long as if all rows had
    // views.
    GetRectTransform()->SetSize(axis, layoutGroup->Length(axis).preferred);
}

Vector3 DynamicScrollContainer::CalculateAnchor(const Vector2 &viewportCenter, const Transform &scrollContent,
                                                bool contentLargerThanViewport) {
    const AbstractDynamicScrollObject *view = window.At(anchorDataIndex);
    // Without an anchor view, the content stays put, and anchorMin and anchorMax keep their
    // earlier values.
    if (!view)
        return scrollContent.LocalPosition();
    const RectTransform &anchor = *view->GetRectTransform();
    Vector2 position = scrollContent.LocalPosition().XY();
    if (contentLargerThanViewport) {
        const Vector3 center = scrollContent.InverseTransformPoint(anchor.TransformPoint(anchor.Rect().Center()));
        // In unscaled content, a point appears at the content's position plus its local place, so
        // the difference centres it: an anchor at y = -700 and a viewport centre of 0 give a
        // position of 700.
        Along(position, axis) = Along(viewportCenter - center.XY(), axis);
    }
    anchorMin = position - anchor.Size() / 2;
    anchorMax = position + anchor.Size() / 2;
    return {position, scrollContent.LocalPosition().z};
}

// --- Scrolling ---

void DynamicScrollContainer::UpdateContent(const Vector2 &contentMin, const Vector2 &contentMax) {
    if (data.empty())
        return;
    const bool isVertical = axis == RectTransform::Axis::Vertical;
    const float step = Along(itemSize + spacing, axis);
    // Vertical content moves to a larger y to reach later rows, horizontal content to a smaller x,
    // so the two ends swap. With items and a step of 100, a viewport of 500 and anchor row 10,
    // moving up 30 from the anchor position gives -170 and 230, and so rows 8 to 13.
    const float toStart = isVertical ? contentMin.y - anchorMin.y : anchorMax.x - contentMax.x;
    const float toEnd = isVertical ? contentMax.y - anchorMax.y : anchorMin.x - contentMin.x;
    int first = std::max(0, Math::FloorToInt(toStart / step + float(anchorScrollIndex)));
    int last = std::min(lastScrollIndex, Math::CeilToInt(toEnd / step + float(anchorScrollIndex)));

    // Other containers may share the content, so the viewport can lie wholly outside these rows.
    const bool isOutside = first > lastScrollIndex || last < 0;
    // At the start and the end of the list, the range is widened and never narrowed: with a
    // minItemCount of 5, rows 0 to 2 become 0 to 4.
    if (isOutside)
        first = last = -1;
    else if (last - first < minItemCount && first == 0)
        last = std::min(minItemCount - 1, lastScrollIndex);
    else if (last - first < minItemCount && last == lastScrollIndex)
        first = std::max(last - minItemCount + 1, 0);

    if (first == minScrollIndex && last == maxScrollIndex)
        return;
    minScrollIndex = first;
    maxScrollIndex = last;
    UpdateScrollObjects(isOutside);
}

int DynamicScrollContainer::LastItemOfWindow() const {
    // The last row may be incomplete: 10 items in rows of 3 end at index 9, not 11. If no row has
    // views, the result is -1.
    return std::min(int(data.size()), TransformToDataIndex(maxScrollIndex + 1)) - 1;
}

void DynamicScrollContainer::UpdateScrollObjects(bool clearAllObjects) {
    if (clearAllObjects || minScrollIndex < 0) {
        window.Clear();
        return UpdatePadding(lastScrollIndex + 1, 0);
    }
    window.MoveTo(TransformToDataIndex(minScrollIndex), LastItemOfWindow());
    UpdatePadding(minScrollIndex, lastScrollIndex - maxScrollIndex);
}

void DynamicScrollContainer::ClearCache(bool clearAllObjects) {
    // Keeps the overlap of the existing views and the current rows, so MoveTo has views to release
    // but needs no new ones.
    const int first = std::max(window.First(), TransformToDataIndex(minScrollIndex));
    const int last = std::min(window.Last(), LastItemOfWindow());
    if (clearAllObjects || first > last)
        window.Clear();
    else
        window.MoveTo(first, last);
}

void DynamicScrollContainer::UpdatePadding(int rowsBefore, int rowsAfter) {
    // Each hidden row needs room for itself and one gap. If all rows are hidden, the last one needs no gap.
    const int missingGaps = rowsBefore + rowsAfter == lastScrollIndex + 1 ? 1 : 0;
    // With 3 rows of 90 and gaps of 10, 1 hidden row takes 100 beside the 190 of the visible ones;
    // all 3 hidden take 270 + 20 = 290, the same total. The max keeps zero rows from getting a
    // negative gap.
    const auto lengthOf = [&](int rows) {
        return Math::RoundToInt(Along(itemSize, axis) * float(rows) +
                                Along(spacing, axis) * float(std::max(0, rows - missingGaps)));
    };
    SetEndPaddings(*layoutGroup, axis, padding.x + lengthOf(rowsBefore), lengthOf(rowsAfter) + padding.y);
}

// --- Views ---

SceneObject *DynamicScrollContainer::Allocate(SceneObject &prototype) {
    SceneObject *object = Instantiate(&prototype, trashCan.Get());
    if (const auto view = object->GetComponent<AbstractDynamicScrollObject>())
        view->ResetDynamicScrollObject();
    object->SetActive(false);
    return object;
}

AbstractDynamicScrollObject *DynamicScrollContainer::TakeView(int index, int place) {
    SceneObject &object = *objectPool.Get(*templateReference);
    const auto view = object.GetComponent<AbstractDynamicScrollObject>();
    if (!view) {
        objectPool.Release(object);
        return nullptr;
    }
    object.GetTransform()->SetParent(GetTransform(), false);
    // The index counts among the new parent's children, so it is set after SetParent.
    object.GetTransform()->SetSiblingIndex(place);
    object.SetActive(true);
    view->UpdateDynamicScrollObject(data[size_t(index)], index);
    return view;
}

void DynamicScrollContainer::ReleaseView(AbstractDynamicScrollObject &view) {
    view.ResetDynamicScrollObject();
    view.Host()->SetActive(false);
    view.GetTransform()->SetParent(trashCan.Get(), false);
    // The last place matters if the container is its own trash can: unused views then stay behind
    // those in use, whose sibling indexes are their places in the window.
    view.GetTransform()->SetAsLastSibling();
    objectPool.Release(*view.Host());
}

void DynamicScrollContainer::WarnOfOtherClass(const Type &type) {
    Services::GetLogger<DynamicScrollContainer>().Warn("Cannot convert activeObjects to type {0}", type.Name());
}

void DynamicScrollContainer::Describe(TypeDescription<DynamicScrollContainer> type) {
    type.Base<RectComponent>().Fields<&DynamicScrollContainer::templateReference, &DynamicScrollContainer::padding>();
}
DESCRIBED_TYPE(DynamicScrollContainer, "Norvex.DynamicScrollContainer")

}
