#pragma once

#include "Game/UI/Lists/ScrollObject.h"

#include "Engine/Assets/SceneObjectPool.h"
#include "Engine/UI/Lists/ListWindow.h"
#include "Hostside/Canvas/LayoutGroup.h"

#include <map>

namespace Tarrowby {

// A row or column of items, each made from one of several templates. Only the items in the viewport have views; the
// layout group's padding takes the room of the others. A ScrollViewController drives it.
class PooledSingleAxisLayoutContainer final : public RectComponent {
public:
    using TemplateDictionary = std::map<ScrollObjectTypeEnum, Ref<SceneObject>>;

    PooledSingleAxisLayoutContainer();

    // Replaces the templates and the items, which get views at the next scroll. An item without a fitting template is
    // left out, and an error is logged.
    void SetupContainer(const TemplateDictionary &templates, const std::vector<ListItem> &items);
    // An index that is out of range is ignored.
    void AddDataAt(int insertIndex, const ListItem &newData);
    void RemoveDataAt(int removeIndex);
    // Removes all items and destroys all views. Cleanup also forgets the templates.
    void ClearAllData();
    void Cleanup();

    // Updates the views after a scroll. The positions are the viewport's corners, as VisibleCorners calculates them.
    void OnContainerScrolled(const Vector2 &contentStartPos, const Vector2 &contentEndPos);
    void OnContainerNotVisible();

    static void Describe(TypeDescription<PooledSingleAxisLayoutContainer> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override { Cleanup(); }

private:
    // The error texts for a template that is missing, null, or without a view. {0} is the item's index, {1} its type.
    using Complaints = std::array<std::string_view, 3>;

    int Count() const { return int(data.size()); }
    const ScrollObject *TemplateOf(const ListItem &item, int index, const Complaints &complaints) const;
    void Insert(int index, const ListItem &item, const ScrollObject &prototype);
    // The length of the items from "from" to the one before "end", with one gap for each item.
    float LengthOfItems(int from, int end) const;
    void UpdatePadding();

    SceneObject *Allocate(SceneObject &prototype);
    ScrollObject *GetSingleAxisScrollObject(int index, int place);
    void ReleaseView(ScrollObject &view);

    bool hidePaddingWhenEmpty = false;
    Ref<LayoutGroup> layoutGroup;

    // The direction, the paddings and the spacing that the layout group had at the start.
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
