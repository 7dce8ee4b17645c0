#pragma once

#include "Engine/UI/Desktop/ListViewFilterHelper.h"
#include "Engine/UI/Desktop/ListViewIcons.h"
#include "Engine/Utilities/Randomizer.h"

#include <algorithm>

namespace Norvex {

// Adds a search box to a list. Templates name the box as "filterInputField".
template <typename List, typename Helper>
class ListViewWithFilter : public List, public IFilterableListView<typename List::Item> {
public:
    using Items = typename List::Items;
    using IFilterable = IFilterableListView<typename List::Item>;

    ~ListViewWithFilter() override { this->EndLife(); }

    void SetDataSource(std::shared_ptr<Items> items) override {
        filterHelperObj.SetDataSource(items);
        List::SetDataSource(std::move(items));
    }
    const std::shared_ptr<Items> &OriginalItems() override { return filterHelperObj.OriginalItems(); }
    void SetOriginalItems(std::shared_ptr<Items> items) override { filterHelperObj.SetOriginalItems(std::move(items)); }
    const std::string &Search() const override { return filterHelperObj.Search(); }
    void SetSearch(std::string search) override { filterHelperObj.SetSearch(std::move(search)); }
    Signal<IFilterable> &OnFiltered() override { return filtered; }
    void Filter(std::string search) override { filterHelperObj.Filter(std::move(search)); }
    // Clears the search box and shows all items.
    void EndSearch() {
        if (filterInputField)
            filterInputField->SetText("");
        if (!Search().empty())
            Filter({});
    }
    void SetInteractable(bool val) override {
        List::SetInteractable(val);
        filterHelperObj.SetInteractable(val);
    }

protected:
    void OnCreated() override {
        List::OnCreated();
        filterHelperObj.Init(this->DataSource(), filterInputField.Get());
        filterHelperObj.OnFiltered.Add(Action(this, [this] { this->RaiseFiltered(filtered); }));
        // Items that were set before this object was created are shown now.
        if (filterHelperObj.OriginalItems()->Count() > 0)
            filterHelperObj.Filter({});
    }
    void OnDestroyed() override {
        filterHelperObj.Dispose();
        List::OnDestroyed();
    }

    Ref<TextField> filterInputField;

private:
    Helper filterHelperObj;
    Signal<IFilterable> filtered;
};

class ListViewIconsWithFilter : public ListViewWithFilter<ListViewIcons, ListViewIconsFilterHelper> {
public:
    static void Describe(TypeDescription<ListViewIconsWithFilter> type);
};

// Helps tools to process the rows of a searchable list one by one: reduces the list to the selected rows, locks it
// during the work, selects row after row, and restores everything. Must be on the list's object.
template <typename List>
class FilteredListViewUtil : public Component {
public:
    using Item = typename List::Item;
    using Items = typename List::Items;

    // Whether SetLocked(false) restores the list's rows and selection.
    bool restoreCachedSelection = false;

    List *BaseListView() const { return baseListView.Get(); }
    int SelectedIndex() const { return baseListView->SelectedIndex(); }
    void SetSelectedIndex(int index) { baseListView->SetSelectedIndex(index); }
    const std::vector<int> &SelectedIndices() const { return baseListView->SelectedIndices(); }
    void SetSelectedIndices(const std::vector<int> &indices) { baseListView->SetSelectedIndices(indices); }
    Item SelectedItem() const { return baseListView->SelectedItem(); }
    int ItemsCount() const { return baseListView->ItemsCount(); }
    void ScrollTo(int index) { baseListView->ScrollTo(index); }

    const std::shared_ptr<Items> &OriginalItems() { return baseListView->OriginalItems(); }
    // Sets the items and shows them all.
    void SetOriginalItems(std::shared_ptr<Items> items) {
        baseListView->SetOriginalItems(std::move(items));
        baseListView->Filter({});
    }

    // Reduces the list to the selected rows if there are several, or with cacheOneOnly to the first selected row. With
    // randomizeList, the rows are shuffled. Returns the seed of the shuffle; a defaultSeed of -1 draws a new one.
    int32_t CacheSelection(bool cacheOneOnly = false, bool randomizeList = false, int32_t defaultSeed = 0) {
        int32_t seedUsed = defaultSeed;
        std::vector<Item> chosen = GetDataSourceAndCacheSelection(cacheOneOnly, randomizeList, defaultSeed, seedUsed);
        if (!chosen.empty()) {
            baseListView->SetDataSource(std::make_shared<Items>(std::move(chosen)));
            baseListView->SetSelectedIndex(0);
        }
        return seedUsed;
    }
    std::vector<Item> GetDataSourceAndCacheSelection(bool cacheOneOnly, bool randomizeList, int32_t defaultSeed,
                                                     int32_t &seedUsed) {
        seedUsed = defaultSeed;
        cachedSelectionIndices.clear();
        const std::vector<int> &selected = SelectedIndices();
        const Items &shown = *baseListView->DataSource();
        std::vector<Item> chosen;
        if (selected.size() > 1 || (cacheOneOnly && !selected.empty())) {
            cachedSelectionIndices = selected;
            std::ranges::sort(cachedSelectionIndices);
            for (const int index : cachedSelectionIndices)
                chosen.push_back(shown[index]);
            if (cacheOneOnly)
                chosen.resize(1);
        } else if (randomizeList) {
            chosen = shown.Items();
        }
        if (randomizeList) {
            seedUsed = defaultSeed == -1 ? Randomizer::RandomSeed() : defaultSeed;
            Randomizer(seedUsed).ShuffleList(chosen);
        }
        return chosen;
    }
    // Locks or unlocks the list. Returns true if unlocking has selected the rows again that CacheSelection had
    // remembered.
    bool SetLocked(bool val) {
        baseListView->SetInteractable(!val);
        if (val || !restoreCachedSelection)
            return false;
        baseListView->Filter(baseListView->Search());
        if (cachedSelectionIndices.empty())
            return false;
        SetSelectedIndices(cachedSelectionIndices);
        return true;
    }
    // Returns the index of the next row; after the last one 0.
    int GetNextIdx(bool &cycleEnded) const {
        cycleEnded = SelectedIndex() + 1 >= ItemsCount();
        return cycleEnded ? 0 : SelectedIndex() + 1;
    }

protected:
    void OnStart() override {
        baseListView->SetSelectionForced(true);
        baseListView->OnFiltered().Add(Delegate(this, &FilteredListViewUtil::OnListViewFiltered));
    }

    Ref<List> baseListView;

private:
    void OnListViewFiltered() {
        if (SelectedIndex() >= 0)
            ScrollTo(SelectedIndex());
    }

    std::vector<int> cachedSelectionIndices;
};

class FilteredListViewHelper final : public FilteredListViewUtil<ListViewIconsWithFilter> {
public:
    static void Describe(TypeDescription<FilteredListViewHelper> type);
};

}
