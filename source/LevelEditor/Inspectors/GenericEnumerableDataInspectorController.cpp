/*
 * Shows a list of elements of any type beside the fields of the selected one, and keeps both in
 * step with the owner's data through callbacks. Initialize wraps each element in a list item and
 * sets the data source that the other methods work on. Adding and deleting change that data
 * source, whose Changed event first hands the items back to the owner and then redraws the rows.
 * An edited field takes another path: it goes to ItemDataChanged, and the rows are redrawn
 * afterwards, since names and icons may depend on the fields.
 */
#include "LevelEditor/Inspectors/GenericEnumerableDataInspectorController.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Workbench/Dialogs.h"

namespace LevelEditor {

using EnumerableInspector = GenericEnumerableDataInspectorController;
using Norvex::IconList;

DESCRIBED_ENUM(GenericEnumerableDataInspectorController::WarnActionFlags,
               "LevelEditor.GenericEnumerableDataInspectorController.WarnActionFlags",
               {"None", EnumerableInspector::WarnActionFlags::None},
               {"AddItem", EnumerableInspector::WarnActionFlags::AddItem},
               {"DeleteItem", EnumerableInspector::WarnActionFlags::DeleteItem})

void EnumerableInspector::OnCreated() {
    itemsListView->Selected.Add(Delegate(this, &EnumerableInspector::OnListViewItemSelect));
    itemDataListView->OnDataChanged.Add(Delegate(this, &EnumerableInspector::OnItemDataChanged));
    if (auto *const dropping = itemsListView->GetComponent<Norvex::RowDropSupport>())
        dropping->SetEnabled(DragDropReordering);
}

void EnumerableInspector::OnDestroyed() {
    // Either view may be gone before this component, so each is checked on its own.
    if (itemsListView)
        itemsListView->Selected.Remove(Delegate(this, &EnumerableInspector::OnListViewItemSelect));
    if (itemDataListView)
        itemDataListView->OnDataChanged.Remove(Delegate(this, &EnumerableInspector::OnItemDataChanged));
}

// --- The elements ---

EnumerableInspector::Item EnumerableInspector::NewItem(int index, Element element) const {
    const auto item = std::make_shared<Norvex::IconListItem>("", nullptr, std::move(element));
    // UpdateListViewItem asks for the icon again at each redraw, so the callback has to cope with
    // repeated calls for the same item.
    if (AsyncSetItemIconDelegate)
        AsyncSetItemIconDelegate(index, item->data, item);
    return item;
}

void EnumerableInspector::Initialize(std::vector<Element> items, bool restoreSelection) {
    // Read before the data source is replaced, since the index belongs to the old list. -1 stands
    // for nothing to restore.
    const int selectedBefore = restoreSelection ? SelectedIdx() : -1;
    itemsToEdit = std::move(items);
    std::vector<Item> shown;
    for (const Element &element : itemsToEdit)
        shown.push_back(NewItem(int(shown.size()), element));
    const auto list = std::make_shared<IconList>(std::move(shown));
    // Added before SetDataSource, so that the owner has stored the new list by the time the rows
    // are redrawn.
    list->Changed.Add(Delegate(this, &EnumerableInspector::OnItemsChanged));
    itemsListView->SetSelectedIndices({});
    itemsListView->SetDataSource(list);
    // This handler is added after the list view's own, so that the rows are up to date when it is called.
    list->Changed.Add(Delegate(this, &EnumerableInspector::UpdateItems));
    // The handlers above run only on later changes, so the first names and icons are set by this
    // call.
    UpdateItems();
    // The old index is clamped to the new list: 5 becomes 2 if three elements are left. With
    // DoInitialSelect and no old index, -1 becomes 0, the first element.
    if (list->IsEmpty())
        itemDataListView->SetDataSource(nullptr);
    else if (selectedBefore >= 0 || DoInitialSelect)
        itemsListView->Select(std::clamp(selectedBefore, 0, list->Count() - 1));
}

void EnumerableInspector::OnItemsChanged() {
    if (SyncEnumerableDataSourceToModelDelegate)
        SyncEnumerableDataSourceToModelDelegate(MainDataSource()->Items());
}

// Redoes all rows, as names may contain the index: once element 1 is deleted, "Element 2" has to
// become "Element 1".
void EnumerableInspector::UpdateItems() {
    // Without elements there are no fields to show.
    itemDataListView->Host()->SetActive(!MainDataSource()->IsEmpty());
    for (int i = 0; i < MainDataSource()->Count(); ++i)
        UpdateListViewItem(i);
}

void EnumerableInspector::UpdateListViewItem(int idx) {
    // Without a selection the index is -1, so UpdateSelectedListItem may be called at any time
    // after Initialize.
    if (idx < 0 || idx >= MainDataSource()->Count())
        return;
    const Item item = (*MainDataSource())[idx];
    item->name = GetItemNameDelegate ? GetItemNameDelegate(idx, item->data) : ElementPrefix + " " + std::to_string(idx);
    // If only the asynchronous callback is set, the present icon stays until that callback
    // replaces it. If both are set, the immediate icon is shown first.
    if (GetItemIconDelegate || !AsyncSetItemIconDelegate)
        item->icon = GetItemIconDelegate ? GetItemIconDelegate(idx, item->data) : nullptr;
    if (AsyncSetItemIconDelegate)
        AsyncSetItemIconDelegate(idx, item->data, item);
    // An asynchronous icon that hasn't arrived yet counts as missing here, so the round picture
    // fills in for it.
    if (!item->icon && nullSpriteBehavior == Norvex::NullSpriteBehavior::UseColor)
        item->icon = ContentLoader::Current().Load<Sprite>("ui/desktop/pictures/round");
    item->iconColor = GetItemColorDelegate ? GetItemColorDelegate(idx, item->data) : Color::White;
    if (auto *const row = itemsListView->GetItemComponent(idx))
        row->SetData(item);
}

void EnumerableInspector::OnListViewItemSelect(int itemIdx) {
    if (itemIdx >= 0 && itemIdx < MainDataSource()->Count() && InitializeItemListViewDelegate)
        InitializeItemListViewDelegate((*MainDataSource())[itemIdx]->data, *itemDataListView);
}

// Field edits don't pass through SyncEnumerableDataSourceToModelDelegate, so the owner has to
// store them in ItemDataChanged. Without a selected item it gets an empty element.
void EnumerableInspector::OnItemDataChanged() {
    const Item item = SelectedItem();
    if (ItemDataChanged)
        ItemDataChanged(item ? item->data : Element(), *itemDataListView, SelectedIdx());
    UpdateItems();
}

// Takes the same path as an edit by the user, so ItemDataChanged is called too. Calling this from
// within ItemDataChanged would therefore never end.
void EnumerableInspector::UpdateItemDataSource() {
    itemDataListView->DataSource()->OnChanged();
    OnItemDataChanged();
}

// --- Adding and deleting ---

void EnumerableInspector::SelectAndShow(int index) {
    itemsListView->Select(index);
    itemsListView->ScrollTo(index);
}

void EnumerableInspector::AddItem() {
    if (Warns(WarnActionFlags::AddItem))
        DefaultWarnAction(WarnActionFlags::AddItem, {this, &EnumerableInspector::DoAddItem});
    else
        DoAddItem();
}

void EnumerableInspector::DoAddItem() {
    // The count before adding is the index of the new element: 3 in a list that holds 0 to 2.
    const int index = MainDataSource()->Count();
    MainDataSource()->Add(NewItem(index, CreateItemInstDelegate ? CreateItemInstDelegate() : Element()));
    SelectAndShow(index);
}

void EnumerableInspector::DeleteItem() {
    if (Warns(WarnActionFlags::DeleteItem))
        DefaultWarnAction(WarnActionFlags::DeleteItem, {this, &EnumerableInspector::DoDeleteItem});
    else
        DoDeleteItem();
}

void EnumerableInspector::DoDeleteItem() {
    const int index = SelectedIdx();
    if (index < 0)
        return;
    // Called while the element is still in the list, so that the owner can still look it up there.
    if (RemoveItemDelegate)
        RemoveItemDelegate(SelectedItem()->data);
    // Replacing the data of an item doesn't change the list itself, so the steps that otherwise
    // follow from Changed are called by hand, in the same order. The selection stays where it is,
    // and the fields are filled again for the new element.
    if (EmptyItemDelegate) {
        SelectedItem()->data = EmptyItemDelegate();
        OnItemsChanged();
        UpdateItems();
        return ReInitializeItemListView();
    }
    MainDataSource()->RemoveAt(index);
    // Selects the element before the deleted one: after deleting 2, that is 1. After deleting 0,
    // it is the new 0.
    if (MainDataSource()->IsEmpty())
        itemDataListView->SetDataSource(nullptr);
    else
        SelectAndShow(std::max(0, index - 1));
}

void EnumerableInspector::DefaultWarnAction(WarnActionFlags action, Action affirmCB) {
    if (UserSettingsDefinition::Instance().bypassDialogWarnings)
        return affirmCB();
    const std::string said = GetWarnActionStringDelegate ? GetWarnActionStringDelegate(action) : "";
    PexlarUtils::ShowOKCancelDialog(GetTransform(), NameOf(action),
                                    said.empty() ? "Are you sure you want to perform action?" : said,
                                    {this, [affirmCB] { return affirmCB(), true; }});
}

void EnumerableInspector::Describe(TypeDescription<EnumerableInspector> type) {
    type.Base<Component>()
        .Fields<&EnumerableInspector::itemsListView, &EnumerableInspector::itemDataListView,
                &EnumerableInspector::nullSpriteBehavior, &EnumerableInspector::DragDropReordering,
                &EnumerableInspector::DoInitialSelect, &EnumerableInspector::ElementPrefix,
                &EnumerableInspector::warnOnActions>()
        .Methods<&EnumerableInspector::AddItem, &EnumerableInspector::DeleteItem>();
}
DESCRIBED_TYPE(GenericEnumerableDataInspectorController, "LevelEditor.GenericEnumerableDataInspectorController")

}
