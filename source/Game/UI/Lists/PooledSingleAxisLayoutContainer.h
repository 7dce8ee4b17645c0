#pragma once

#include "Game/UI/Lists/ScrollObject.h"

#include "Engine/Assets/SceneObjectPool.h"
#include "Engine/UI/Lists/ListWindow.h"
#include "Hostside/Canvas/LayoutGroup.h"

#include <map>

namespace Tarrowby {

// One row or column of items of several templates, into which single ones can be put and from which they can be taken.
// A layout group places the views of those in the viewport, and its padding stands in for the others. A
// ScrollViewController drives it.
class PooledSingleAxisLayoutContainer final : public RectComponent {
public:
    using TemplateDictionary = std::map<ScrollObjectTypeEnum, Ref<SceneObject>>;

    PooledSingleAxisLayoutContainer();

    // An item without a fitting template is left out, after an error. No item has a view yet.
    void SetupContainer(const TemplateDictionary &templates, const std::vector<ListItem> &items);
    // An index that is out of range is ignored.
    void AddDataAt(int insertIndex, const ListItem &newData);
    void RemoveDataAt(int removeIndex);
    // Both destroy all views; the second one forgets the templates too.
    void ClearAllData();
    void Cleanup();

    // See VisibleCorners.
    void OnContainerScrolled(const Vector2 &contentStartPos, const Vector2 &contentEndPos);
    void OnContainerNotVisible();

    static void Describe(TypeDescription<PooledSingleAxisLayoutContainer> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override { Cleanup(); }

private:
    // What is said of a template that is missing, null, or without a view. They get the index and the item's type.
    using Complaints = std::array<std::string_view, 3>;

    int Count() const { return int(data.size()); }
    const ScrollObject *TemplateOf(const ListItem &item, int index, const Complaints &complaints) const;
    void Insert(int index, const ListItem &item, const ScrollObject &prototype);
    // Each with one gap.
    float LengthOfItems(int from, int end) const;
    void UpdatePadding();

    SceneObject *Allocate(SceneObject &prototype);
    ScrollObject *GetSingleAxisScrollObject(int index, int place);
    void ReleaseView(ScrollObject &view);

    bool hidePaddingWhenEmpty = false;
    Ref<LayoutGroup> layoutGroup;

    // As the group has them at first.
    RectTransform::Axis axis = RectTransform::Axis::Vertical;
    int paddingFront = 0;
    int paddingBack = 0;
    float spacing = 0;

    TemplateDictionary templateDictionary;
    std::vector<ListItem> data;
    std::vector<float> sizes;
    Norvex::SceneObjectPool objectPool;
    Norvex::ListWindow<ScrollObject> window;
};

}
