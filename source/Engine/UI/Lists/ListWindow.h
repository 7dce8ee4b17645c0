#pragma once

#include "Foundation/Signal.h"

#include <algorithm>
#include <vector>

namespace Norvex {

// The views of a long list. Only a range of items, the window, has views; it moves as the list is scrolled and edited.
// The list's callbacks provide and release the views, but may leave an item without one.
template <typename View>
class ListWindow {
public:
    // Returns a view for the list's item `index`, or null. `place` is the item's index in the window.
    using Take = Delegate<View *(int index, int place)>;
    using Release = Delegate<void(View &view)>;

    ListWindow(Take take, Release release) : take(std::move(take)), release(std::move(release)) {}

    const std::vector<Ref<View>> &Views() const { return views; }
    bool IsEmpty() const { return views.empty(); }
    int First() const { return first; }
    int Last() const { return first + int(views.size()) - 1; }
    bool Holds(int index) const { return index >= first && index <= Last(); }
    View *At(int index) const { return Holds(index) ? views[size_t(index - first)].Get() : nullptr; }

    // Moves the window to this range of items. Releases views before it asks for new ones. Returns false if the window
    // has this range already.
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
    // Asks again for the view of an item that has none.
    void Refill(int index) { views[size_t(index - first)] = take(index, index - first); }

    // Called after an item was inserted into the list. An item within the window gets a view.
    void OnInserted(int index) {
        if (Holds(index))
            Add(index);
        else if (index < first)
            ++first;
    }
    // Called after an item was removed from the list, whose new length is `count`. If the item had a view, the next
    // item after the window gets one.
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
