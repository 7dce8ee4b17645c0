#pragma once

#include <cstddef>
#include <utility>
#include <vector>

namespace PuzzleGame {

// A first-in, first-out queue. It keeps its memory, so it allocates nothing once it has had its greatest length.
template <typename T>
class Queue {
public:
    bool IsEmpty() const { return count == 0; }
    size_t Count() const { return count; }

    void Push(T item) {
        if (count == ring.size())
            Grow();
        ring[Place(count++)] = std::move(item);
    }
    T Pop() {
        T item = std::exchange(ring[first], T());
        first = Place(1);
        --count;
        return item;
    }
    void Clear() {
        while (!IsEmpty())
            Pop();
    }

    // The index counts from the front.
    const T &operator[](size_t index) const { return ring[Place(index)]; }
    bool Contains(const T &item) const {
        for (size_t i = 0; i < count; ++i) {
            if ((*this)[i] == item)
                return true;
        }
        return false;
    }

private:
    // Returns the item's index in the ring. The ring's length is a power of two.
    size_t Place(size_t index) const { return (first + index) & (ring.size() - 1); }
    void Grow() {
        std::vector<T> larger(ring.empty() ? 8 : ring.size() * 2);
        for (size_t i = 0; i < count; ++i)
            larger[i] = std::move(ring[Place(i)]);
        ring = std::move(larger);
        first = 0;
    }

    std::vector<T> ring;
    size_t first = 0;
    size_t count = 0;
};

}
