#pragma once

#include "Engine/Assets/SceneObjectPool.h"
#include "Engine/UI/Lists/DynamicScrollObject.h"
#include "Engine/UI/Lists/ListGeometry.h"
#include "Engine/UI/Lists/ListWindow.h"

#include <optional>

namespace Tarrowby {

// A list or grid whose items may be added, removed and resized while it is visible. Only the items in the viewport have
// views; the padding of the object's layout group stands in for the others. A SingleAxisScrollController drives it.
class PooledObjectsSingleAxisScrollContainer final : public RectComponent {
public:
    using View = Norvex::AbstractSingleAxisScrollObject;

    PooledObjectsSingleAxisScrollContainer();

    // Raised after items were edited, with the container's new length.
    Signal<PooledObjectsSingleAxisScrollContainer, float> ScrollingAxisSizeChanged;

    void Initialize(bool initVertical);
    // Replaces the items. BuildContainer lays them out, and they get views at the next scroll.
    void SetData(std::vector<Norvex::ScrollItem> newData);
    void BuildContainer(std::optional<int> anchorIndex = {});
    void ClearData();
    // Returns all views to the pool.
    void ClearCache() { window.Clear(); }

    // An index that is out of range is ignored.
    void UpdateDataAt(int dataIndex, Norvex::ScrollItem updatedData);
    void RefreshContainerPooledObjectAt(int dataIndex);
    void AddDataAt(int insertIndex, Norvex::ScrollItem newData);
    void RemoveDataAt(int removeIndex, bool invokeSizeChange);

    // The views of the visible items, in the items' order.
    const std::vector<Ref<View>> &ActiveObjects() const { return window.Views(); }
    // The distance from the first item to this one.
    float GetDataIndexPositionOffset(int dataIndex) const;
    float GetContainerSize() const { return Along(GetRectTransform()->Size(), axis); }

    // Updates the views after a scroll. The positions are the viewport's corners, as VisibleCorners calculates them.
    void OnContainerScrolled(const Vector2 &contentStartPos, const Vector2 &contentEndPos);

    static void Describe(TypeDescription<PooledObjectsSingleAxisScrollContainer> type);

protected:
    void OnDestroyed() override { objectPool.DestroyAll(); }

private:
    void InitializeGrid(GridLayoutGroup &grid);
    int Count() const { return int(dataViewSizes.size()); }
    bool IsGrid() const { return noOfCellsOnNonScrollingAxis > 1; }
    float ItemLength() const;
    void CalculateEnds();
    void UpdatePadding();
    void UpdateLength(bool notifies);
    void FinishEdit(bool notifies);
    void OnViewSizeChanged(int dataIndex, float length);

    SceneObject *Allocate(SceneObject &prototype);
    View *TakeView(int index, int place);
    void ReleaseView(View &view);

    // Each view is made from this template or, at random, from one of the variants. Except in a grid, the template's
    // size is also the size of an item.
    Ref<SceneObject> templateReference;
    std::vector<Ref<SceneObject>> otherTemplateVariants;
    // The padding before the first item (x) and after the last one (y).
    Vector2Int padding;
    bool supportDynamicSizingAlongScrollAxis = false;
    bool clearPoolOnEmptyData = false;

    // Null until Initialize is called.
    Ref<LayoutGroup> layoutGroup;
    RectTransform::Axis axis = RectTransform::Axis::Vertical;
    int noOfCellsOnNonScrollingAxis = 1;
    float spaceBetweenTwoScrollIndex = 0;

    std::vector<Norvex::ScrollItem> data;
    // The length and the end position of each item. An end includes the gap after the item; all cells of a grid's row
    // have the same end.
    std::vector<float> dataViewSizes;
    std::vector<float> dataViewEndPos;

    Norvex::SceneObjectPool objectPool;
    Norvex::ListWindow<View> window;
    Norvex::VisibleCorners lastSeen;
};

}
