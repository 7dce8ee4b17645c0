#pragma once

#include <algorithm>
#include <ranges>
#include <vector>

namespace Tarrowby {

// Keeps the newest entries of a stream: once it is full, each new one takes the place of the oldest.
template <typename T>
class CircularArrayBuffer {
public:
    // At least 1.
    explicit CircularArrayBuffer(int capacity) : buffer(size_t(capacity)), capacity(capacity) {}

    // Whether any entry has been overwritten yet: filling the last free slot isn't enough.
    bool IsFull() const { return isFull; }

    void Add(T entry) {
        if (isFull || currentIndex == capacity - 1) {
            currentStart = FetchNextSlot(currentStart);
            isFull = true;
        }
        currentIndex = FetchNextSlot(currentIndex);
        buffer[size_t(currentIndex)] = std::move(entry);
    }
    void Clear() {
        currentIndex = -1;
        currentStart = 0;
        isFull = false;
    }

    // The oldest comes first. Later entries don't change the returned list.
    std::vector<T> Latest() const {
        std::vector<T> entries;
        std::ranges::copy(FetchItems(), std::back_inserter(entries));
        return entries;
    }
    // A view of the entries, the oldest first. The buffer must not change while it is read.
    auto FetchItems() const {
        const int count = isFull ? capacity : currentIndex + 1;
        return std::views::iota(0, count) | std::views::transform([this](int place) -> const T & {
                   return buffer[size_t((currentStart + place) % capacity)];
               });
    }
    // The entries of these slots, both ends included.
    auto FetchItems(int start, int end) const {
        return std::views::iota(start, std::max(start, end + 1)) |
               std::views::transform([this](int slot) -> const T & { return buffer[size_t(slot)]; });
    }

private:
    int FetchNextSlot(int slot) const { return (slot + 1) % capacity; }

    std::vector<T> buffer;
    const int capacity;
    // The slots of the newest and of the oldest entry.
    int currentIndex = -1;
    int currentStart = 0;
    bool isFull = false;
};

}
