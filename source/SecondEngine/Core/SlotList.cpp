/*
 * Adds, removes and finds numbers without searching, by keeping each number's slot in a second
 * array and linking the free slots through the slots array itself.
 */
#include "SecondEngine/Core/SlotList.h"

namespace PuzzleGame {

bool SlotList::Add(int32_t number) {
    if (size_t(number) >= slotsByNumber.size())
        slotsByNumber.resize(size_t(number) + 1);
    int32_t &place = slotsByNumber[size_t(number)];
    if (place)
        return false;
    int32_t slot = int32_t(slots.size());
    if (firstFree == endOfFree) {
        slots.push_back(number);
    } else {
        // Link is its own inverse: Link(3) is -5, and Link(-5) is 3.
        slot = Link(firstFree);
        firstFree = std::exchange(slots[size_t(slot)], number);
    }
    place = slot + 1;
    ++count;
    return true;
}

bool SlotList::Remove(int32_t number) {
    const int32_t slot = SlotOf(number);
    if (slot < 0)
        return false;
    slotsByNumber[size_t(number)] = 0;
    // The freed slot stores the former head and becomes the new one. Freeing 3 and then 5 in a
    // full list sets slot 3 to -1, slot 5 to -5 and firstFree to -7, so the next Add takes 5.
    slots[size_t(slot)] = std::exchange(firstFree, Link(slot));
    --count;
    return true;
}

void SlotList::Clear() {
    for (const int32_t number : *this)
        slotsByNumber[size_t(number)] = 0;
    slots.clear();
    firstFree = endOfFree;
    count = 0;
}

}
