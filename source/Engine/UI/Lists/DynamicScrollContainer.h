#pragma once

#include "Engine/Assets/SceneObjectPool.h"
#include "Engine/UI/Lists/DynamicScrollObject.h"
#include "Engine/UI/Lists/ListWindow.h"
#include "Hostside/Canvas/LayoutGroup.h"

#include <optional>

namespace Norvex {

// A list or grid of items of the same size, on the object of a layout group in a scroll view's content. Only rows near
// the viewport have views; the group's padding replaces the others. Controlled by a DynamicScrollController.
//
// A row, also called a scroll index, is a line of items across the scrolling direction.
class DynamicScrollContainer final : public RectComponent {
public:
    DynamicScrollContainer();

    void Initialize(bool isVertical, RectTransform &viewport, Transform *trash);
    void SetData(std::vector<ScrollItem> items) { data = std::move(items); }
    // All positions are calculated from the item with the anchorIndex, by default from the one in the middle. The
    // container gets its length after frameDelay frames.
    void BuildContainer(std::optional<int> anchorIndex, int frameDelay);
    // Returns the position for scrollContent that puts the anchor item at viewportCenter. Content that fits into the
    // viewport stays where it is.
    Vector3 CalculateAnchor(const Vector2 &viewportCenter, const Transform &scrollContent,
                            bool contentLargerThanViewport);
    // Updates which rows have views. contentMin is the content's position minus half the viewport's size, contentMax
    // the position plus that half.
    void UpdateContent(const Vector2 &contentMin, const Vector2 &contentMax);

    void UpdateScrollObjects(bool clearAllObjects);
    // Releases the views outside the current range of rows, or all views.
    void ClearCache(bool clearAllObjects);
    void UpdateDynamicContentSize();

    // Returns null, after a warning, if one of the views is no T.
    template <typename T>
    std::optional<std::vector<T *>> GetActiveObjectsOfType() const {
        std::vector<T *> views;
        for (const Ref<AbstractDynamicScrollObject> &view : window.Views())
            views.push_back(dynamic_cast<T *>(view.Get()));
        if (std::ranges::count(views, nullptr) == 0)
            return views;
        WarnOfOtherClass(Type::Of<T>());
        return std::nullopt;
    }

    int TransformToScrollIndex(int dataIndex) const { return dataIndex / std::max(1, constraintCount); }
    int TransformToDataIndex(int scrollIndex) const { return scrollIndex * constraintCount; }

    static void Describe(TypeDescription<DynamicScrollContainer> type);

protected:
    void OnDestroyed() override { objectPool.DestroyAll(); }

private:
    void InitializeGrid(GridLayoutGroup &grid);
    void MeasureItems();
    Routine UpdateSizeLater(int frames);
    int LastItemOfWindow() const;
    void UpdatePadding(int rowsBefore, int rowsAfter);
    static void WarnOfOtherClass(const Type &type);

    SceneObject *Allocate(SceneObject &prototype);
    AbstractDynamicScrollObject *TakeView(int index, int place);
    void ReleaseView(AbstractDynamicScrollObject &view);

    Ref<SceneObject> templateReference;
    // The space before the first row, and after the last one.
    Vector2Int padding;

    RectTransform::Axis axis = RectTransform::Axis::Vertical;
    Ref<RectTransform> scrollViewport;
    // The parent of unused views.
    Ref<Transform> trashCan;
    Ref<LayoutGroup> layoutGroup;
    std::vector<ScrollItem> data;
    SceneObjectPool objectPool;
    ListWindow<AbstractDynamicScrollObject> window;

    // The number of items in a row. In a flexible grid it is 0 until the first items have been measured.
    int constraintCount = 1;
    Vector2 spacing;
    Vector2 itemSize;
    // How many rows are enough to fill the viewport. At least that many have views when the list is scrolled to its
    // start or end.
    int minItemCount = 0;
    // The first and the last row with views; both are -1 if there are none.
    int minScrollIndex = -1;
    int maxScrollIndex = -1;
    int lastScrollIndex = -1;

    int anchorDataIndex = 0;
    int anchorScrollIndex = 0;
    // The position that CalculateAnchor returned, minus and plus half the anchor item's size. From these, UpdateContent
    // finds the rows that need views.
    Vector2 anchorMin;
    Vector2 anchorMax;
};

}
