#pragma once

#include "Engine/Assets/SceneObjectPool.h"
#include "Engine/UI/Lists/DynamicScrollObject.h"
#include "Engine/UI/Lists/ListWindow.h"
#include "Hostside/Canvas/LayoutGroup.h"

#include <optional>

namespace Norvex {

// A list or grid of items of one size, beside a layout group in a scroll view's content. Only the rows near the
// viewport have views; the group's padding stands in for the others. A DynamicScrollController drives it.
//
// A row, which is also called a scroll index, is a line of items across the way that it scrolls. Where rows stand is
// reckoned from one item, the anchor.
class DynamicScrollContainer final : public RectComponent {
public:
    DynamicScrollContainer();

    void Initialize(bool isVertical, RectTransform &viewport, Transform *trash);
    void SetData(std::vector<ScrollItem> items) { data = std::move(items); }
    // Without an anchor it takes the item in the middle. It gets its length so many frames later.
    void BuildContainer(std::optional<int> anchorIndex, int frameDelay);
    // The position of the content that has the anchor at this point of the viewport.
    Vector3 CalculateAnchor(const Vector2 &viewportCenter, const Transform &scrollContent,
                            bool contentLargerThanViewport);
    // Gets the position of the content, less and plus half the size of the viewport.
    void UpdateContent(const Vector2 &contentMin, const Vector2 &contentMax);

    void UpdateScrollObjects(bool clearAllObjects);
    // Gives back the views outside the window, or all.
    void ClearCache(bool clearAllObjects);
    void UpdateDynamicContentSize();

    // None, after a warning, where one of them is no T.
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
    // Before the first row, and after the last one.
    Vector2Int padding;

    RectTransform::Axis axis = RectTransform::Axis::Vertical;
    Ref<RectTransform> scrollViewport;
    // Where unused views wait.
    Ref<Transform> trashCan;
    Ref<LayoutGroup> layoutGroup;
    std::vector<ScrollItem> data;
    SceneObjectPool objectPool;
    ListWindow<AbstractDynamicScrollObject> window;

    // Items in a row; 0 until a flexible grid has been built.
    int constraintCount = 1;
    Vector2 spacing;
    Vector2 itemSize;
    // The fewest rows that are kept near the ends.
    int minItemCount = 0;
    // Both -1 while the window is empty.
    int minScrollIndex = -1;
    int maxScrollIndex = -1;
    int lastScrollIndex = -1;

    int anchorDataIndex = 0;
    int anchorScrollIndex = 0;
    // The position of the content that has the anchor in the middle, less and plus half the anchor's size.
    Vector2 anchorMin;
    Vector2 anchorMax;
};

}
