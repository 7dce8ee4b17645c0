#pragma once

#include "Engine/UI/Desktop/GenericDataField.h"
#include "Engine/UI/Desktop/IconListItem.h"
#include "Hostside/Canvas/TextField.h"

#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

namespace Norvex {

// The words of a search. A name is found if it contains one of them. But more words than fullSearchThreshold count as a
// pasted list: then only whole names are found.
class FilterWords {
public:
    static constexpr int fullSearchThreshold = 500;

    // Splits the text at spaces, commas and line ends, and ignores upper and lower case.
    explicit FilterWords(std::string_view search);

    // Whether there are no words. If so, callers must show all names themselves: Finds() would accept none.
    bool IsEmpty() const { return words.empty(); }
    bool Finds(std::string_view name) const;

private:
    std::vector<std::string> words;
    // The search's words if they must match whole names; otherwise empty.
    std::unordered_set<std::string> names;
};

// The functions of a list with a search box.
template <typename T>
class IFilterableListView {
public:
    using Items = ObservableList<T>;

    virtual ~IFilterableListView() = default;

    // All items, including those that are hidden by the search.
    virtual const std::shared_ptr<Items> &OriginalItems() = 0;
    virtual void SetOriginalItems(std::shared_ptr<Items> items) = 0;
    virtual const std::string &Search() const = 0;
    // Takes effect at the next filtering.
    virtual void SetSearch(std::string search) = 0;
    virtual Signal<IFilterableListView> &OnFiltered() = 0;
    virtual void Filter(std::string search) = 0;
    // Applies to the list and its search box.
    virtual void SetInteractable(bool val) = 0;

protected:
    void RaiseFiltered(Signal<IFilterableListView> &signal) { signal.Raise(); }
};

// Shows those of the original items that match the search, and updates them whenever the items or the search box
// change.
template <typename T>
class ListViewFilterHelper : public Target {
public:
    using Items = ObservableList<T>;

    Signal<ListViewFilterHelper> OnFiltered;

    ~ListViewFilterHelper() override { EndLife(); }

    void Init(std::shared_ptr<Items> shown, TextField *searchBox) {
        dataSource = std::move(shown);
        filterInputField = searchBox;
        if (searchBox)
            searchBox->ValueChanged.Add(Delegate(this, &ListViewFilterHelper::DoFilter));
    }
    void Dispose() {
        if (filterInputField)
            filterInputField->ValueChanged.Remove(Delegate(this, &ListViewFilterHelper::DoFilter));
        filterInputField = nullptr;
    }
    void SetInteractable(bool val) {
        if (filterInputField)
            filterInputField->SetInteractable(val);
    }

    const std::shared_ptr<Items> &OriginalItems() {
        if (!originalItems)
            SetOriginalItems(std::make_shared<Items>());
        return originalItems;
    }
    // Doesn't show the new items yet: call Filter for that. Later changes of these items are shown at once.
    void SetOriginalItems(std::shared_ptr<Items> items) {
        const Action refilter(this, &ListViewFilterHelper::FilterAgain);
        if (originalItems)
            originalItems->Changed.Remove(refilter);
        originalItems = std::move(items);
        if (originalItems)
            originalItems->Changed.Add(refilter);
    }
    void SetDataSource(std::shared_ptr<Items> shown) { dataSource = std::move(shown); }

    const std::string &Search() const { return search; }
    void SetSearch(std::string newSearch) { search = std::move(newSearch); }
    void Filter(std::string newSearch) {
        SetSearch(std::move(newSearch));
        FilterAgain();
    }
    void FilterAgain() {
        if (!dataSource)
            return;
        const FilterWords words(search);
        std::vector<T> found;
        for (const T &item : *OriginalItems()) {
            if (words.IsEmpty() || CompareItem(item, words))
                found.push_back(item);
        }
        dataSource->Replace(std::move(found));
        OnFiltered.Raise();
    }

protected:
    virtual bool CompareItem(const T &item, const FilterWords &words) const = 0;

private:
    void DoFilter(const std::string &newSearch) { Filter(newSearch); }

    Ref<TextField> filterInputField;
    std::shared_ptr<Items> originalItems;
    std::shared_ptr<Items> dataSource;
    std::string search;
};

class ListViewIconsFilterHelper final : public ListViewFilterHelper<std::shared_ptr<IconListItem>> {
protected:
    bool CompareItem(const std::shared_ptr<IconListItem> &item, const FilterWords &words) const override {
        return !item->isSeparator && words.Finds(item->ShownName());
    }
};

class ListViewGenericDataFilterHelper final : public ListViewFilterHelper<std::shared_ptr<AbstractGenericDataField>> {
protected:
    bool CompareItem(const std::shared_ptr<AbstractGenericDataField> &item, const FilterWords &words) const override {
        return words.Finds(item->Label());
    }
};

}
