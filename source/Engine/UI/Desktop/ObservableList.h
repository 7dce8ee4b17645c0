#pragma once

#include "Foundation/Signal.h"

#include <algorithm>
#include <vector>

namespace Norvex {

// A list that tells when it changes. Lists, trees and combo boxes show one, and several of them may share it.
template <typename T>
class ObservableList : public Target {
public:
    using Item = T;
    // Negative where the first one comes before the second.
    using Comparison = Delegate<int(const T &a, const T &b)>;

    // Once for each call, or once at the end of an update.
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
    // -1 for none.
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
    // The item is found at the new index afterwards.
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

    // Keeps it sorted from now on, equal items in their order. None leaves them where they are.
    void SetComparison(Comparison newComparison) {
        comparison = std::move(newComparison);
        if (comparison)
            OnChanged();
    }

    // What changes between these two is told once. They may be nested.
    void BeginUpdate() { ++updates; }
    void EndUpdate() {
        if (--updates == 0 && hasChanged)
            OnChanged();
    }
    // The items are the same, but what they say isn't.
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
