#pragma once

#include "Engine/UI/Desktop/ListViewCombo.h"
#include "Engine/UI/Desktop/ListViewIcons.h"
#include "LevelEditor/Fields/ListViewGenericData.h"

#include <functional>

namespace LevelEditor {

// Edits data that is a list: its elements with their names and icons, and beside them the fields of the one that is
// selected. The owner hands over the elements, and says by these functions what they are; each may be left out.
class GenericEnumerableDataInspectorController final : public Component {
public:
    // Whatever the owner edits.
    using Element = std::any;
    using Item = std::shared_ptr<Norvex::IconListItem>;
    // Bits: what asks before it is done.
    enum class WarnActionFlags : int32_t { None = 0, AddItem = 1, DeleteItem = 2 };

    std::function<Element()> CreateItemInstDelegate;
    // The element is about to be deleted.
    std::function<void(const Element &element)> RemoveItemDelegate;
    // Others refer to the elements by place: this stands there then, and the others keep theirs.
    std::function<Element()> EmptyItemDelegate;
    // Fills the list with the fields of the element.
    std::function<void(const Element &element, ListViewGenericData &fields)> InitializeItemListViewDelegate;
    std::function<void(const Element &element, ListViewGenericData &fields, int index)> ItemDataChanged;
    // Elements were added or removed, or stand in another order. Each item has its element as its data.
    std::function<void(const std::vector<Item> &items)> SyncEnumerableDataSourceToModelDelegate;
    std::function<std::string(int index, const Element &element)> GetItemNameDelegate;
    std::function<Sprite *(int index, const Element &element)> GetItemIconDelegate;
    std::function<Color(int index, const Element &element)> GetItemColorDelegate;
    std::function<std::string(WarnActionFlags action)> GetWarnActionStringDelegate;
    // Gives the item its icon later.
    std::function<void(int index, const Element &element, const Item &item)> AsyncSetItemIconDelegate;
    // Begins the names of elements without one.
    std::string ElementPrefix = "Element";

    void Initialize(std::vector<Element> items, bool restoreSelection = false);
    void AddItem();
    void DeleteItem();

    // They show the names, icons and colours of the elements as they are now.
    void UpdateItems();
    void UpdateListViewItem(int idx);
    void UpdateSelectedListItem() { UpdateListViewItem(SelectedIdx()); }
    // Its owner has changed the fields.
    void UpdateItemDataSource();
    void ReInitializeItemListView() { OnListViewItemSelect(SelectedIdx()); }
    // Asks, unless the user doesn't want to be asked.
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
    // Whether the elements can be dragged into another order.
    bool DragDropReordering = false;
    bool DoInitialSelect = false;
    WarnActionFlags warnOnActions = WarnActionFlags::None;

    std::vector<Element> itemsToEdit;
};

}
