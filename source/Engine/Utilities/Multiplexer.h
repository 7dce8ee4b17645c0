#pragma once

#include <memory>
#include <vector>

namespace Norvex {

// An ordered list with one selected member, or none.
template <typename T>
class Multiplexer {
public:
    Multiplexer() : Multiplexer(std::make_shared<std::vector<T>>()) {}
    // Over a list that others change too.
    explicit Multiplexer(std::shared_ptr<std::vector<T>> members) : members(std::move(members)) {}

    const std::vector<T> &Members() const { return *members; }
    void Add(T member) { members->push_back(std::move(member)); }

    // -1 while nothing is selected.
    int CurrentIndex() const { return currentIndex; }
    T Current() const { return HasIndex(currentIndex) ? (*members)[size_t(currentIndex)] : T(); }
    // What was selected before the last TrySelect.
    const T &Prior() const { return prior; }
    void ClearPrior() { prior = T(); }
    bool LastMemberIsSelected() const { return currentIndex + 1 == int(members->size()); }

    // From no selection over every member back to none, which answers false.
    bool MoveNext() {
        if (!HasIndex(++currentIndex))
            currentIndex = -1;
        return currentIndex >= 0;
    }
    // Outside the list nothing changes.
    bool TrySelect(int index) {
        if (!HasIndex(index))
            return false;
        prior = Current();
        currentIndex = index;
        return true;
    }

private:
    bool HasIndex(int index) const { return index >= 0 && index < int(members->size()); }

    std::shared_ptr<std::vector<T>> members;
    int currentIndex = -1;
    T prior{};
};

}
