#pragma once

#include "Engine/Assets/SceneObjectPool.h"
#include "Engine/UI/Lists/DynamicScrollObject.h"
#include "Engine/UI/Lists/ListGeometry.h"
#include "Engine/UI/Lists/ListWindow.h"

#include <optional>

namespace Tarrowby {

// A list or grid beside a layout group, whose items may come, go and change their length while it is seen. Only those
// in the viewport have views; the group's padding stands in for the others. A SingleAxisScrollController drives it.
class PooledObjectsSingleAxisScrollContainer final : public RectComponent {
public:
    using View = Norvex::AbstractSingleAxisScrollObject;

    PooledObjectsSingleAxisScrollContainer();

    // With its new length, after an edit.
    Signal<PooledObjectsSingleAxisScrollContainer, float> ScrollingAxisSizeChanged;

    void Initialize(bool initVertical);
    // It is laid out by the next build, after which no item has a view yet.
    void SetData(std::vector<Norvex::ScrollItem> newData);
    void BuildContainer(std::optional<int> anchorIndex = {});
    void ClearData();
    // Gives all views back.
    void ClearCache() { window.Clear(); }

    // An index that is out of range is ignored.
    void UpdateDataAt(int dataIndex, Norvex::ScrollItem updatedData);
    void RefreshContainerPooledObjectAt(int dataIndex);
    void AddDataAt(int insertIndex, Norvex::ScrollItem newData);
    void RemoveDataAt(int removeIndex, bool invokeSizeChange);

    // In the order of their items.
    const std::vector<Ref<View>> &ActiveObjects() const { return window.Views(); }
    // From the first item to this one.
    float GetDataIndexPositionOffset(int dataIndex) const;
    float GetContainerSize() const { return Along(GetRectTransform()->Size(), axis); }

    // See VisibleCorners.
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

    // The size of this one is that of the items of a list. Each view is made of it, or by chance of a variant.
    Ref<SceneObject> templateReference;
    std::vector<Ref<SceneObject>> otherTemplateVariants;
    // Before the first item, and after the last one.
    Vector2Int padding;
    bool supportDynamicSizingAlongScrollAxis = false;
    bool clearPoolOnEmptyData = false;

    // None until it is initialised.
    Ref<LayoutGroup> layoutGroup;
    RectTransform::Axis axis = RectTransform::Axis::Vertical;
    int noOfCellsOnNonScrollingAxis = 1;
    float spaceBetweenTwoScrollIndex = 0;

    std::vector<Norvex::ScrollItem> data;
    // Of the items that have been laid out. An end takes in the gap behind it; the cells of a row share theirs.
    std::vector<float> dataViewSizes;
    std::vector<float> dataViewEndPos;

    Norvex::SceneObjectPool objectPool;
    Norvex::ListWindow<View> window;
    Norvex::VisibleCorners lastSeen;
};

}
