#pragma once

#include "Foundation/Signal.h"

#include <algorithm>
#include <vector>

namespace Norvex {

// A list that raises a signal when it changes. Lists, trees and combo boxes show such lists, and several of them may
// share one.
template <typename T>
class ObservableList : public Target {
public:
    using Item = T;
    // Returns a negative number if the first item comes before the second.
    using Comparison = Delegate<int(const T &a, const T &b)>;

    // Raised once after each change, or once at the end of an update (see BeginUpdate).
    Signal<ObservableList> Changed;

    ObservableList() = default;
    explicit ObservableList(std::vector<T> items) : items(std::move(items)) {}
    ~ObservableList() override { EndLife(); }

    const std::vector<T> &Items() const { return items; }
    int Count() const { return int(items.size()); }
    bool IsEmpty() const { return items.empty(); }
    const T &operator[](int index) const { return items.at(size_t(index)); }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }
    // Returns -1 if there is no such item.
    int IndexOf(const T &item) const {
        const auto found = std::ranges::find(items, item);
        return found == items.end() ? -1 : int(found - items.begin());
    }
    bool Contains(const T &item) const { return IndexOf(item) >= 0; }

    void Add(T item) { Insert(Count(), std::move(item)); }
    void Insert(int index, T item) {
        items.insert(items.begin() + index, std::move(item));
        OnChanged();
    }
    void Set(int index, T item) {
        items.at(size_t(index)) = std::move(item);
        OnChanged();
    }
    void RemoveAt(int index) {
        items.erase(items.begin() + index);
        OnChanged();
    }
    bool Remove(const T &item) {
        const int index = IndexOf(item);
        if (index >= 0)
            RemoveAt(index);
        return index >= 0;
    }
    // Moves the item at `from`, which then has the index `to`.
    void Move(int from, int to) {
        const auto first = items.begin() + std::min(from, to), last = items.begin() + std::max(from, to) + 1;
        std::rotate(first, from < to ? first + 1 : last - 1, last);
        OnChanged();
    }
    void Clear() { Replace({}); }
    void Replace(std::vector<T> newItems) {
        items = std::move(newItems);
        OnChanged();
    }

    // Keeps the list sorted from now on; equal items keep their order. Null ends this, and leaves the items where they
    // are.
    void SetComparison(Comparison newComparison) {
        comparison = std::move(newComparison);
        if (comparison)
            OnChanged();
    }

    // All changes between these two calls raise one signal. The calls may be nested.
    void BeginUpdate() { ++updates; }
    void EndUpdate() {
        if (--updates == 0 && hasChanged)
            OnChanged();
    }
    // Must be called when only the content of an item has changed.
    void OnChanged() {
        hasChanged = true;
        if (updates > 0)
            return;
        if (comparison)
            std::ranges::stable_sort(items, [this](const T &a, const T &b) { return comparison(a, b) < 0; });
        hasChanged = false;
        Changed.Raise();
    }

private:
    std::vector<T> items;
    Comparison comparison;
    int updates = 0;
    bool hasChanged = false;
};

}
