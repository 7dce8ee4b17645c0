/*
 * Lays out a row or column whose items may differ in length, taking each length from the item's
 * template before there is a view. SetupContainer and AddDataAt look up the template and store
 * item and length at the same index. OnContainerScrolled walks along the lengths to find the
 * visible range and moves the window there; the window takes views from the pool or gives them
 * back, and UpdatePadding fills in for the rest. OnCreated has to come first, as it reads the
 * axis, paddings and spacing.
 */
#include "Game/UI/Lists/PooledSingleAxisLayoutContainer.h"

#include "Engine/UI/Lists/ListGeometry.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Instantiate.h"

#include <numeric>

namespace Tarrowby {

using namespace Norvex;

PooledSingleAxisLayoutContainer::PooledSingleAxisLayoutContainer()
    : objectPool([this](SceneObject &prototype) { return Allocate(prototype); }),
      window([this](int index, int place) { return GetSingleAxisScrollObject(index, place); },
             [this](ScrollObject &view) { ReleaseView(view); }) {}

void PooledSingleAxisLayoutContainer::OnCreated() {
    if (!layoutGroup)
        layoutGroup = GetComponent<LayoutGroup>();
    const auto line = dynamic_cast<const LinearLayoutGroup *>(&*layoutGroup);
    if (!line)
        return Console::Error(
            Format("LayoutContainer has a non-supported layout group {0}", Type::OfObject(*layoutGroup).Name()));
    axis = ScrollAxis(dynamic_cast<const VerticalLayoutGroup *>(line) != nullptr);
    // Read once, because UpdatePadding later overwrites the group's paddings with the room of
    // hidden items. If the group has 8 in front and 20 in total, 12 are left for the back.
    paddingFront = int(line->Padding().Before(axis));
    paddingBack = int(line->Padding().Of(axis)) - paddingFront;
    spacing = line->Spacing();
}

// --- Items ---

void PooledSingleAxisLayoutContainer::SetupContainer(const TemplateDictionary &templates,
                                                     const std::vector<ListItem> &items) {
    constexpr Complaints complaints{
        "Template not set for {1} in the templateDictionary passed in",
        "Template is null for {1} in the templateDictionary passed in",
        "Template with id {1} in the templateDictionary passed in does not have a ScrollObject component"};
    // Cleanup empties templateDictionary, so the templates argument must not refer to that member.
    Cleanup();
    templateDictionary = templates;
    // Items that are left out take no index, so later calls have to count only the items that were
    // kept.
    for (const ListItem &item : items)
        if (const ScrollObject *prototype = TemplateOf(item, Count(), complaints))
            Insert(Count(), item, *prototype);
    UpdatePadding();
}

void PooledSingleAxisLayoutContainer::AddDataAt(int insertIndex, const ListItem &newData) {
    constexpr Complaints complaints{
        "Failed to add data at index {0} since TemplateId {1} doesn't have an associated template",
        "Failed to add data at index {0} since template with id {1} in the templateDictionary is null",
        "Failed to add data at index {0} since template with id {1} in the templateDictionary does not have a "
        "ScrollObject component"};
    if (insertIndex < 0 || insertIndex > Count())
        return;
    const ScrollObject *prototype = TemplateOf(newData, insertIndex, complaints);
    if (!prototype)
        return;
    Insert(insertIndex, newData, *prototype);
    window.OnInserted(insertIndex);
    UpdatePadding();
}

void PooledSingleAxisLayoutContainer::RemoveDataAt(int removeIndex) {
    if (removeIndex < 0 || removeIndex >= Count())
        return;
    data.erase(data.begin() + removeIndex);
    sizes.erase(sizes.begin() + removeIndex);
    window.OnRemoved(removeIndex, Count());
    UpdatePadding();
}

void PooledSingleAxisLayoutContainer::ClearAllData() {
    // A copy, because SetupContainer clears the member before it reads its argument.
    const TemplateDictionary templates = templateDictionary;
    SetupContainer(templates, {});
}

void PooledSingleAxisLayoutContainer::Cleanup() {
    // The views go back to the pool first, while their objects still exist.
    window.Clear();
    templateDictionary.clear();
    data.clear();
    sizes.clear();
    objectPool.DestroyAll();
}

const ScrollObject *PooledSingleAxisLayoutContainer::TemplateOf(const ListItem &item, int index,
                                                                const Complaints &complaints) const {
    const auto found = templateDictionary.find(item->TemplateType());
    const bool isListed = found != templateDictionary.end();
    const bool isThere = isListed && found->second;
    const ScrollObject *prototype = isThere ? found->second->GetComponent<ScrollObject>() : nullptr;
    // The two flags add up to the index of the text: 0 for a type that is not listed, 1 for a null
    // template, 2 for one without a ScrollObject.
    if (!prototype)
        Console::Error(Format(complaints[size_t(isListed) + size_t(isThere)], index, NameOf(item->TemplateType())));
    return prototype;
}

void PooledSingleAxisLayoutContainer::Insert(int index, const ListItem &item, const ScrollObject &prototype) {
    data.insert(data.begin() + index, item);
    sizes.insert(sizes.begin() + index, Along(prototype.GetSize(), axis));
}

// --- Scrolling ---

void PooledSingleAxisLayoutContainer::OnContainerScrolled(const Vector2 &contentStartPos,
                                                          const Vector2 &contentEndPos) {
    if (data.empty())
        return;
    const float start = Along(contentStartPos, axis);
    const float end = Along(contentEndPos, axis);
    int first = 0;
    float itemEnd = float(paddingFront) + sizes.front();
    // With a front padding of 10, a spacing of 5 and items of 50, the ends are 60, 115, 170 and
    // 225. A viewport from 70 to 180 skips item 0 and starts at item 1.
    while (itemEnd <= start && ++first < Count())
        itemEnd += spacing + sizes[size_t(first)];
    // The viewport ends before the first item or starts behind the last one. In the second case,
    // first equals Count() and must not be used as an index.
    if (end < float(paddingFront) || first == Count())
        return OnContainerNotVisible();

    int last = first;
    // The next item starts at itemEnd + spacing. In the example above, items 2 and 3 start at 120
    // and 175, so last becomes 3, although only 5 units of it are visible.
    while (last + 1 < Count() && itemEnd + spacing <= end)
        itemEnd += spacing + sizes[size_t(++last)];
    if (window.MoveTo(first, last))
        UpdatePadding();
}

void PooledSingleAxisLayoutContainer::OnContainerNotVisible() {
    window.Clear();
    UpdatePadding();
}

float PooledSingleAxisLayoutContainer::LengthOfItems(int from, int end) const {
    return std::accumulate(sizes.begin() + from, sizes.begin() + end, spacing * float(end - from));
}

void PooledSingleAxisLayoutContainer::UpdatePadding() {
    if (data.empty() && hidePaddingWhenEmpty)
        return SetEndPaddings(*layoutGroup, axis, 0, 0);
    // Each hidden item counts with one gap, the one between it and its neighbour. Without views
    // there is one gap fewer than items: four items of 50 with a spacing of 5 need 215. With views
    // for items 1 and 2, 55 go before and 55 after, which makes 215 again with the 105 of the
    // views.
    const float before =
        window.IsEmpty() ? std::max(LengthOfItems(0, Count()) - spacing, 0.0f) : LengthOfItems(0, window.First());
    const float after = window.IsEmpty() ? 0 : LengthOfItems(window.Last() + 1, Count());
    SetEndPaddings(*layoutGroup, axis, paddingFront + int(before), paddingBack + int(after));
}

// --- Views ---

SceneObject *PooledSingleAxisLayoutContainer::Allocate(SceneObject &prototype) {
    SceneObject *object = Instantiate(&prototype, GetTransform());
    object->SetActive(false);
    return object;
}

ScrollObject *PooledSingleAxisLayoutContainer::GetSingleAxisScrollObject(int index, int place) {
    constexpr Complaints complaints{
        "Trying to grab scroll object for index {0} with templateId {1} which doesn't have an associated template",
        "Trying to grab scroll object for index {0} with templateId {1} whose associated template is null",
        "Object Pooling failure. Object grabbed from pool for templateId {1} does not have a ScrollObject component"};
    const ScrollObject *prototype = TemplateOf(data[size_t(index)], index, complaints);
    // A template was found when the item was added, so this happens if it has been lost since. The
    // window then gets null in place of a view.
    if (!prototype) {
        Console::Error(Format("Object Pooling failure for data index {0}", index));
        return nullptr;
    }
    SceneObject &object = *objectPool.Get(*prototype->Host());
    object.GetTransform()->SetSiblingIndex(place);
    object.SetActive(true);
    const auto view = object.GetComponent<ScrollObject>();
    view->SetObjectData(data[size_t(index)]);
    return view;
}

void PooledSingleAxisLayoutContainer::ReleaseView(ScrollObject &view) {
    view.GetTransform()->SetAsLastSibling();
    view.ResetObject();
    view.Host()->SetActive(false);
    // Comes last, because from here on the pool may hand the object out again.
    objectPool.Release(*view.Host());
}

void PooledSingleAxisLayoutContainer::Describe(TypeDescription<PooledSingleAxisLayoutContainer> type) {
    using Self = PooledSingleAxisLayoutContainer;
    type.Base<RectComponent>().Fields<&Self::hidePaddingWhenEmpty, &Self::layoutGroup>();
}
DESCRIBED_TYPE(PooledSingleAxisLayoutContainer, "Tarrowby.PooledSingleAxisLayoutContainer")

}
