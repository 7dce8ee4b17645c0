#pragma once

#include "Foundation/Signal.h"

#include <algorithm>
#include <vector>

namespace Norvex {

// The items of a long list that have a view: one unbroken stretch, which moves as the list is scrolled and edited. The
// list says how a view is taken for an item and given back; where it has none, the place stays empty.
template <typename View>
class ListWindow {
public:
    // Gets the index of the item and its place in the window.
    using Take = Delegate<View *(int index, int place)>;
    using Release = Delegate<void(View &view)>;

    ListWindow(Take take, Release release) : take(std::move(take)), release(std::move(release)) {}

    const std::vector<Ref<View>> &Views() const { return views; }
    bool IsEmpty() const { return views.empty(); }
    int First() const { return first; }
    int Last() const { return first + int(views.size()) - 1; }
    bool Holds(int index) const { return index >= first && index <= Last(); }
    View *At(int index) const { return Holds(index) ? views[size_t(index - first)].Get() : nullptr; }

    // What leaves is given back before anything is taken. False where it stands there already.
    bool MoveTo(int newFirst, int newLast) {
        if (newFirst == first && newLast == Last())
            return false;
        while (!views.empty() && first < newFirst)
            Drop(first), ++first;
        while (!views.empty() && Last() > newLast)
            Drop(Last());
        const int firstKept = views.empty() ? newFirst : first;
        first = newFirst;
        for (int index = newFirst; index < firstKept; ++index)
            Add(index);
        while (Last() < newLast)
            Add(Last() + 1);
        return true;
    }
    void Clear() { MoveTo(0, -1); }
    // For a place that is empty.
    void Refill(int index) { views[size_t(index - first)] = take(index, index - first); }

    // The list has got an item here. One within the window gets a view.
    void OnInserted(int index) {
        if (Holds(index))
            Add(index);
        else if (index < first)
            ++first;
    }
    // The list has lost the item that was here, and has so many left. One from behind the window takes its place.
    void OnRemoved(int index, int count) {
        if (Holds(index)) {
            Drop(index);
            if (Last() + 1 < count)
                Add(Last() + 1);
        } else if (index < first) {
            --first;
        }
    }

private:
    void Add(int index) {
        const Ref<View> view = take(index, index - first);
        views.insert(views.begin() + (index - first), view);
    }
    void Drop(int index) {
        View *view = At(index);
        views.erase(views.begin() + (index - first));
        if (view)
            release(*view);
    }

    Take take;
    Release release;
    int first = 0;
    std::vector<Ref<View>> views;
};

}
