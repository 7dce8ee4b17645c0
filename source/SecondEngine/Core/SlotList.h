#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

namespace PuzzleGame {

// A set of small numbers, such as those of cells. Rules depend on its order: a new number takes the slot that was freed
// last, or else one at the end. The list may change during a loop, which also reaches numbers added in later slots.
class SlotList {
public:
    // False if the number is already in the list.
    bool Add(int32_t number);
    bool Remove(int32_t number);
    void Clear();

    bool Contains(int32_t number) const { return SlotOf(number) >= 0; }
    // -1 if the number isn't in the list.
    int32_t SlotOf(int32_t number) const {
        return size_t(number) < slotsByNumber.size() ? slotsByNumber[size_t(number)] - 1 : -1;
    }
    int32_t Count() const { return count; }
    bool IsEmpty() const { return count == 0; }

    class Iterator {
    public:
        Iterator(const SlotList &list, size_t slot) : list(&list), slot(slot) { SkipFree(); }
        int32_t operator*() const { return list->slots[slot]; }
        Iterator &operator++() {
            ++slot;
            SkipFree();
            return *this;
        }
        // Whether the loop has reached the end. Iterators are only compared with end(), which moves when the list
        // grows.
        bool operator==(const Iterator &) const { return slot >= list->slots.size(); }

    private:
        void SkipFree() {
            while (slot < list->slots.size() && list->slots[slot] < 0)
                ++slot;
        }

        const SlotList *list;
        size_t slot;
    };
    Iterator begin() const { return {*this, 0}; }
    Iterator end() const { return {*this, slots.size()}; }

private:
    // The list's numbers, by slot. A free slot has a value below zero: the link to the next free one, or endOfFree.
    std::vector<int32_t> slots;
    // At each number's index: its slot plus 1, or 0 if the number isn't in the list.
    std::vector<int32_t> slotsByNumber;
    int32_t firstFree = endOfFree;
    int32_t count = 0;

    static constexpr int32_t endOfFree = -1;
    static constexpr int32_t Link(int32_t slot) { return -2 - slot; }
};

// The items whose numbers are in a SlotList, in its order. A loop gets a copy of each item, so the item itself may be
// removed meanwhile.
template <typename T>
class SlotView {
public:
    SlotView(const SlotList &numbers, const std::vector<T> &items) : numbers(&numbers), items(&items) {}

    int32_t Count() const { return numbers->Count(); }
    bool IsEmpty() const { return numbers->IsEmpty(); }

    class Iterator {
    public:
        Iterator(SlotList::Iterator place, const std::vector<T> &items) : place(place), items(&items) {}
        T operator*() const { return (*items)[size_t(*place)]; }
        Iterator &operator++() {
            ++place;
            return *this;
        }
        bool operator==(const Iterator &other) const { return place == other.place; }

    private:
        SlotList::Iterator place;
        const std::vector<T> *items;
    };
    Iterator begin() const { return {numbers->begin(), *items}; }
    Iterator end() const { return {numbers->end(), *items}; }

private:
    const SlotList *numbers;
    const std::vector<T> *items;
};

}
