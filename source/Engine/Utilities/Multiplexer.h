#pragma once

#include <memory>
#include <vector>

namespace Norvex {

// An ordered list in which one member may be selected.
template <typename T>
class Multiplexer {
public:
    Multiplexer() : Multiplexer(std::make_shared<std::vector<T>>()) {}
    // Uses a list that other code may change too.
    explicit Multiplexer(std::shared_ptr<std::vector<T>> members) : members(std::move(members)) {}

    const std::vector<T> &Members() const { return *members; }
    void Add(T member) { members->push_back(std::move(member)); }

    // -1 if nothing is selected.
    int CurrentIndex() const { return currentIndex; }
    T Current() const { return HasIndex(currentIndex) ? (*members)[size_t(currentIndex)] : T(); }
    // The member that was selected before the last TrySelect.
    const T &Prior() const { return prior; }
    void ClearPrior() { prior = T(); }
    bool LastMemberIsSelected() const { return currentIndex + 1 == int(members->size()); }

    // Selects the next member. After the last one nothing is selected, and it returns false.
    bool MoveNext() {
        if (!HasIndex(++currentIndex))
            currentIndex = -1;
        return currentIndex >= 0;
    }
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
