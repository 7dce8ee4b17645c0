#pragma once

#include "Engine/UI/Desktop/DesktopList.h"
#include "Engine/UI/Desktop/ObservableList.h"

#include <unordered_map>

namespace Norvex {

// A row that shows items of one type. Each row template has a subclass of it.
template <typename T>
class ListViewItem : public DesktopRow {
public:
    const T &Item() const { return item; }
    virtual void SetData(const T &newItem) = 0;

private:
    template <typename, typename>
    friend class ListViewCustom;

    T item{};
};

// A list of items of one type, which are shown by rows of one class:
//
//     class ListViewGoals final : public ListViewCustom<GoalRow, std::shared_ptr<Goal>> { ... };
//
// Items are compared with ==: an item that still exists after a change stays selected.
template <typename Row, typename T>
class ListViewCustom : public DesktopList {
public:
    using Item = T;
    using Items = ObservableList<T>;

    ~ListViewCustom() override { EndLife(); }

    const std::shared_ptr<Items> &DataSource() const { return items; }
    // Null stands for an empty list.
    virtual void SetDataSource(std::shared_ptr<Items> newItems) {
        if (items)
            items->Changed.Remove(Delegate(this, &ListViewCustom::FollowItems));
        items = newItems ? std::move(newItems) : std::make_shared<Items>();
        if (comparison)
            items->SetComparison(comparison);
        items->Changed.Add(Delegate(this, &ListViewCustom::FollowItems));
        FollowItems();
    }
    // Keeps the items sorted. Null leaves their order as it is.
    void SetComparison(typename Items::Comparison newComparison) {
        comparison = std::move(newComparison);
        items->SetComparison(comparison);
    }

    // The item that was selected last; an empty one if there is none.
    T SelectedItem() const { return selectedItems.empty() ? T() : selectedItems.back(); }
    // The items, in the order in which they were selected.
    const std::vector<T> &SelectedItems() const { return selectedItems; }

    // Returns null if the item isn't in view.
    Row *GetItemComponent(int index) { return static_cast<Row *>(RowAt(index)); }

protected:
    ListViewCustom() {
        items = std::make_shared<Items>();
        items->Changed.Add(Delegate(this, &ListViewCustom::FollowItems));
    }

    // Add handlers to the events of a new row, and remove them before the row is removed.
    virtual void AddCallback(Row &row) {}
    virtual void RemoveCallback(Row &row) {}
    virtual float HeightOf(const T &item) const { return UsualHeight(); }
    virtual bool IsSelectable(const T &item) const { return true; }

    int CountItems() const override { return items->Count(); }
    float MeasureItem(int index) const override { return HeightOf((*items)[index]); }
    bool MaySelect(int index) const override { return IsSelectable((*items)[index]); }
    void ShowItem(DesktopRow &row, int index) override {
        Row &own = static_cast<Row &>(row);
        ListViewItem<T> &shown = own;
        shown.item = (*items)[index];
        own.SetData(shown.item);
    }
    bool ShowsItem(const DesktopRow &row, int index) const override {
        return index < items->Count() && static_cast<const ListViewItem<T> &>(row).item == (*items)[index];
    }
    void OnRowAdded(DesktopRow &row) override { AddCallback(static_cast<Row &>(row)); }
    void OnRowRemoved(DesktopRow &row) override { RemoveCallback(static_cast<Row &>(row)); }
    void OnSelectionSet() override {
        selectedItems.clear();
        for (const int index : SelectedIndices())
            selectedItems.push_back((*items)[index]);
    }
    std::vector<int> FindSelected() override {
        std::vector<int> found;
        const std::vector<int> &former = SelectedIndices();
        bool haveMoved = false;
        for (size_t i = 0; i < selectedItems.size() && !haveMoved; ++i) {
            found.push_back(former[i]);
            haveMoved = former[i] >= items->Count() || !((*items)[former[i]] == selectedItems[i]);
        }
        if (!haveMoved)
            return found;
        found.clear();
        std::unordered_map<T, int> places;
        for (int index = items->Count() - 1; index >= 0; --index)
            places[(*items)[index]] = index;
        for (const T &item : selectedItems) {
            if (const auto place = places.find(item); place != places.end())
                found.push_back(place->second);
        }
        return found;
    }
    bool Drop(DesktopList &source, const std::vector<int> &dragged, const DropPlace &place) override {
        auto &from = static_cast<ListViewCustom &>(source);
        std::vector<T> moved;
        for (const int index : dragged)
            moved.push_back((*from.items)[index]);
        int gap = place.Gap();
        const std::shared_ptr<Items> kept = items;
        const bool isWithin = from.items == items;
        items->BeginUpdate();
        if (!isWithin)
            from.items->BeginUpdate();
        for (size_t i = dragged.size(); i-- > 0;) {
            from.items->RemoveAt(dragged[i]);
            gap -= isWithin && dragged[i] < place.Gap();
        }
        for (size_t i = 0; i < moved.size(); ++i)
            items->Insert(gap + int(i), moved[i]);
        if (!isWithin)
            from.items->EndUpdate();
        items->EndUpdate();
        std::vector<int> now(moved.size());
        for (size_t i = 0; i < now.size(); ++i)
            now[i] = gap + int(i);
        SetSelectedIndices(now);
        return true;
    }
    std::optional<DropPlace> FindDropPlace(const DesktopList &source, int index, float part) const override {
        const bool isOfKind = dynamic_cast<const ListViewCustom *>(&source) != nullptr;
        return isOfKind ? DesktopList::FindDropPlace(source, index, part) : std::nullopt;
    }

private:
    void FollowItems() { OnItemsChanged(); }

    std::shared_ptr<Items> items;
    typename Items::Comparison comparison;
    std::vector<T> selectedItems;
};

// Lets a list change the copy of a dragged row that follows the pointer, and learn where the row was dropped.
template <typename Row, typename T>
class ListViewCustomDragSupport : public RowDragSupport {
public:
    virtual T GetData(const Row &row) const { return row.Item(); }
    // Changes the copy of the row that follows the pointer. The copy already shows the dragged item.
    virtual void SetDragInfoData(const T &data) {}
    virtual void Dropped(bool isSuccess, int dropIndex) {}

    void OnDragged(DesktopRow &image) final { SetDragInfoData(GetData(static_cast<const Row &>(image))); }
    void OnDropped(DesktopRow &, bool isSuccess, int dropIndex) final { Dropped(isSuccess, dropIndex); }
};

}
