#pragma once

#include "Engine/UI/Desktop/ListViewCombo.h"
#include "Engine/UI/Desktop/ListViewIcons.h"
#include "LevelEditor/Fields/ListViewGenericData.h"

#include <functional>

namespace LevelEditor {

// Edits a list: shows the names and icons of its elements, and the fields of the selected one. The owner describes the
// elements by the callbacks below. Each may be left out.
class GenericEnumerableDataInspectorController final : public Component {
public:
    // An element of the owner's data, of any type.
    using Element = std::any;
    using Item = std::shared_ptr<Norvex::IconListItem>;
    // Bit flags: the actions before which the user is asked.
    enum class WarnActionFlags : int32_t { None = 0, AddItem = 1, DeleteItem = 2 };

    std::function<Element()> CreateItemInstDelegate;
    // Called before an element is deleted.
    std::function<void(const Element &element)> RemoveItemDelegate;
    // Set this if others refer to the elements by index: a deleted element is then replaced by the returned one, so
    // that the indices stay.
    std::function<Element()> EmptyItemDelegate;
    // Fills the list with the fields of the element.
    std::function<void(const Element &element, ListViewGenericData &fields)> InitializeItemListViewDelegate;
    std::function<void(const Element &element, ListViewGenericData &fields, int index)> ItemDataChanged;
    // Stores the new list after elements were added, removed or moved. Each item's `data` is its element.
    std::function<void(const std::vector<Item> &items)> SyncEnumerableDataSourceToModelDelegate;
    std::function<std::string(int index, const Element &element)> GetItemNameDelegate;
    std::function<Sprite *(int index, const Element &element)> GetItemIconDelegate;
    std::function<Color(int index, const Element &element)> GetItemColorDelegate;
    std::function<std::string(WarnActionFlags action)> GetWarnActionStringDelegate;
    // Sets the item's icon, at once or later, since some icons take a while to make.
    std::function<void(int index, const Element &element, const Item &item)> AsyncSetItemIconDelegate;
    // The beginning of names such as "Element 3", for elements without a name.
    std::string ElementPrefix = "Element";

    void Initialize(std::vector<Element> items, bool restoreSelection = false);
    void AddItem();
    void DeleteItem();

    // Updates the names, icons and colours of all elements in the list.
    void UpdateItems();
    void UpdateListViewItem(int idx);
    void UpdateSelectedListItem() { UpdateListViewItem(SelectedIdx()); }
    // Updates the list of fields. Call it after changing them.
    void UpdateItemDataSource();
    void ReInitializeItemListView() { OnListViewItemSelect(SelectedIdx()); }
    // Asks the user before the action, unless his settings switch such questions off.
    void DefaultWarnAction(WarnActionFlags action, Action affirmCB);

    Item SelectedItem() const { return itemsListView->SelectedItem(); }
    const std::shared_ptr<Norvex::IconList> &MainDataSource() const { return itemsListView->DataSource(); }
    int SelectedIdx() const { return itemsListView->SelectedIndex(); }
    void SetSelectedIdx(int idx) { itemsListView->SetSelectedIndex(idx); }
    bool ForceSelect() const { return itemsListView->IsSelectionForced(); }
    void SetForceSelect(bool does) { itemsListView->SetSelectionForced(does); }
    ListViewGenericData *ItemDataListView() const { return itemDataListView.Get(); }

    static void Describe(TypeDescription<GenericEnumerableDataInspectorController> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    Item NewItem(int index, Element element) const;
    void SelectAndShow(int index);
    void DoAddItem();
    void DoDeleteItem();
    bool Warns(WarnActionFlags action) const { return (int32_t(warnOnActions) & int32_t(action)) != 0; }
    void OnListViewItemSelect(int itemIdx);
    void OnItemDataChanged();
    void OnItemsChanged();

    Ref<Norvex::ListViewIcons> itemsListView;
    Ref<ListViewGenericData> itemDataListView;
    // What is shown for elements without an icon.
    Norvex::NullSpriteBehavior nullSpriteBehavior = Norvex::NullSpriteBehavior::DisableIcon;
    bool DragDropReordering = false;
    bool DoInitialSelect = false;
    WarnActionFlags warnOnActions = WarnActionFlags::None;

    std::vector<Element> itemsToEdit;
};

}
