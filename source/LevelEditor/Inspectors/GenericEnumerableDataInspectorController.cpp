#include "LevelEditor/Inspectors/GenericEnumerableDataInspectorController.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Workbench/Dialogs.h"

namespace LevelEditor {

using Self = GenericEnumerableDataInspectorController;
using Norvex::IconList;

DESCRIBED_ENUM(GenericEnumerableDataInspectorController::WarnActionFlags,
               "LevelEditor.GenericEnumerableDataInspectorController.WarnActionFlags",
               {"None", Self::WarnActionFlags::None}, {"AddItem", Self::WarnActionFlags::AddItem},
               {"DeleteItem", Self::WarnActionFlags::DeleteItem})

void Self::OnCreated() {
    itemsListView->Selected.Add(Delegate(this, &Self::OnListViewItemSelect));
    itemDataListView->OnDataChanged.Add(Delegate(this, &Self::OnItemDataChanged));
    if (auto *const dropping = itemsListView->GetComponent<Norvex::RowDropSupport>())
        dropping->SetEnabled(DragDropReordering);
}

void Self::OnDestroyed() {
    if (itemsListView)
        itemsListView->Selected.Remove(Delegate(this, &Self::OnListViewItemSelect));
    if (itemDataListView)
        itemDataListView->OnDataChanged.Remove(Delegate(this, &Self::OnItemDataChanged));
}

// --- The elements ---

Self::Item Self::NewItem(int index, Element element) const {
    const auto item = std::make_shared<Norvex::IconListItem>("", nullptr, std::move(element));
    if (AsyncSetItemIconDelegate)
        AsyncSetItemIconDelegate(index, item->data, item);
    return item;
}

void Self::Initialize(std::vector<Element> items, bool restoreSelection) {
    const int selectedBefore = restoreSelection ? SelectedIdx() : -1;
    itemsToEdit = std::move(items);
    std::vector<Item> shown;
    for (const Element &element : itemsToEdit)
        shown.push_back(NewItem(int(shown.size()), element));
    const auto list = std::make_shared<IconList>(std::move(shown));
    list->Changed.Add(Delegate(this, &Self::OnItemsChanged));
    // The new list begins without a selection.
    itemsListView->SetSelectedIndices({});
    itemsListView->SetDataSource(list);
    // Once the rows have followed.
    list->Changed.Add(Delegate(this, &Self::UpdateItems));
    UpdateItems();
    if (list->IsEmpty())
        itemDataListView->SetDataSource(nullptr);
    else if (selectedBefore >= 0 || DoInitialSelect)
        itemsListView->Select(std::clamp(selectedBefore, 0, list->Count() - 1));
}

void Self::OnItemsChanged() {
    if (SyncEnumerableDataSourceToModelDelegate)
        SyncEnumerableDataSourceToModelDelegate(MainDataSource()->Items());
}

void Self::UpdateItems() {
    // Without any element there are no fields.
    itemDataListView->Host()->SetActive(!MainDataSource()->IsEmpty());
    for (int i = 0; i < MainDataSource()->Count(); ++i)
        UpdateListViewItem(i);
}

void Self::UpdateListViewItem(int idx) {
    if (idx < 0 || idx >= MainDataSource()->Count())
        return;
    const Item item = (*MainDataSource())[idx];
    item->name = GetItemNameDelegate ? GetItemNameDelegate(idx, item->data) : ElementPrefix + " " + std::to_string(idx);
    if (GetItemIconDelegate || !AsyncSetItemIconDelegate)
        item->icon = GetItemIconDelegate ? GetItemIconDelegate(idx, item->data) : nullptr;
    if (AsyncSetItemIconDelegate)
        AsyncSetItemIconDelegate(idx, item->data, item);
    if (!item->icon && nullSpriteBehavior == Norvex::NullSpriteBehavior::UseColor)
        item->icon = ContentLoader::Current().Load<Sprite>("ui/desktop/pictures/round");
    item->iconColor = GetItemColorDelegate ? GetItemColorDelegate(idx, item->data) : Color::White;
    if (auto *const row = itemsListView->GetItemComponent(idx))
        row->SetData(item);
}

void Self::OnListViewItemSelect(int itemIdx) {
    if (itemIdx >= 0 && itemIdx < MainDataSource()->Count() && InitializeItemListViewDelegate)
        InitializeItemListViewDelegate((*MainDataSource())[itemIdx]->data, *itemDataListView);
}

void Self::OnItemDataChanged() {
    const Item item = SelectedItem();
    if (ItemDataChanged)
        ItemDataChanged(item ? item->data : Element(), *itemDataListView, SelectedIdx());
    UpdateItems();
}

void Self::UpdateItemDataSource() {
    itemDataListView->DataSource()->OnChanged();
    OnItemDataChanged();
}

// --- Adding and deleting ---

void Self::SelectAndShow(int index) {
    itemsListView->Select(index);
    itemsListView->ScrollTo(index);
}

void Self::AddItem() {
    if (Warns(WarnActionFlags::AddItem))
        DefaultWarnAction(WarnActionFlags::AddItem, {this, &Self::DoAddItem});
    else
        DoAddItem();
}

void Self::DoAddItem() {
    const int index = MainDataSource()->Count();
    MainDataSource()->Add(NewItem(index, CreateItemInstDelegate ? CreateItemInstDelegate() : Element()));
    SelectAndShow(index);
}

void Self::DeleteItem() {
    if (Warns(WarnActionFlags::DeleteItem))
        DefaultWarnAction(WarnActionFlags::DeleteItem, {this, &Self::DoDeleteItem});
    else
        DoDeleteItem();
}

void Self::DoDeleteItem() {
    const int index = SelectedIdx();
    if (index < 0)
        return;
    if (RemoveItemDelegate)
        RemoveItemDelegate(SelectedItem()->data);
    MainDataSource()->RemoveAt(index);
    if (MainDataSource()->IsEmpty())
        itemDataListView->SetDataSource(nullptr);
    else
        SelectAndShow(std::max(0, index - 1));
}

void Self::DefaultWarnAction(WarnActionFlags action, Action affirmCB) {
    if (UserSettingsDefinition::Instance().bypassDialogWarnings)
        return affirmCB();
    const std::string said = GetWarnActionStringDelegate ? GetWarnActionStringDelegate(action) : "";
    PexlarUtils::ShowOKCancelDialog(GetTransform(), NameOf(action),
                                    said.empty() ? "Are you sure you want to perform action?" : said,
                                    {this, [affirmCB] { return affirmCB(), true; }});
}

void Self::Describe(TypeDescription<Self> type) {
    type.Base<Component>()
        .Fields<&Self::itemsListView, &Self::itemDataListView, &Self::nullSpriteBehavior, &Self::DragDropReordering,
                &Self::DoInitialSelect, &Self::ElementPrefix, &Self::warnOnActions>()
        .Method<&Self::AddItem>("AddItem")
        .Method<&Self::DeleteItem>("DeleteItem");
}
DESCRIBED_TYPE(GenericEnumerableDataInspectorController, "LevelEditor.GenericEnumerableDataInspectorController")

}
